#pragma once

#include <filesystem>
#include <fstream>

#include "engine/core/text.h"

namespace Kp {

/// Whole-file reading and writing. A file that cannot be opened throws `engine::FileError`; a failure after that is
/// only recorded, for `IsError`. No operation adds line breaks.
class FileAccesser {
public:
    enum class PathType { DOCUMENT, CACHE, APPLICATION_DATA };

    /// A full path, or `{PathType, relative path}`.
    struct Location {
        Location(std::filesystem::path full) : path(std::move(full)) {}
        Location(PathType type, const std::filesystem::path& file) : path(GetPath(type, file)) {}
        std::filesystem::path path;
    };

    /// Clears the error, as every operation does first.
    static void Initialize();
    static bool IsError();
    static const std::string& ErrorMessage();
    static void RecordError(std::string message);

    static std::filesystem::path GetPath(PathType type, const std::filesystem::path& filePath);
    static std::ofstream CreateWriteStream(const Location& file, std::ios::openmode mode);
    static std::ifstream CreateReadStream(const Location& file);

    static void Create(const Location& file, std::string_view bytes);
    static void Create(const Location& file, std::span<const std::string> texts);
    /// With a byte-order mark.
    static void CreateText(const Location& file, std::string_view text);
    static void Append(const Location& file, std::string_view bytes);
    static void Append(const Location& file, std::span<const std::string> texts);

    /// The readers give nothing after a failure.
    static std::optional<engine::Bytes> ReadByte(const Location& file);
    /// UTF-8, or UTF-16 after its byte-order mark.
    static std::optional<std::string> ReadText(const Location& file);
    static std::optional<std::vector<std::string>> ReadLineText(const Location& file);
};

}  // namespace Kp
