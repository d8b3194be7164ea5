#include "engine/assets/pack.h"

#include <zip.h>

#include <ranges>
#include <set>

#include "engine/core/background.h"
#include "engine/core/frame.h"
#include "engine/core/log.h"
#include "engine/core/reset.h"
#include "engine/core/worker.h"
#include "engine/platform/files.h"

namespace engine {
namespace {

namespace fs = std::filesystem;

constexpr std::uint64_t kMostInflatedBytes = std::uint64_t{512} << 20;
/// How long a write has before the game asks how it went, and waits if it must.
constexpr int kFramesForWriting = 60;

using SharedBytes = std::shared_ptr<const Bytes>;
using Archive = std::unique_ptr<zip_t, decltype(&zip_discard)>;
using Source = std::unique_ptr<zip_source_t, decltype(&zip_source_free)>;

/// The archive takes a reference of its own to the source.
Archive OpenArchive(const Source& source, int flags) {
    Archive archive(source ? zip_open_from_source(source.get(), flags, nullptr) : nullptr, zip_discard);
    if (archive) zip_source_keep(source.get());
    return archive;
}

class Pack final : public AssetSource {
public:
    /// `cachedAs` is the file that the bytes were read from, if they come from the cache.
    Pack(std::string name, SharedBytes bytes, fs::path cachedAs = {})
        : name_(std::move(name)), bytes_(std::move(bytes)), cachedAs_(std::move(cachedAs)) {
        const Source source(zip_source_buffer_create(bytes_->data(), bytes_->size(), 0, nullptr), zip_source_free);
        if (!bytes_->empty()) archive_ = OpenArchive(source, ZIP_RDONLY);
        if (!archive_) Fail("it is not a whole pack");

        std::uint64_t total = 0;
        for (zip_int64_t index = 0; index < zip_get_num_entries(archive_.get(), 0); ++index) {
            zip_stat_t stat;
            if (zip_stat_index(archive_.get(), index, 0, &stat) != 0) Fail("its table of contents is damaged");
            const std::string file = stat.name;
            if (!PathInside("", file)) Fail(Format("the name {0} leaves the pack", file));
            if (stat.size > kMostInflatedBytes || (total += stat.size) > kMostInflatedBytes) Fail("it is too large");
            if (!file.ends_with('/')) entries_[ToLower(file)] = {file, stat.index, stat.size};
        }
    }

    std::string Name() const override { return name_; }

    std::vector<std::string> Files() const override {
        std::vector<std::string> names;
        for (const auto& [key, entry] : entries_) names.push_back(entry.name);
        return names;
    }

    bool Has(std::string_view file) const override { return entries_.contains(ToLower(file)); }

    std::optional<Bytes> Read(std::string_view file) const override {
        const auto found = entries_.find(ToLower(file));
        if (found == entries_.end()) return std::nullopt;
        Bytes bytes;
        bytes.reserve(found->second.size);
        Inflate(found->second, [&](std::string_view block) { bytes += block; });
        return bytes;
    }

    /// Throws `LoadError` when any entry is damaged.
    void Verify() const {
        for (const auto& [key, entry] : entries_) Inflate(entry, [](std::string_view) {});
    }

private:
    struct Entry {
        std::string name;
        zip_uint64_t index, size;
    };

    void Inflate(const Entry& entry, const std::function<void(std::string_view)>& take) const {
        const std::unique_ptr<zip_file_t, decltype(&zip_fclose)> stream(zip_fopen_index(archive_.get(), entry.index, 0),
                                                                        zip_fclose);
        // The checksum is only compared when a read meets the end, which also shows up a false size.
        std::uint64_t total = 0;
        for (char block[1 << 16]; stream;) {
            const zip_int64_t count = zip_fread(stream.get(), block, sizeof block);
            if (count == 0 && total == entry.size) return;
            if (count <= 0 || (total += count) > entry.size) break;
            take({block, static_cast<std::size_t>(count)});
        }
        Fail(Format("{0} is damaged", entry.name));
    }

    /// Damage inside an entry shows only when that is read, and a copy that stayed cached would fail for good.
    [[noreturn]] void Fail(const std::string& problem) const {
        std::error_code ignored;
        if (!cachedAs_.empty()) fs::remove(cachedAs_, ignored);
        throw LoadError(Format("{0}: {1}", name_, problem));
    }

