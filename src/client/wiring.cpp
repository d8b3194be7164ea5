/*
 * Implements the interfaces through which lower layers reach the game's data, dialogs and stage,
 * and hands one instance of each to its port. The adapters hold almost no state: they read the
 * current statics or look up the current manager at each call. WireClient also registers the
 * scenes, which must happen before one is loaded by its id.
 */
#include "client/wiring.h"

#include "app/option_util.h"
#include "app/ports.h"
#include "app/scene_control_helper.h"
#include "data/game_data.h"
#include "kp/asset_pack_manager.h"
#include "kp/sound_manager.h"
#include "net/dialog_util.h"
#include "net/network_const.h"
#include "stage/controller/camera_controller.h"
#include "stage/dvn/dialogs.h"
#include "stage/dvn/dvn.h"
#include "ui/popups/confirm_dialog.h"
#include "ui/popups/system_dialogs.h"

namespace {

class PackHost : public Kp::AssetPackHost {
    std::string ResourceURL() override { return NetworkConst::GetResourceURL(); }
    std::string ResourceBaseURL() override { return NetworkConst::GetResourceBaseURL(); }

    std::optional<int> FileVersion(const std::string& cacheName) override {
        // A pack that the file list does not name has no version, which is told apart from version
        // 0.
        const auto found = GameData::files.find(cacheName);
        return found == GameData::files.end() ? std::nullopt : std::optional(found->second);
    }

    void AskRetry(const std::string& title, const std::string& message, Callback<bool> answer) override {
        DialogUtil::ShowAssetPackErrorOkRetryDialog(title, message, std::move(answer));
    }

    void OnPackNotKept() override {
        // The exchange sets the flag and gives its former value, so only the first failure shows
        // the notice. The flag belongs to this instance, and WireClient makes a new one at each
        // call.
        if (std::exchange(toldOfCache_, true)) return;
        Notices::Show("データエラー",
                      "ダウンロードしたデータを保存できませんでした。\n"
                      "ゲームは続けられますが、通信量が増えます。\n空き容量と保存先をご確認ください。");
    }

    bool toldOfCache_ = false;
};

class PlayerSoundOptions : public Kp::SoundOptions {
    Values Read() override {
        // Read afresh at each call, so changed options are seen. The order must follow the fields
        // of Values.
        return {OptionUtil::SoundFlag, OptionUtil::BgmVolume, OptionUtil::VoiceVolume, OptionUtil::SeVolume};
    }
};

class DvnStage : public ScriptStage {
    void SceneChangeInit() override {
        // Existing is asked, and may give nothing, so a scene change without a script manager does
        // nothing here.
        if (const auto manager = dvn::DvnManager::Existing()) manager->SceneChangeInit();
    }

    void BeginSceneChange() override {
        // Holds the script from here until EndSceneChange lets it go.
        if (const auto manager = dvn::DvnManager::Existing()) manager->VdnScript()->Held = true;
    }

    void EndSceneChange() override {
        // The reset comes before the release, so the script does not go on with the state from
        // before the change.
        SceneChangeInit();
        if (const auto manager = dvn::DvnManager::Existing()) manager->VdnScript()->Held = false;
    }

    Handle<engine::Camera> MainCamera() override { return dvn::Stage().MainCamera()->Camera(); }

    void HideBackground() override {
        if (dvn::DvnManager::IsInstanceActive()) dvn::Stage().SetVisible(0, dvn::Type::Bg, false);
    }

    void SetOriginViewPort(Node& camera, engine::Rect viewport) override {
        // A camera without this controller is left as it is.
        if (const auto controller = camera.Get<orsol::controller::CameraController>())
            controller->SetFullScreen(viewport);
    }
};

class NoticeBoxes : public Notices {
    void ShowOkDialog(const std::string& title, const std::string& message) override {
        Orsol::UI::ShowNotice(title, message);
    }
};

class ErrorBoxes : public ErrorDialogHost {
    void Show(const std::string& title, const std::string& message, const std::vector<Button>& buttons,
              Callback<ButtonType> closed) override {
        Orsol::UI::ButtonList row;
        // The button types are cast by number here and back again in the report, so both
        // enumerations must keep equal values for the same button.
        for (const auto& button : buttons)
            row.push_back({.type = static_cast<Orsol::UI::ButtonType>(button.type), .label = button.label});
        const auto report = [closed](int, Orsol::UI::ButtonType type) { closed(static_cast<ButtonType>(type)); };
        // The report is given the owner of the original callback, so it is bound to the same owner
        // as the callback it calls.
        Orsol::UI::ShowErrorBox(title, message, row, {closed.GetOwner(), report});
    }

    void ClearStage() override { Orsol::UI::ClearStage(); }
    void PushTitleScene() override { SceneControlHelper::PushScene(Kp::SceneID::TITLE); }
};

class ScriptBoxes : public dvn::Dialogs {
    void ShowOk(const std::string& title, const std::string& message, std::optional<Vec2> size, Action onOk) override {
        const auto box = Orsol::UI::ConfirmDialog::CreateOkDialog(title, message, std::move(onOk));
        // Without a size the box keeps its own; a given one is applied before the box is shown.
        if (size) box->SetSize(size->x, size->y);
        box->Show();
    }
};

template <class Implementation>
void Connect() {
    // Calls the static Connect that the implementation inherits from its port, which receives the
    // only reference made here.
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
    engine::SetFailureHandler(Orsol::UI::ReportUnexpectedError);

    Connect<PackHost>();
    Connect<PlayerSoundOptions>();
    Connect<NoticeBoxes>();
    Connect<ErrorBoxes>();
    Connect<ScriptBoxes>();
    Connect<DvnStage>();
}
