#include "client/wiring.h"

#include "app/option_util.h"
#include "app/ports.h"
#include "data/game_data.h"
#include "kp/asset_pack_manager.h"
#include "kp/sound_manager.h"
#include "net/dialog_util.h"
#include "net/network_const.h"
#include "stage/controller/camera_controller.h"
#include "stage/dvn/dvn.h"

namespace {

class PackHost : public Kp::AssetPackHost {
    std::string ResourceURL() override { return NetworkConst::GetResourceURL(); }
    std::string ResourceBaseURL() override { return NetworkConst::GetResourceBaseURL(); }

    std::optional<int> FileVersion(const std::string& cacheName) override {
        const auto found = GameData::files.find(cacheName);
        return found == GameData::files.end() ? std::nullopt : std::optional(found->second);
    }

    void AskRetry(const std::string& title, const std::string& message, Callback<bool> answer) override {
        DialogUtil::ShowAssetPackErrorOkRetryDialog(title, message, std::move(answer));
    }
};

class PlayerSoundOptions : public Kp::SoundOptions {
    Values Read() override {
        return {OptionUtil::SoundFlag, OptionUtil::BgmVolume, OptionUtil::VoiceVolume, OptionUtil::SeVolume};
    }
};

class DvnStage : public ScriptStage {
    void SceneChangeInit() override {
        if (const auto manager = dvn::DvnManager::Existing()) manager->SceneChangeInit();
    }

    Handle<engine::Camera> MainCamera() override { return dvn::Stage().MainCamera()->Camera(); }

    void HideBackground() override {
        if (dvn::DvnManager::IsInstanceActive()) dvn::Stage().SetVisible(0, dvn::Type::Bg, false);
    }

    void SetOriginViewPort(Node& camera, engine::Rect viewport) override {
        if (const auto controller = camera.Get<orsol::controller::CameraController>())
            controller->SetFullScreen(viewport);
    }
};

template <class Implementation>
void Connect() {
    Implementation::Connect(std::make_shared<Implementation>());
}

void RegisterScenes() {
    for (const auto scene : engine::EnumValues<Kp::SceneID>())
        if (scene != Kp::SceneID::NON_SCENE)
            engine::Scene::Register(static_cast<int>(scene), Format("Scenes/{0}", scene));
}

}  // namespace

void WireClient() {
    RegisterScenes();

    Connect<PackHost>();
    Connect<PlayerSoundOptions>();
    Connect<DvnStage>();
}
