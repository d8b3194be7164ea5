/*
 * Reads and writes whole files and keeps the message of the last failure in one shared string.
 * Each operation goes through `CreateWriteStream` or `CreateReadStream`, which clear that string
 * and throw when the file does not open. What fails later is recorded instead, so a caller has to
 * ask `IsError` after writing and before the next operation. The text readers build on `ReadByte`:
 * bytes become UTF-8 text, and text becomes lines.
 */
#include "kp/file_accesser.h"

#include <cstring>

#include "engine/engine.h"
#include "engine/platform/files.h"

namespace Kp {
namespace {

constexpr std::string_view kUtf8Mark = "\xEF\xBB\xBF";

std::string lastError;
const engine::OnReset reset{FileAccesser::Initialize};

// Reads `errno`, so it has to be called right after the failure, before another system call can
// replace the cause.
std::string Reason(const FileAccesser::Location& file) {
    return Format("{0}: {1}", file.path.string(), std::strerror(errno));
}

// The flush brings a failed write to light here; left to the stream's destructor it would go
// unnoticed. The error is set after `CreateWriteStream`, which clears it.
void Write(const FileAccesser::Location& file, std::ios::openmode mode, std::string_view bytes) {
    auto stream = FileAccesser::CreateWriteStream(file, mode);
    if (!(stream << bytes << std::flush)) lastError = Reason(file);
}

std::string FromUtf16(std::string_view bytes, bool bigEndian) {
    // The flag serves as an index: big-endian text has its high byte at `i` and its low byte at `i
    // + 1`, little-endian text the other way round.
    const auto unitAt = [&](std::size_t i) -> char32_t {
        return static_cast<unsigned char>(bytes[i + !bigEndian]) << 8 |
               static_cast<unsigned char>(bytes[i + bigEndian]);
    };
    std::string text;
    // An odd last byte is dropped.
    for (std::size_t i = 0; i + 1 < bytes.size(); i += 2) {
        char32_t character = unitAt(i);
        // Two surrogates make one character: D83D DE00 gives 0x10000 + (0x3D << 10 | 0x200) =
        // 0x1F600. A surrogate without its partner is passed on as it stands.
        if ((character & 0xFC00) == 0xD800 && i + 3 < bytes.size() && (unitAt(i + 2) & 0xFC00) == 0xDC00) {
            i += 2;
            character = 0x10000 + ((character & 0x3FF) << 10 | (unitAt(i) & 0x3FF));
        }
        engine::AppendCharacter(text, character);
    }
    return text;
}

}  // namespace

void FileAccesser::Initialize() { lastError.clear(); }
bool FileAccesser::IsError() { return !lastError.empty(); }
const std::string& FileAccesser::ErrorMessage() { return lastError; }
void FileAccesser::RecordError(std::string message) { lastError = std::move(message); }

// Clears the error too, and a `Location` made from a `PathType` comes through here. Read an old
// error before building the next location.
std::filesystem::path FileAccesser::GetPath(PathType type, const std::filesystem::path& filePath) {
    Initialize();
    if (type == PathType::DOCUMENT) return engine::Folders::Data() / filePath;
    if (type == PathType::CACHE) return engine::Folders::Cache() / filePath;
    return engine::Folders::Install() / "assets" / filePath;
}

std::ofstream FileAccesser::CreateWriteStream(const Location& file, std::ios::openmode mode) {
    Initialize();
    // Binary mode keeps line breaks and marks exactly as given on every platform.
    std::ofstream stream(file.path, mode | std::ios::binary);
    if (!stream) throw engine::FileError(Reason(file));
    return stream;
}

std::ifstream FileAccesser::CreateReadStream(const Location& file) {
    Initialize();
    std::ifstream stream(file.path, std::ios::binary);
    if (!stream) throw engine::FileError(Reason(file));
    return stream;
}

void FileAccesser::Create(const Location& file, std::string_view bytes) { Write(file, std::ios::trunc, bytes); }

void FileAccesser::Create(const Location& file, std::span<const std::string> texts) {
    Create(file, engine::Join(texts, ""));
}

void FileAccesser::CreateText(const Location& file, std::string_view text) {
    Create(file, std::string(kUtf8Mark).append(text));
}

void FileAccesser::Append(const Location& file, std::string_view bytes) { Write(file, std::ios::app, bytes); }

void FileAccesser::Append(const Location& file, std::span<const std::string> texts) {
    Append(file, engine::Join(texts, ""));
}

std::optional<Bytes> FileAccesser::ReadByte(const Location& file) {
    auto stream = CreateReadStream(file);
    try {
        // The iterators read the stream's buffer directly, so an exception thrown there arrives
        // here and does not merely set a flag on the stream.
        return Bytes(std::istreambuf_iterator<char>(stream), {});
    } catch (const std::ios::failure&) {
        lastError = Reason(file);
        return std::nullopt;
    }
}

std::optional<std::string> FileAccesser::ReadText(const Location& file) {
    const auto bytes = ReadByte(file);
    if (!bytes) return std::nullopt;
    // Text without any mark is taken for UTF-8 and returned unchanged.
    if (bytes->starts_with(kUtf8Mark)) return bytes->substr(kUtf8Mark.size());
    const bool bigEndian = bytes->starts_with("\xFE\xFF");
    return bigEndian || bytes->starts_with("\xFF\xFE") ? FromUtf16(bytes->substr(2), bigEndian) : bytes;
}

std::optional<std::vector<std::string>> FileAccesser::ReadLineText(const Location& file) {
    const auto text = ReadText(file);
    if (!text) return std::nullopt;
    // A "\r\n" is made a single character first, so that it does not count as two breaks.
    auto lines = engine::Split(engine::Replace(*text, "\r\n", "\n"), "\r\n");
    // A break at the very end closes the last line and does not start another: "a\nb\n" gives two
    // lines.
    if (!lines.empty() && lines.back().empty()) lines.pop_back();
    return lines;
}

}  // namespace Kp
