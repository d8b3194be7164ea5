#pragma once

#include <string>

/// What a support request says about the machine.
namespace Kp::SystemInfo {

std::string DeviceModel();
std::string OperatingSystem();

}  // namespace Kp::SystemInfo
