#pragma once

#include <map>
#include <optional>
#include <typeindex>

#include "engine/core/ref.h"
#include "engine/core/text.h"

namespace engine {

class AssetSource;

/// Base of shared content. An asset stays usable after the source that it came from is gone.
///
/// A loadable type declares `static Ref<T> Load(AssetSource&, std::string_view name)`, which gives nothing when the
/// source has no such asset and throws `LoadError` when it is damaged.
class Asset {
public:
    virtual ~Asset() = default;
    /// Such an asset is not kept by its source in turn, or neither would ever be freed.
    virtual bool HoldsItsSource() const { return false; }
    std::string name;
};

/// A set of named files: a pack, or the resources built into the game. Names use '/' and ignore case.
class AssetSource : public std::enable_shared_from_this<AssetSource> {
public:
    struct File {
        /// The source's and the file's name, for messages.
        std::string path;
        Bytes bytes;
    };

    virtual ~AssetSource() = default;

    virtual std::string Name() const = 0;
    /// Sorted, with their extensions.
    virtual std::vector<std::string> Files() const = 0;
    virtual bool Has(std::string_view file) const = 0;
    /// Nothing when absent; throws `LoadError` when damaged.
    virtual std::optional<Bytes> Read(std::string_view file) const = 0;

    /// The first file that is called `name` + one of the extensions, or else just `name` if that ends in one.
    std::optional<File> Find(std::string_view name, std::initializer_list<std::string_view> extensions) const;

    /// The asset of that name (without extension), shared with earlier loads. Absent when there is none; a damaged
    /// one is logged as an error and absent too.
    template <class T>
    Ref<T> Load(std::string_view name) {
        return LoadShared(
                   typeid(T), name,
                   [](AssetSource& source, std::string_view asset) -> Ref<Asset> { return T::Load(source, asset); })
            .template As<T>();
    }

    /// Every asset of the type whose name starts with `prefix`, in name order.
    template <class T>
    std::vector<Ref<T>> LoadAll(std::string_view prefix = "") {
        std::vector<Ref<T>> assets;
        for (const auto& name : AssetNames(prefix))
            if (auto asset = Load<T>(name)) assets.push_back(asset);
        return assets;
    }

    /// Lets go of the loaded assets; those still in use elsewhere live on.
    void ForgetLoaded() { loaded_.clear(); }

private:
    using Loader = Ref<Asset> (*)(AssetSource&, std::string_view);
    Ref<Asset> LoadShared(std::type_index type, std::string_view name, Loader load);
    std::vector<std::string> AssetNames(std::string_view prefix) const;

    std::map<std::pair<std::type_index, std::string>, Ref<Asset>> loaded_;
};

/// What ships with the game: the `assets` folder.
AssetSource& BuiltIn();

/// A ".txt", ".bytes" or ".json" file as it stands.
class TextAsset : public Asset {
public:
    static Ref<TextAsset> Load(AssetSource& source, std::string_view name);
    Bytes bytes;
};

}  // namespace engine
