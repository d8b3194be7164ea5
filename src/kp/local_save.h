#pragma once

#include "engine/core/background.h"
#include "engine/engine.h"

namespace engine {
class RenderTexture;
class Texture;
}  // namespace engine

namespace Kp::Utility {

/// Small encrypted preferences, and picture files.
class LocalSave {
public:
    /// What a stepped clock allows for encoding a JPEG of the screen's size, and for saving the largest picture.
    static constexpr int kFramesToEncode = 8, kFramesToSave = 45;

    /// An empty value reads back as the default. A store that cannot be written is logged.
    static void SetString(std::string_view key, std::string_view value);
    /// The default also stands for a value that cannot be read.
    static std::string GetString(std::string_view key, std::string_view defaultValue = "");
    static int GetInt(std::string_view key, int defaultValue = 0);
    static bool IsKey(std::string_view key);
    static void Delete(std::string_view key);

    /// PNG, or else JPEG. The pixels are read at once and encoded in the background.
    static std::future<Bytes> RenderTexToByte(engine::RenderTexture& renderTexture, bool isPng);
    /// A picture of its own size; absent when the bytes are no PNG or JPEG.
    static Ref<engine::Texture> ByteToTexture(std::string_view bytes);

    /// These write into the game's picture folder, in the background. The future gives the file's path or throws
    /// `engine::FileError`. `name` may have sub-folders, but may not leave that folder. This one replaces the file.
    static std::future<std::string> SaveToFile(engine::RenderTexture& renderTexture, std::string_view name);
    /// Adds ".png" to the name, and before it a number when there is such a file.
    static std::future<std::string> SaveToNewFile(engine::RenderTexture& renderTexture, std::string_view name);
    /// The file is named after the current time.
    static std::future<std::string> SaveToByte(std::future<Bytes> jpeg);
};

}  // namespace Kp::Utility
