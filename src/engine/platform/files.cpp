/*
 * Reads and writes whole files and decides where the program's folders lie. UseHome or UseRoot
 * must choose the folders before Data, Cache or Pictures is called; those three create their
 * folder on each request if it is missing. Failures of the system calls become FileError through
 * Failure, which reads errno and so has to run before anything else can change it.
 */
#include "engine/platform/files.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cstring>

#include "engine/core/format.h"

namespace engine {
namespace {

namespace fs = std::filesystem;

// Owns a descriptor and closes it on every way out, exceptions included. A negative one, from a
// failed open, is left alone.
class Descriptor {
public:
    explicit Descriptor(int descriptor) : descriptor_(descriptor) {}
    Descriptor(const Descriptor&) = delete;
    ~Descriptor() {
        if (descriptor_ >= 0) close(descriptor_);
    }
    operator int() const { return descriptor_; }

private:
    int descriptor_;
};

FileError Failure(const char* action, const fs::path& file) {
    return FileError(Format("cannot {0} {1}: {2}", action, file.native(), std::strerror(errno)));
}

// write may take only part of the bytes or be interrupted by a signal, so it goes on with what is
// left.
bool WriteAll(int descriptor, std::string_view bytes) {
    while (!bytes.empty()) {
        const ssize_t written = write(descriptor, bytes.data(), bytes.size());
        if (written < 0 && errno != EINTR) return false;
        if (written > 0) bytes.remove_prefix(written);
    }
    return true;
}

struct FolderChoice {
    fs::path data, cache, pictures;
};
/// Never destroyed: while the program exits, other threads may still be writing packs and photographs.
FolderChoice& folders = *new FolderChoice;

fs::path Home() {
    const char* home = std::getenv("HOME");
    return home && *home ? home : ".";
}

// Only an absolute path counts; an unset, empty or relative value gives way to the default.
fs::path FromEnvironment(const char* variable, const fs::path& otherwise) {
    const char* value = std::getenv(variable);
    return value && *value == '/' ? value : otherwise;
}

/// The desktop names its pictures folder, often in the user's language, in a file of shell assignments.
fs::path UserPictures() {
    constexpr std::string_view kStart = "XDG_PICTURES_DIR=\"";
    try {
        const auto settings = ReadFile(FromEnvironment("XDG_CONFIG_HOME", Home() / ".config") / "user-dirs.dirs");
        // Takes what stands between the quotes: XDG_PICTURES_DIR="$HOME/Bilder" with home /home/me
        // gives /home/me/Bilder. A missing file reads as empty text and falls through to the
        // default.
        for (const auto& line : Split(settings.value_or(""), "\n"))
            if (line.starts_with(kStart))
                return Replace(line.substr(kStart.size(), line.rfind('"') - kStart.size()), "$HOME", Home().native());
    } catch (const FileError&) {
        // The usual place will do.
    }
    return Home() / "Pictures";
}

fs::path Made(const fs::path& folder) {
    if (folder.empty()) throw FileError("no folders have been chosen");
    MakePrivateFolder(folder);
    return folder;
}

}  // namespace

std::optional<Bytes> ReadFile(const fs::path& file) {
    const Descriptor descriptor(open(file.c_str(), O_RDONLY | O_CLOEXEC));
    // Only a missing file or a missing folder on the way to it means nothing; other errors, such
    // as a lack of permission, throw.
    if (descriptor < 0 && (errno == ENOENT || errno == ENOTDIR)) return std::nullopt;
    struct stat status;
    if (descriptor < 0 || fstat(descriptor, &status) != 0) throw Failure("read", file);

    Bytes bytes;
    // The size is only a hint to save reallocations. The loop reads until the end, so a file that
    // grows or reports size 0 still comes back complete.
    bytes.reserve(S_ISREG(status.st_mode) ? status.st_size : 0);
    for (char block[1 << 16];;) {
        const ssize_t count = read(descriptor, block, sizeof block);
        if (count == 0) return bytes;
        if (count > 0)
            bytes.append(block, count);
        else if (errno != EINTR)
            throw Failure("read", file);
    }
}

void WriteFile(const fs::path& file, std::string_view bytes) {
    const fs::path folder = file.has_parent_path() ? file.parent_path() : ".";
    MakePrivateFolder(folder);
    // In the target's own folder, because rename replaces a file in one step only within one file
    // system.
    std::string aside = folder / ".partial-XXXXXX";
    const Descriptor descriptor(mkostemp(aside.data(), O_CLOEXEC));
    if (descriptor < 0) throw Failure("write", file);
    // The order matters: the bytes must be on the disk before the name points to them, or a power
    // cut could leave an incomplete file.
    if (!WriteAll(descriptor, bytes) || fsync(descriptor) != 0 || rename(aside.c_str(), file.c_str()) != 0) {
        // Built before unlink, which may overwrite errno.
        const FileError failure = Failure("write", file);
        unlink(aside.c_str());
        throw failure;
    }
}

void MakePrivateFolder(const fs::path& folder) {
    std::error_code ignored;
    if (folder.empty() || fs::is_directory(folder, ignored)) return;
    // Parents come first. The recursion ends at a folder that exists or at the empty parent of a
    // relative path.
    MakePrivateFolder(folder.parent_path());
    // EEXIST is accepted because another thread or process may have made the folder since the
    // check.
    if (mkdir(folder.c_str(), S_IRWXU) != 0 && errno != EEXIST) throw Failure("make the folder", folder);
}

std::optional<fs::path> PathInside(const fs::path& folder, std::string_view name) {
    // An absolute name would replace `folder` when joined, and a NUL would cut the path short in
    // system calls.
    if (name.empty() || name.starts_with('/') || name.find('\0') != std::string_view::npos) return std::nullopt;
    // Compares whole components, with a backslash separating too: "a/../b" and "a\..\b" are
    // refused, "a..b" is allowed.
    for (const auto& component : Split(name, "/\\"))
        if (component == "..") return std::nullopt;
    return folder / name;
}

void Folders::UseHome(std::string_view application, std::string_view part) {
    const fs::path own = fs::path(application) / part;
    folders = {FromEnvironment("XDG_DATA_HOME", Home() / ".local/share") / own,
               FromEnvironment("XDG_CACHE_HOME", Home() / ".cache") / own, UserPictures() / application};
}

void Folders::UseRoot(const fs::path& root) { folders = {root / "data", root / "cache", root / "pictures"}; }

fs::path Folders::Data() { return Made(folders.data); }
fs::path Folders::Cache() { return Made(folders.cache); }
fs::path Folders::Pictures() { return Made(folders.pictures); }
// /opt/game/bin/game gives /opt/game. A failure here throws std::filesystem::filesystem_error, not
// FileError.
fs::path Folders::Install() { return fs::read_symlink("/proc/self/exe").parent_path().parent_path(); }

}  // namespace engine
