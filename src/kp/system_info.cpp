/*
 * Builds its texts from `uname`, asked anew on each call, for instance "PC x86_64" for the model.
 */
#include "kp/system_info.h"

#include <sys/utsname.h>

namespace Kp::SystemInfo {
namespace {

utsname Names() {
    // Zeroed, so the fields read as empty strings if `uname` fails.
    utsname names{};
    uname(&names);
    return names;
}

}  // namespace

std::string DeviceModel() { return std::string("PC ") + Names().machine; }
std::string OperatingSystem() { return std::string(Names().sysname) + " " + Names().release; }

}  // namespace Kp::SystemInfo
