#pragma once

#include <filesystem>
#include <optional>

#include "engine/core/text.h"

namespace engine {

/// A file could not be read or written. The message names it and gives the system's reason.
class FileError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

/// Nothing when the file does not exist; throws `FileError` when it exists and cannot be read.
std::optional<Bytes> ReadFile(const std::filesystem::path& file);
/// Writes aside, syncs and renames, so the file is always whole. It and any new folders are for their owner only.
void WriteFile(const std::filesystem::path& file, std::string_view bytes);
void MakePrivateFolder(const std::filesystem::path& folder);
/// `folder / name` for a name from outside. Nothing when it is empty or absolute, or has a ".." component or a NUL.
std::optional<std::filesystem::path> PathInside(const std::filesystem::path& folder, std::string_view name);

/// Where the program keeps its files. Each folder is made when first asked for. The choice outlasts `ResetAll`.
class Folders {
public:
    /// The user's XDG folders, each with a sub-folder of this name. With `part`, data and cache lie in that folder
    /// below theirs; pictures are always together.
    static void UseHome(std::string_view application, std::string_view part = "");
    /// Sub-folders of `root`.
    static void UseRoot(const std::filesystem::path& root);

    static std::filesystem::path Data();
    static std::filesystem::path Cache();
    static std::filesystem::path Pictures();
    /// The folder above the running program's `bin`, which holds `assets`.
    static std::filesystem::path Install();
};

}  // namespace engine
