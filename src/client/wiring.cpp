#include "client/wiring.h"

#include "app/option_util.h"
#include "data/game_data.h"
#include "kp/asset_pack_manager.h"
#include "kp/sound_manager.h"
#include "net/dialog_util.h"
#include "net/network_const.h"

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
}
