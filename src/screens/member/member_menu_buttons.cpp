/*
 * Backs the bar that leads from one screen of a member to the others, and a helper that clears the
 * screen for her reaction. The costume, limit break and gift buttons go through Open, which lays a
 * fixed chain of scenes under the new one, while the story button pushes directly.
 */
#include "screens/member/member_menu_buttons.h"

#include "data/game_data.h"
#include "data/records/member.h"
#include "data/screen_arguments.h"
#include "screens/member/member_view.h"
#include "ui/navigation/footer_button.h"
#include "ui/navigation/header_ui.h"
#include "ui/navigation/scene_links.h"

using Kp::SceneID;

ENGINE_COMPONENT(MemberMenuButtons);

void MemberMenuButtons::Bind(Fields& f) {
    f("goLimitbreakNotice", goLimitbreakNotice_);
    f("giftTab", giftTab_);
    f("limitbreakTab", limitbreakTab_);
    f.Handler("OnClickCostumeButton", this, &MemberMenuButtons::OnClickCostumeButton);
    f.Handler("OnClickLimitbreakButton", this, &MemberMenuButtons::OnClickLimitbreakButton);
    f.Handler("OnClickGiftButton", this, &MemberMenuButtons::OnClickGiftButton);
    f.Handler("OnClickViewButton", this, &MemberMenuButtons::OnClickViewButton);
}

void MemberMenuButtons::Hide() {
    if (const auto bar = engine::Scene::FindComponent<MemberMenuButtons>()) bar->SlideOutRight();
}

void MemberMenuButtons::Show() {
    if (const auto bar = engine::Scene::FindComponent<MemberMenuButtons>()) bar->SlideBack();
}

void MemberMenuButtons::SetTabButtonActive() {
    const SceneID scene = SceneControlHelper::GetCurrentSceneID();
    giftTab_->SetSwapped(scene == SceneID::MEMBERGIVEITEM);
    limitbreakTab_->SetSwapped(scene == SceneID::MEMBERLIMITBREAK);
}

// Read anew on each update, so the notice follows the flag by itself; memberDetails must be set by
// the first one.
void MemberMenuButtons::OnUpdate() { ShowLimitbreakNorice(GameData::memberDetails->limitbreakFlag == 1); }

bool MemberMenuButtons::Open(SceneID scene) {
    if (IsBlock() || SceneControlHelper::GetCurrentSceneID() == scene) return false;
    // Replacing the chain instead of adding to it keeps the stack from growing as the player hops
    // between tabs.
    SceneControlHelper::SetScenes({SceneID::HOME, SceneID::MEMBERTOP, SceneID::MEMBERDETAILS});
    PushWithOk(scene);
    return true;
}

void MemberMenuButtons::OnClickCostumeButton() {
    // Set only when Open succeeds, or a refused press would leave the flag for a later viewer. The
    // viewer reads it after its costume reply, so this is early enough.
    if (Open(SceneID::MEMBERVIEW)) MemberView::isActiveCostumeView = true;
}

void MemberMenuButtons::OnClickViewButton() {
    if (IsBlock()) return;
    PushWithOk(SceneID::STORY);
    StoryArgments::Init();
    StoryArgments::charaId = GameData::charaDetailsCharaId;
    StoryArgments::listType = StoryArgments::ListType::MemberScenario;
}

void ShowMemberScreen(const std::vector<Handle<Node>>& panels, bool show) {
    for (const auto& panel : panels) panel->SetActive(show);
    show ? HeaderUI::Show() : HeaderUI::Hide();
    show ? FooterButton::Show() : FooterButton::Hide();
    show ? MemberMenuButtons::Show() : MemberMenuButtons::Hide();
}
