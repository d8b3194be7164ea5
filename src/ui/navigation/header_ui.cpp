/*
 * Fills the top bar from the player record and answers its buttons. Start and `SetData` copy name,
 * rank, experience and the AP and BP maxima, while an update reads the current AP, BP, gold, gems
 * and sound setting. The maxima have to be there before an update shows AP and BP against them, so
 * `ShowPlayer` sets them first and then calls `OnUpdate` itself. The simple header shares the menu
 * and sound actions, but sets its sprite only at start and on a tap.
 */
#include "ui/navigation/header_ui.h"

#include "app/option_util.h"
#include "app/scene_control_helper.h"
#include "data/game_data.h"
#include "data/user_data_util.h"
#include "ui/navigation/menu_window.h"
#include "ui/navigation/scene_links.h"

using Kp::SceneID;
using orsol::SoundHelper;

namespace {

constexpr auto kStaminaTextFormat = "<size=18>{0}</size><size=14>/{1}</size>";
constexpr auto kTimeTextFormat = "{0:D2}:{1:D2}";

// A new menu for each tap: the popup destroys itself after closing, so no handle is kept.
void OpenMenu() {
    Orsol::UI::MenuWindow::CreateDialog()->Show();
    PlayOk();
}

}  // namespace

ENGINE_COMPONENT(HeaderUI);
ENGINE_COMPONENT(HeaderSimpleUI);

Handle<HeaderUI> HeaderUI::GetComponent() { return engine::Scene::FindComponent<HeaderUI>(); }

void HeaderUI::Hide() {
    if (const auto header = GetComponent()) header->SlideOut(1);
}

void HeaderUI::Show() {
    if (const auto header = GetComponent()) header->SlideBack();
}

// A value at or above the maximum takes the whole `BarSize`, which also keeps 0 of 0 out of the
// interpolation. Below that the width is the value's share: 25 of 100 gives 0.25 * 120 = 30.
void HeaderUI::UpdateBarWidth(engine::RectTransform& bar, int currentValue, int maxValue) {
    const bool full = currentValue >= maxValue;
    bar.SetWidth(full ? BarSize
                      : engine::InverseLerp(0, static_cast<float>(maxValue), static_cast<float>(currentValue)) *
                            BarSize);
}

void HeaderUI::Bind(Fields& f) {
    f("title", title_);
    f("userNameText", userNameText_);
    f("rankText", rankText_);
    // A layout may lack the optional parts, so each use of them is checked first.
    f.Optional("rankExpText", rankExpText_);
    f.Optional("transformExpBar", transformExpBar_);
    f("staminaText", ap_.text);
    f("apRecoveryTimeText", ap_.recoveryTimeText);
    f("transformApBar", transformApBar_);
    f("bpText", bp_.text);
    f("bpRecoveryTimeText", bp_.recoveryTimeText);
    f("goldText", goldText_);
    f("gemText", gemText_);
    f.Optional("goSoundButton", goSoundButton_);
    f.Optional("goSceneTitle", goSceneTitle_);
    f.Optional("goLogo", goLogo_);
    f("BackButton", goBackButton_);
    f.Handler("OnClickBackButton", this, &HeaderUI::OnClickBackButton);
    f.Handler("OnClickMenuButton", this, &HeaderUI::OnClickMenuButton);
    f.Handler("OnClickSoundButton", this, &HeaderUI::OnClickSoundButton);
    f.Handler("OnClickGemButton", this, &HeaderUI::OnClickGemButton);
}

void HeaderUI::OnCreate() {
    SlidingBar::OnCreate();
    SetSceneTitle(title_);
}

void HeaderUI::OnStart() {
    ShowPlayer();
    // Home is the bottom of the back stack.
    const bool atHome = SceneControlHelper::GetCurrentSceneID() == SceneID::HOME;
    goBackButton_->SetActive(!atHome);
    if (goSoundButton_) goSoundButton_->SetActive(atHome);
}

void HeaderUI::SetData() {
    ShowPlayer();
    // Without a layout title, the one that a screen has set stays.
    if (!title_.empty()) SetSceneTitle(title_);
}

