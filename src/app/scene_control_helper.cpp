/*
 * Wraps each change of scene with the work around it: `SceneReset` releases packs and stops
 * scripts, then the controller loads the scene and calls back to start its music. The scene model
 * is shared with the controller, so the getters and `SetScenes` work on the same back stack.
 */
#include "app/scene_control_helper.h"

#include "app/init_game_setting.h"
#include "app/ports.h"
#include "app/sound_helper.h"
#include "kp/asset_pack_manager.h"

using Kp::SceneID;
using BgmID = orsol::SoundHelper::BgmID;

namespace {

/// Nothing where the music that is playing goes on.
std::optional<BgmID> MusicOf(SceneID scene) {
    using enum SceneID;
    // Both ends belong to the span.
    struct Span {
        SceneID first, last;
        std::optional<BgmID> music;
    };
    // Spans compare the numeric values of `SceneID`, so an id inserted between two ends takes on
    // that span's music. The first match wins. An empty entry lets the current music go on,
    // whereas an id without an entry gets `TitleSpring`.
    static constexpr Span kSpans[] = {
        {TITLE, TITLE, BgmID::ThemeSong},
        {CHANGESCENELOADING, CHANGESCENELOADING, std::nullopt},
        {BATTLE2, BATTLERESULT, std::nullopt},
        {GACHAANIM, GACHAANIM, std::nullopt},
        {DIORAMA, DIORAMA, BgmID::Member},
        {MEMBERTOP, MEMBERGIVEITEM, BgmID::Member},
        {MEMBERVIEW, MEMBERVIEW, BgmID::Member},
        {DIORAMASHOP, DIORAMAPROFILE, BgmID::Member},
        {VOTETOP, VOTERANKING, BgmID::Member},
        {QUESTSELECT, QUESTSUPPORTERSELECT, BgmID::Quest},
        {RAIDSELECT, RAIDSELECT, BgmID::Quest},
        {EVENTQUEST, EVENTQUEST, BgmID::Quest},
        {COSTUMESELL, COSTUMEPOWERUPRESULT, BgmID::Costume},
        {GACHATOP, GACHATOP, BgmID::Gacha},
        {GACHARESULT, GACHARESULT, BgmID::Gacha},
    };
    for (const auto& span : kSpans)
        if (scene >= span.first && scene <= span.last) return span.music;
    return BgmID::TitleSpring;
}

SceneController::Changed MusicChoice() { return {engine::Owner::Forever(), &SceneControlHelper::PlayBgm}; }

}  // namespace

void SceneControlHelper::SceneChange(SceneID sceneId, bool releaseMemory) {
    SceneReset();
    SceneController()->SceneChange(sceneId, MusicChoice(), releaseMemory);
}

void SceneControlHelper::PushScene(SceneID sceneId, bool isNonStackSameScene, bool releaseMemory) {
    SceneReset();
    SceneController()->PushScene(sceneId, MusicChoice(), isNonStackSameScene, releaseMemory);
}

void SceneControlHelper::PopScene() {
    // Checked before the reset, so that a pop with nothing to go back to leaves the packs and
    // scripts of the current scene alone.
    if (GetBeforeSceneID() == SceneID::NON_SCENE) {
        Log::Warning("There is no scene to go back to from {0}.", GetCurrentSceneID());
        return;
    }
    SceneReset();
    SceneController()->PopScene(MusicChoice());
}

void SceneControlHelper::SetScenes(const std::vector<SceneID>& scenes) {
    if (scenes.empty()) return;
    // For scenes A, B, C the first call clears the stack and makes A current; the pushes then
    // leave C current, with B and then A behind it.
    Model().SceneChange(scenes.front());
    for (const auto scene : std::span(scenes).subspan(1)) Model().PushScene(scene);
}

void SceneControlHelper::SceneReset() {
    Kp::AssetPackManager::Instance()->AllDispose();
    if (auto* stage = ScriptStage::Find()) stage->SceneChangeInit();
}

void SceneControlHelper::PlayBgm(SceneID sceneId) {
    if (const auto music = MusicOf(sceneId)) orsol::SoundHelper::PlayBgm(*music);
}

bool SceneControlHelper::IsLoading() { return SceneController()->IsLoading(); }

Handle<SceneController> SceneControlHelper::SceneController() {
    // Keeps one controller on this node, so that its loads wait for each other. The leading `::`
    // is needed because this method's name hides the class.
    return InitGameSetting::Instance()->GetNode().GetOrAdd<::SceneController>();
}
