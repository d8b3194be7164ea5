#pragma once

#include "engine/engine.h"
#include "kp/asset_pack_manager.h"

namespace engine {
class Renderer;
class Texture;
}  // namespace engine

/// One request for a pack, with a retry offered on failure unless the server has none, for those who poll. It always
/// comes to an end: it keeps what arrived through a scene change, and asks again when a scene change dropped the
/// download.
class PackLoad {
public:
    explicit PackLoad(std::string path);
    PackLoad(const PackLoad&) = delete;
    ~PackLoad();

    bool IsDone();
    float Progress() const;
    /// Once done: the pack, or its error.
    const Kp::AssetPackManager::Result& Result() const { return **arrived_; }
    void Release() const;

private:
    void Request();

    std::string path_;
    Ref<std::optional<Kp::AssetPackManager::Result>> arrived_;
    Ref<Kp::AssetPackManager::Result> entry_;
};

/// The main picture of a pack; absent when it cannot be loaded.
Task<Ref<engine::Texture>> LoadPackTexture(std::string path);

/// Loads one object from a pack or from the built-in templates, and gives it a texture from another pack.
///
///     ModelLoad load;
///     for (auto loading = load.Load(false, path, name, texture); loading.Step(); co_await NextFrame())
///         option->LoadPar = load.Progress;
class ModelLoad {
public:
    /// Materials whose name starts so keep their own texture.
    static constexpr std::string_view NO_TEX_CHANGE_HEADER = "keep";

    /// The object is made in the routine's last step, so a load that fails or is dropped leaves nothing behind.
    /// `texName` may be empty or "-". The loader must outlive the routine.
    Routine Load(bool local, std::string path, std::string name, std::string texName);

    float Progress = 0;
    /// Empty on success.
    std::string Error;
    /// At the scene's root; the caller takes it over.
    Handle<Node> Object;
    Ref<engine::Texture> Texture;

private:
    template <class T>
    Task<Ref<T>> Fetch(std::string path, std::string name, float progressSpan, std::string missing);
    void ApplyTexture();
};

/// On a loadable object: renderers that take the loaded texture even while they are switched off.
class PartsTexChange : public Component {
public:
    void SetTexture(const Ref<engine::Texture>& texture);
    void Bind(Fields& f) override;

private:
    std::vector<Handle<engine::Renderer>> changeMaterials_;
};

namespace orsol::controller {

/// On the root of a unique model: what its author says about it. Its motions are the states of its animator.
class ModelData : public Component {
public:
    int MonsterType = 0;
    float Radius = 0.5f;
    Handle<Node> Center;
    float ModelSize = 1;

    void Bind(Fields& f) override;
};

}  // namespace orsol::controller