void HeaderUI::ShowPlayer() {
    const auto& user = *GameData::userData;
    UpdateUserName();
    rankText_->text = engine::ToString(user.rank);
    // A `nextRankExp` of 0 counts as nothing missing, which fills the bar. With 500 for the next
    // rank, 420 gained and a `rankupExp` of 200, 80 are missing and the bar stands at 120 of 200.
    const int missingExp = user.nextRankExp == 0 ? 0 : user.nextRankExp - user.rankExp;
    if (rankExpText_) rankExpText_->text = engine::ToString(missingExp);
    if (transformExpBar_) UpdateBarWidth(*transformExpBar_, user.rankupExp - missingExp, user.rankupExp);
    ap_.max = user.maxAp;
    bp_.max = user.maxBp;
    OnUpdate();
}

void HeaderUI::SetSceneTitle(const std::string& text) {
    if (goLogo_) goLogo_->SetActive(text.empty());
    if (!goSceneTitle_) return;
    goSceneTitle_->SetActive(!text.empty());
    // An empty text has just deactivated the plate, so the search includes inactive nodes.
    goSceneTitle_->GetInChildren<Text>(engine::Inactive::Include)->text = text;
}

void HeaderUI::UpdateUserName() { userNameText_->text = GameData::userData->name; }

void HeaderUI::SoundButtonSpriteSwap(bool soundOn) {
    if (goSoundButton_)
        goSoundButton_->GetInChildren<ButtonSpriteSwap>(engine::Inactive::Include)->SetSwapped(!soundOn);
}

// 125 seconds read as 02:05, and 3700 as 61:40, since minutes do not carry into hours. At or above
// the maximum the time is hidden, even if seconds are left.
void HeaderUI::Stamina::Show(int value, int secondsToNext) const {
    constexpr int kMinute = 60;
    text->text = Format(kStaminaTextFormat, value, max);
    recoveryTimeText->text = Format(kTimeTextFormat, secondsToNext / kMinute, secondsToNext % kMinute);
    recoveryTimeText->GetNode().Parent()->SetActive(secondsToNext > 0 && value < max);
}

void HeaderUI::OnUpdate() {
    const int ap = UserDataUtil::GetCurrentAp();
    ap_.Show(ap, UserDataUtil::GetApRemainTime());
    bp_.Show(UserDataUtil::GetCurrentBp(), UserDataUtil::GetBpRemainTime());
    UpdateBarWidth(*transformApBar_, ap, ap_.max);
    goldText_->text = Format(Const::GoldTextFormat, GameData::userData->gold);
    gemText_->text = Format(Const::GoldTextFormat, UserDataUtil::GetGemCount());
    SoundButtonSpriteSwap(OptionUtil::SoundFlag);
}

void HeaderUI::OnClickBackButton() {
    // Comes before the block check, so a handler that should respect the block has to test it
    // itself.
    if (onClickBackButton) return onClickBackButton();
    if (IsBlock()) return;
    SceneControlHelper::PopScene();
    SoundHelper::PlaySe(SoundHelper::SeID::Back);
}

void HeaderUI::OnClickMenuButton() {
    if (!IsBlock()) OpenMenu();
}

void HeaderUI::OnClickSoundButton() {
    if (IsBlock()) return;
    SoundButtonSpriteSwap(OptionUtil::ToggleSound());
    PlayOk();
}

void HeaderUI::OnClickGemButton() {
    // The `true` keeps Back from leading from the gem shop to itself.
    if (!IsBlock()) PushWithOk(SceneID::SHOPGEMS, true);
}

void HeaderSimpleUI::Bind(Fields& f) {
    f("goSoundButton", goSoundButton_);
    f.Handler("OnClickMenuButton", this, &HeaderSimpleUI::OnClickMenuButton);
    f.Handler("OnClickSoundButton", this, &HeaderSimpleUI::OnClickSoundButton);
}

void HeaderSimpleUI::OnStart() { SoundButtonSpriteSwap(OptionUtil::SoundFlag); }
void HeaderSimpleUI::OnClickMenuButton() { OpenMenu(); }
void HeaderSimpleUI::OnClickSoundButton() {
    SoundButtonSpriteSwap(OptionUtil::ToggleSound());
    PlayOk();
}
