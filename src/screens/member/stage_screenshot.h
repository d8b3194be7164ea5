#pragma once

/// Photographs the stage into the picture folder, at the size that the options give. The empty background is left
/// transparent. Throws `engine::FileError`; the stage is as it was either way.
void SaveStageScreenshot();