    std::string name_;
    SharedBytes bytes_;
    fs::path cachedAs_;
    Archive archive_{nullptr, zip_discard};
    std::map<std::string, Entry> entries_;
};

/// A copy that is on its way to the disk, or whose outcome has not been looked at yet.
struct Write {
    std::string name;
    int version;
    std::shared_ptr<const Bytes> archive;
    std::int64_t dueFrame;
    Callback<> notKept;
    std::future<void> done;
};

struct CacheState {
    std::uint64_t limit = std::uint64_t{1} << 30;
    /// An upper bound, so that the folder is only listed when it may be over the limit. The writer's while it works.
    std::optional<std::uint64_t> used;
    std::deque<Write> writes;
} cache;

Worker writer;

/// Not at once, for a scene that is only passed through would take the message with it.
bool IsTold(const Write& write) { return Time::FrameCount() >= write.dueFrame && IsDue(write.done, write.dueFrame); }

void ReportDueWrites() {
    while (!cache.writes.empty() && IsTold(cache.writes.front())) {
        Write write = std::move(cache.writes.front());
        cache.writes.pop_front();
        try {
            write.done.get();
        } catch (const std::runtime_error& failure) {
            Log::Warning("A pack is not cached: {0}", failure.what());
            write.notKept();
        }
    }
}

const OnPhase report{Phase::Input, ReportDueWrites};
const OnReset reset{[] {
    PackCache::FinishWriting();
    cache = {};
}};

/// Throws `FileError` when there is none and none can be made.
fs::path CacheFolder() { return Folders::Cache() / "packs"; }

/// One flat folder name for each pack name, whatever characters that holds.
fs::path FolderOf(std::string_view name) {
    std::string escaped;
    for (const unsigned char c : ToLower(name))
        escaped +=
            std::isalnum(c) || c == '_' || c == '-' ? std::string(1, static_cast<char>(c)) : Format("%{0:X2}", +c);
    return CacheFolder() / (escaped + ".d");
}

fs::path FileOf(std::string_view name, int version) { return FolderOf(name) / Format("{0}.zip", version); }

/// The copy on the disk; an empty path when there is none.
fs::path HeldCopy(std::string_view name, std::optional<int> version) {
    try {
        std::error_code ignored;
        if (version) return fs::exists(FileOf(name, *version), ignored) ? FileOf(name, *version) : fs::path();
        for (const auto& file : fs::directory_iterator(FolderOf(name), ignored))
            if (file.path().extension() == ".zip") return file;
    } catch (const FileError&) {
        // There is no cache folder.
    }
    return {};
}

void TrimCache() {
    std::multimap<fs::file_time_type, std::pair<fs::path, std::uint64_t>> byAge;
    std::uint64_t used = 0;
    std::error_code ignored;
    // Each folder is listed on its own, for one that may not be read would end a recursive walk.
    for (const auto& folder : fs::directory_iterator(CacheFolder(), ignored))
        for (const auto& entry : fs::directory_iterator(folder, ignored)) {
            if (!entry.is_regular_file(ignored)) continue;
            used += entry.file_size(ignored);
            byAge.insert({entry.last_write_time(ignored), {entry.path(), entry.file_size(ignored)}});
        }
    for (const auto& [age, file] : byAge)
        if (used > cache.limit && fs::remove(file.first, ignored)) used -= file.second;
    cache.used = used;
}

}  // namespace

Ref<AssetSource> OpenPack(std::string name, Bytes archive) {
    return MakeRef<Pack>(std::move(name), std::make_shared<const Bytes>(std::move(archive)));
}

Bytes BuildPack(const std::map<std::string, Bytes>& files) {
    // libzip writes nothing for an archive without entries; this is its bare end record.
    if (files.empty()) return Bytes("PK\5\6") + Bytes(18, '\0');

    const Source output(zip_source_buffer_create(nullptr, 0, 0, nullptr), zip_source_free);
    Archive archive = OpenArchive(output, ZIP_TRUNCATE);
    const auto check = [](bool succeeded) {
        if (!succeeded) throw LoadError("the pack cannot be written");
    };
    check(archive != nullptr);
    std::set<std::string> names;
    for (const auto& [name, bytes] : files) {
        if (!names.insert(ToLower(name)).second)
            throw LoadError(Format("{0} differs from another name in the pack by case alone", name));
        if (!PathInside("", name)) throw LoadError(Format("the name {0} would leave the pack", name));
        Source content(zip_source_buffer(archive.get(), bytes.data(), bytes.size(), 0), zip_source_free);
        const zip_int64_t index = zip_file_add(archive.get(), name.c_str(), content.get(), ZIP_FL_ENC_UTF_8);
        check(index >= 0);
        content.release();
        constexpr zip_uint16_t kFirstOfJanuary1980 = 1 << 5 | 1;
        zip_file_set_dostime(archive.get(), index, 0, kFirstOfJanuary1980, 0);
        // Sound samples shrink too little to be worth the time that inflating them takes.
        const bool stored =
            name.ends_with(".png") || name.ends_with(".jpg") || name.ends_with(".ogg") || name.ends_with(".wav");
        zip_set_file_compression(archive.get(), index, stored ? ZIP_CM_STORE : ZIP_CM_DEFLATE, stored ? 0 : 4);
    }
    check(zip_close(archive.get()) == 0);
    archive.release();

    zip_stat_t stat;
    check(zip_source_stat(output.get(), &stat) == 0 && zip_source_open(output.get()) == 0);
    Bytes result(stat.size, '\0');
    check(zip_source_read(output.get(), result.data(), result.size()) == std::ssize(result));
    return result;
}

void PackCache::FinishWriting() {
    if (!cache.writes.empty()) cache.writes.back().done.wait();
}

bool PackCache::Has(std::string_view name, int version) {
    FinishWriting();
    return !HeldCopy(name, version).empty();
}

Ref<AssetSource> PackCache::Open(std::string_view name, std::optional<int> version) {
    // A slow disk may be far behind.
    for (const Write& write : cache.writes | std::views::reverse) {
        if (!EqualsIgnoreCase(write.name, name)) continue;
        if (write.done.wait_for(std::chrono::seconds(0)) == std::future_status::ready) break;
        return version.value_or(write.version) == write.version ? MakeRef<Pack>(write.name, write.archive) : nullptr;
    }
    const fs::path file = HeldCopy(name, version);
    if (file.empty()) return nullptr;
    std::error_code ignored;
    try {
        auto bytes = ReadFile(file);
        if (!bytes) return nullptr;
        fs::last_write_time(file, fs::file_time_type::clock::now(), ignored);
        return MakeRef<Pack>(std::string(name), std::make_shared<const Bytes>(std::move(*bytes)), file);
    } catch (const std::runtime_error& failure) {
        Log::Warning("Dropping a cached pack: {0}", failure.what());
        fs::remove(file, ignored);
        return nullptr;
    }
}

Ref<AssetSource> PackCache::Store(std::string_view name, int version, Bytes archive, Callback<> notKept) {
    const auto bytes = std::make_shared<const Bytes>(std::move(archive));
    const auto pack = MakeRef<Pack>(std::string(name), bytes);
    pack->Verify();
    const auto write = [name = std::string(name), version, bytes] {
        std::error_code ignored;
        fs::remove_all(FolderOf(name), ignored);
        WriteFile(FileOf(name, version), *bytes);
        if (!cache.used || (*cache.used += bytes->size()) > cache.limit) TrimCache();
    };
    cache.writes.push_back({std::string(name), version, bytes, Time::FrameCount() + kFramesForWriting,
                            std::move(notKept), writer.Post(write)});
    return pack;
}

bool PackCache::Clear() {
    FinishWriting();
    cache.used.reset();
    try {
        fs::remove_all(CacheFolder());
        return true;
    } catch (const std::runtime_error& failure) {
        Log::Warning("The pack cache is not cleared: {0}", failure.what());
        return false;
    }
}

std::uint64_t PackCache::Limit() { return cache.limit; }

void PackCache::SetLimit(std::uint64_t bytes) {
    FinishWriting();
    cache.limit = bytes;
    cache.used.reset();
}

}  // namespace engine
