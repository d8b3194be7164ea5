#pragma once

#include <list>

#include "kp/port.h"
#include "kp/singleton.h"

namespace engine {
class Texture;
}

namespace Kp {

/// What the pack manager needs of the game. Unconnected, it uses the settings' resource host and never offers a retry.
class AssetPackHost : public Port<AssetPackHost> {
public:
    /// The prefix of pack addresses, and that of plain web files.
    virtual std::string ResourceURL() = 0;
    virtual std::string ResourceBaseURL() = 0;
    virtual std::optional<int> FileVersion(const std::string& cacheName) = 0;
    /// Answers true to try again, and false to drop every load. Letting go of `answer` counts as true.
    virtual void AskRetry(const std::string& title, const std::string& message, Callback<bool> answer) = 0;
    /// A download has succeeded, but the cache could not take it.
    virtual void OnPackNotKept() {}
};

/// Downloads, caches and shares asset packs and plain web files by path. Paths ignore case.
class AssetPackManager : public SingletonBehaviour<AssetPackManager> {
public:
    static constexpr int CONNECTION_TIMEOUT_SECOND = 30;
    static constexpr int kDefaultVersion = 200;

    /// The outcome for one path, shared by all who asked for it. Assets taken from it outlive it.
    class Result {
    public:
        explicit Result(std::string filePath) : filePath_(std::move(filePath)) {}

        /// Users beyond the first.
        int Count = 0;
        bool IsDownload = false;
        /// A scene change dropped the load: it will never be done.
        bool IsExit = false;
        /// A scene change came during the download, and nobody has asked for the pack since.
        bool IsLeft = false;
        bool IsDone = false;
        float Progress = 0;
        /// Once done, empty exactly when the load succeeded.
        std::string Error;
        /// That error is the server's word that it has no such pack.
        bool IsMissing = false;
        /// False keeps the entry through scene changes, for as long as its version is the newest.
        bool IsDispose = true;
        /// What the server's file list named when the pack was loaded. Unknown before the first login.
        std::optional<int> Version;
        /// Makes the loaders read built-in resources below the path.
        bool IsLocal = false;

        /// The loaders give nothing when there is no pack or no such asset.
        template <class T>
        Ref<T> LoadMainObject() const {
            return IsLocal ? engine::BuiltIn().Load<T>(filePath_) : LoadObject<T>(LastComponent(filePath_));
        }
        template <class T>
        Ref<T> LoadObject(std::string_view name) const {
            if (IsLocal) return engine::BuiltIn().Load<T>(LocalName(name));
            return asset_ ? asset_->Load<T>(name) : nullptr;
        }
        template <class T>
        Ref<T> Load3DObject(std::string_view name) const {
            const std::string last(LastComponent(name));
            auto object = LoadObject<T>(last);
            return object || IsLocal ? object : LoadObject<T>(last + ".prefab");
        }
        template <class T>
        std::vector<Ref<T>> LoadAll(std::string_view name = "") const {
            if (IsLocal) return engine::BuiltIn().LoadAll<T>(LocalName(LastComponent(name)));
            return asset_ ? asset_->LoadAll<T>() : std::vector<Ref<T>>();
        }

        const Ref<engine::AssetSource>& GetAsset() const { return asset_; }
        /// A web file's body.
        const std::optional<Bytes>& GetBinary() const { return bytes_; }
        /// A web file as a picture of its own size; absent when it is none.
        Ref<engine::Texture> GetTexture();

        void SetAsset(Ref<engine::AssetSource> asset) { asset_ = std::move(asset); }
        void SetBinary(Bytes bytes) { bytes_ = std::move(bytes); }
        void SetTexture(Ref<engine::Texture> texture);
        void Dispose();

    private:
        static std::string_view LastComponent(std::string_view path) { return path.substr(path.rfind('/') + 1); }
        std::string LocalName(std::string_view name) const { return filePath_ + "/" + std::string(name); }

        std::string filePath_;
        Ref<engine::AssetSource> asset_;
        std::optional<Bytes> bytes_;
        Ref<engine::Texture> tex_;
    };
    using Loaded = Callback<Ref<Result>>;

    /// Calls back on success and on failure; inside the call when the entry is already done, and never when a scene
    /// change drops the load. With `retry`, a failed download asks the player to try again, or is dropped too when the
    /// scene that it was for has been left.
    void Load(std::string_view filePath, Loaded callback = nullptr, bool retry = false);
    /// For those who poll: a pack from the cache calls back inside the call and costs no frame. A failure offers a
    /// retry, but when the server has no such pack, that is the outcome, or the player would be asked without end.
    void LoadIfAny(std::string_view filePath, Loaded callback);
    /// With `isCache`, the file is kept in the data folder and served from there next time.
    void WebDataLoad(std::string_view filePath, Loaded callback = nullptr, bool isCache = false);
    /// For a file that turned out to be of no use: the next load fetches it again.
    static void ForgetLocalCopy(std::string_view filePath);
    /// Present from the moment of a load until the entry is released.
    Ref<Result> GetResult(std::string_view filePath) const;
    /// Releases one user.
    void Dispose(std::string_view filePath);
    /// For a scene change: frees the finished entries and drops the loads that have not begun.
    void AllDispose();

    /// The cache name: "chara/model/c001" gives "chara/model/chara_model_c001".
    static std::string GetFileName(std::string_view filePath);

protected:
    void OnUpdate() override;
    void OnDestroy() override;

private:
    enum class Retry { Never, UnlessMissing, Always };

    void Begin(Routine load);
    void DropOutdated(const std::string& path);
    Routine DownLoad(std::string path, Loaded callback, Retry retry, bool atOnce);
    Routine WebDataDownLoad(std::string path, Loaded callback, bool isCache);
    Task<Ref<Result>> ShareOrCreate(std::string path, Loaded callback);
    Task<bool> WaitForSlot(std::string path, Ref<Result> entry);
    void Finish(const std::string& path, const Ref<Result>& entry, const Loaded& callback);
    void DropEverything();

    bool isDownload_ = false;
    bool gaveUp_ = false;
    std::unordered_map<std::string, Ref<Result>> assetPackLoadData_;
    std::list<Routine> downloadActiveList_;
};

}  // namespace Kp
