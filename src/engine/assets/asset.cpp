/*
 * Looks up files by name, whatever their case, and turns them into shared assets. Find tries a
 * name with several extensions through the source's own Read, and a type's loader builds the asset
 * from what it finds. LoadShared keeps the result in `loaded_` under type and lower-case name, so
 * that later loads get the same object.
 */
#include "engine/assets/asset.h"

#include <set>

#include "engine/core/log.h"
#include "engine/platform/files.h"

namespace engine {
namespace {

// Lists the folder once, when it is built; files added later are not seen. The map leads from the
// lower-case name to the one on the disk, which a case-sensitive file system needs.
class FolderSource final : public AssetSource {
public:
    explicit FolderSource(std::filesystem::path folder) : folder_(std::move(folder)) {
        // With an error code, a missing folder makes an empty source instead of throwing.
        std::error_code missing;
        for (const auto& entry : std::filesystem::recursive_directory_iterator(folder_, missing)) {
            if (!entry.is_regular_file()) continue;
            // The 1 stands for the separator, so the folder must be given without one at its end.
            const std::string name = entry.path().native().substr(folder_.native().size() + 1);
            files_[ToLower(name)] = name;
        }
    }

    std::string Name() const override { return folder_.filename(); }

    std::vector<std::string> Files() const override {
        std::vector<std::string> names;
        for (const auto& [key, name] : files_) names.push_back(name);
        return names;
    }

    bool Has(std::string_view file) const override { return files_.contains(ToLower(file)); }

    std::optional<Bytes> Read(std::string_view file) const override {
        const auto found = files_.find(ToLower(file));
        if (found == files_.end()) return std::nullopt;
        try {
            return ReadFile(folder_ / found->second);
        } catch (const FileError& failure) {
            // LoadShared catches only `LoadError`; a `FileError` would pass through it to the
            // caller.
            throw LoadError(failure.what());
        }
    }

private:
    std::filesystem::path folder_;
    std::map<std::string, std::string> files_;
};

}  // namespace

std::optional<AssetSource::File> AssetSource::Find(std::string_view name,
                                                   std::initializer_list<std::string_view> extensions) const {
    const auto read = [&](const std::string& file) -> std::optional<File> {
        auto bytes = Read(file);
        if (!bytes) return std::nullopt;
        return File{Name() + "/" + file, std::move(*bytes)};
    };
    for (const auto extension : extensions)
        if (auto file = read(std::string(name).append(extension))) return file;
    // Only the name is lowered, so the extensions must be given in lower case.
    for (const auto extension : extensions)
        if (ToLower(name).ends_with(extension)) return read(std::string(name));
    return std::nullopt;
}

Ref<Asset> AssetSource::LoadShared(std::type_index type, std::string_view name, Loader load) {
    std::pair key(type, ToLower(name));
    if (const auto known = loaded_.find(key); known != loaded_.end()) return known->second;

    Ref<Asset> asset;
    try {
        asset = load(*this, name);
    } catch (const LoadError& failure) {
        Log::Error("{0}", failure.what());
    }
    // Failures are not remembered, so the next load tries again.
    if (!asset) return nullptr;
    // "ui/button" becomes "button". Without a slash, `npos` + 1 wraps to 0 and the whole name
    // stays.
    if (asset->name.empty()) asset->name = name.substr(name.rfind('/') + 1);
    if (!asset->HoldsItsSource()) loaded_.emplace(std::move(key), asset);
    return asset;
}

std::vector<std::string> AssetSource::AssetNames(std::string_view prefix) const {
    // A set, because files that differ only in extension give the same asset name.
    std::set<std::string> names;
    for (const auto& file : Files())
        if (EqualsIgnoreCase(file.substr(0, prefix.size()), prefix)) names.insert(file.substr(0, file.rfind('.')));
    return {names.begin(), names.end()};
}

AssetSource& BuiltIn() {
    // Never destroyed: its textures and sounds must not be freed after their libraries have shut down.
    static const auto* const source = new Ref<FolderSource>(MakeRef<FolderSource>(Folders::Install() / "assets"));
    return **source;
}

Ref<TextAsset> TextAsset::Load(AssetSource& source, std::string_view name) {
    // The order decides: if both a .txt and a .json file have the name, the .txt is taken.
    auto file = source.Find(name, {".txt", ".bytes", ".json"});
    if (!file) return nullptr;
    auto text = MakeRef<TextAsset>();
    text->bytes = std::move(file->bytes);
    return text;
}

}  // namespace engine
