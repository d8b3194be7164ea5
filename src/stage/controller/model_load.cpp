/*
 * Loads a model and its texture in routines that poll a pack request once a frame until it has a
 * result or an error. Load gets the template, then the texture, and makes the object once it has
 * what was asked for. A failed step leaves its message in Error, and a pack that lacks the wanted
 * object is released.
 */
#include "stage/controller/model_load.h"

#include "engine/render/renderer.h"
#include "engine/render/texture.h"

using Kp::AssetPackManager;

PackLoad::PackLoad(std::string path)
    : path_(std::move(path)), arrived_(MakeRef<std::optional<AssetPackManager::Result>>()) {
    Request();
}

void PackLoad::Request() {
    const auto manager = AssetPackManager::Instance();
    // The callback shares the slot instead of pointing to this object, because it is registered
    // for good and may run after the object has gone.
    const auto keep = [arrived = arrived_](const Ref<AssetPackManager::Result>& result) { *arrived = *result; };
    manager->LoadIfAny(path_, {engine::Owner::Forever(), keep});
    entry_ = manager->GetResult(path_);
}

bool PackLoad::IsDone() {
    if (*arrived_) return true;
    // An entry that has exited is requested anew; one that the manager no longer holds ends the
    // wait with an error, so that nobody polls for ever.
    if (entry_ && entry_->IsExit)
        Request();
    else if (!entry_ || entry_ != AssetPackManager::Instance()->GetResult(path_))
        arrived_->emplace(path_).Error = "given up";
    return arrived_->has_value();
}

PackLoad::~PackLoad() {
    // Templates refer back to their pack, and the manager unties only the packs that it still holds.
    const auto pack = *arrived_ ? Result().GetAsset() : nullptr;
    if (pack && entry_ && entry_->GetAsset() != pack) pack->ForgetLoaded();
}

float PackLoad::Progress() const { return entry_ ? entry_->Progress : 0; }

void PackLoad::Release() const { AssetPackManager::Instance()->Dispose(path_); }

Task<Ref<engine::Texture>> LoadPackTexture(std::string path) {
    PackLoad pack(path);
    while (!pack.IsDone()) co_await engine::NextFrame();
    const auto texture = pack.Result().LoadMainObject<engine::Texture>();
    if (!texture) {
        Log::Warning("There is no picture {0}", path);
        pack.Release();
    }
    co_return texture;
}

// An empty name takes the pack's main object.
template <class T>
Task<Ref<T>> ModelLoad::Fetch(std::string path, std::string name, float progressSpan, std::string missing) {
    // The pack's share is added to where the progress stood: the texture starts at 0.6 with a span
    // of 0.3, so half a pack shows 0.75.
    const float start = Progress;
    PackLoad pack(path);
    while (!pack.IsDone()) {
        Progress = start + progressSpan * pack.Progress();
        co_await engine::NextFrame();
    }
    const auto& result = pack.Result();
    const auto asset = name.empty() ? result.LoadMainObject<T>() : result.Load3DObject<T>(name);
    if (!asset) {
        // The pack's own error comes first; the caller's message is for a pack that arrived
        // without the object.
        Error = result.Error.empty() ? missing : result.Error;
        pack.Release();
    }
    co_return asset;
}

Routine ModelLoad::Load(bool local, std::string path, std::string name, std::string texName) {
    *this = ModelLoad();
    Ref<engine::Template> source;
    if (local) {
        source = engine::BuiltIn().Load<engine::Template>(path.empty() ? name : path + "/" + name);
        if (!source) Error = "request null";
    } else {
        const std::string missing = "load object:" + name;
        source = co_await Fetch<engine::Template>(path, name, 0.5f, missing);
    }
    if (!source) co_return;
    Progress = 0.6f;

    if (!texName.empty() && texName != "-") {
        // Leading slashes mark a full pack path: "/tex/red" becomes "tex/red", while "red" for the
        // model path "chara/a" becomes "chara/a_Texture/red". In a name of slashes alone the
        // search finds nothing, and the minimum keeps substr within range.
        const auto absolute = std::min(texName.find_first_not_of('/'), texName.size());
        const std::string pack = absolute > 0 ? texName.substr(absolute) : path + "_Texture/" + texName;
        const std::string mainObject, missing = "load tex:" + texName;
        Texture = co_await Fetch<engine::Texture>(pack, mainObject, 0.3f, missing);
        if (!Texture) co_return;
        Progress = 1;
    }

    if (!engine::Guarded("loading " + name, [&] { Object = source->Instantiate(); }) || !Object)
        Error = "load object:" + name;
    else if (Texture)
        ApplyTexture();
}

void ModelLoad::ApplyTexture() {
    for (const auto& renderer : Object->GetAllInChildren<engine::Renderer>())
        for (auto& material : renderer->materials)
            if (!material.name.starts_with(NO_TEX_CHANGE_HEADER)) material.texture = Texture;
    // These parts do not look at the material's name, so a "keep" material of a listed renderer
    // changes as well.
    for (const auto& parts : Object->GetAllInChildren<PartsTexChange>()) parts->SetTexture(Texture);
}

ENGINE_COMPONENT(PartsTexChange);

void PartsTexChange::Bind(Fields& f) { f("changeMaterials", changeMaterials_); }

void PartsTexChange::SetTexture(const Ref<engine::Texture>& texture) {
    for (const auto& renderer : changeMaterials_)
        for (auto& material : renderer->materials) material.texture = texture;
}

namespace orsol::controller {

ENGINE_COMPONENT(ModelData);

void ModelData::Bind(Fields& f) {
    f("monsterType", MonsterType);
    f("radius", Radius);
    f.Optional("center", Center);
    f("modelSize", ModelSize);
}

}  // namespace orsol::controller
