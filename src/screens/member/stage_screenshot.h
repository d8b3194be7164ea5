#pragma once

#include <future>
#include <string>

/// Photographs the stage now, at the size that the options give, and saves that into the picture folder in the
/// background; the future may throw `engine::FileError`. The empty background is left transparent.
std::future<std::string> SaveStageScreenshot();
