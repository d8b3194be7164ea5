/*
 * Drives the main menu's buttons: which one looks selected, the marks on them, the gacha countdown
 * and the change of scene on a tap. Marks and countdown are read from `GameData` on every update,
 * so other code changes them there. The selection changes through `SwapSprite`, which leaves the
 * diorama button's look to `UpdateDioramaCondition`, since that button can also be locked. The
 * static functions look the footer up in the scene and do nothing without one.
 */
#include "ui/navigation/footer_button.h"

#include "app/scene_control_helper.h"
#include "data/game_data.h"
#include "data/local_date_time.h"
#include "data/records/login.h"
#include "data/screen_arguments.h"
#include "ui/flows/popup_flows.h"
#include "ui/navigation/scene_links.h"

using Kp::SceneID;
using MainScene = FooterButton::MainScene;

namespace {

/// The room button's looks.
constexpr int kSelectedLook = 0, kLockedLook = 1;
/// The two kinds of time-limited gacha.
constexpr int kTimeLimitPlain = 5, kTimeLimitSpecial = 6;

/// By `MainScene`.
constexpr std::array kDestinations{SceneID::HOME,      SceneID::QUESTSELECT,    SceneID::MEMBERTOP,
                                   SceneID::DECKMAKE2, SceneID::COSTUMEPOWERUP, SceneID::GACHATOP,
                                   SceneID::DIORAMATOP};

// Kept outside the component, so that a footer created later starts with the last state. An engine
// reset clears it.
bool isShowGachaBadge = false;
const engine::OnReset reset{[] { isShowGachaBadge = false; }};

// Worked out from the rank at each call, so a rank gained meanwhile counts at the next one.
bool IsDioramaOpen() { return GameData::userData->rank >= Const::UnlockFooterDiorama; }

}  // namespace

ENGINE_COMPONENT(FooterButton);

Handle<FooterButton> FooterButton::GetComponent() { return engine::Scene::FindComponent<FooterButton>(); }

void FooterButton::Hide() {
    if (const auto footer = GetComponent()) footer->SlideOut(-1);
}

void FooterButton::Show() {
    if (const auto footer = GetComponent()) footer->SlideBack();
}

// Returns an empty text without login data or once less than a second is left;
// `UpdateGachaTimeLimit` takes that as the end. On white the colour is red, otherwise lime from
// one day on and yellow below.
std::string FooterButton::LimitCountDown(bool isBackWhite) {
    if (!GameData::loginData) return "";
    const TimeSpan left = LocalDateTime::TimeDifference(GameData::loginData->gachaTimeLimit);
    const char* color = isBackWhite ? "red" : left.Days() >= 1 ? "lime" : "yellow";
    // Days are turned into hours: 1 day and 3 hours show as 27 hours in lime, with the minutes
    // dropped. Below one hour, minutes and seconds appear.
    if (const int hours = left.Days() * 24 + left.Hours(); hours >= 1)
        return Format("あと<color={1}>{0}</color>時間", hours, color);
    if (left.Minutes() >= 1) return Format("あと<color={2}>{0}分{1}秒</color>", left.Minutes(), left.Seconds(), color);
    if (left.Seconds() >= 1) return Format("あと<color={1}>{0}秒</color>", left.Seconds(), color);
    return "";
}

void FooterButton::Bind(Fields& f) {
    f("selected", selected_);
    f("swaps", swaps_);
    f("goPowerupCampaignMark", goPowerupCampaignMark_);
    f("goMemberCampaignMark", goMemberCampaignMark_);
    f("goGerillaQuestBadge", goGerillaQuestBadge_);
    f("goGachaBadge", goGachaBadge_);
    f("goDioramaLock", goDioramaLock_);
    f("gachaTimeLimitSwap", gachaTimeLimitSwap_);
    f("gachaTimeLimitText", gachaTimeLimitText_);
    // One handler serves the whole menu; the `MainScene` it receives tells which button was
    // tapped.
    f.Handler("OnClickArea", this, &FooterButton::OnClick);
}

void FooterButton::OnStart() {
    // A selection made before the start is applied now. Without one the diorama button still needs
    // its lock and look set.
    if (selected_)
        SwapSprite(*selected_);
    else
        UpdateDioramaCondition();
    ShowGachaBadge(isShowGachaBadge);
}

void FooterButton::OnUpdate() {
    goPowerupCampaignMark_->SetActive(GameData::IsCostumePowerupCampaign);
    goMemberCampaignMark_->SetActive(GameData::IsMemberCampaign);
    goGerillaQuestBadge_->SetActive(GameData::IsActiveGerillaQuest);
    UpdateGachaTimeLimit();
}

void FooterButton::UpdateGachaTimeLimit() {
    const auto& login = GameData::loginData;
    if (!login) return;
    // A limit of 0 means that no countdown runs, and the text is left alone.
    if (login->gachaTimeLimit > 0) {
        gachaTimeLimitText_->text = LimitCountDown(false);
        if (gachaTimeLimitText_->text.empty()) {
            // The time is up, so the offer is cleared in the shared login data. As the type is
            // read after this, the mark disappears in the same update.
            login->gachaTimeLimitType = 0;
            login->gachaTimeLimit = 0;
        }
    }
    // Types other than the two known ones hide the mark.
    const int type = login->gachaTimeLimitType;
    gachaTimeLimitSwap_->SetActive(type == kTimeLimitPlain || type == kTimeLimitSpecial);
    gachaTimeLimitSwap_->SetSwapped(type == kTimeLimitSpecial);
}

void FooterButton::SwapSprite(MainScene scene) {
    selected_ = scene;
    // The index in `swaps_` is taken as the `MainScene` value, so the bound list must keep the
    // order of that enum.
    for (int i = 0; i < std::ssize(swaps_); ++i) swaps_[i]->SetSwapped(static_cast<MainScene>(i) == scene);
    // Must come after the loop, which treats the diorama button like the others and would
    // overwrite its locked look.
    UpdateDioramaCondition();
}

// Being selected wins over being locked for the look, while the lock mark follows the rank alone.
void FooterButton::UpdateDioramaCondition() {
    const auto& look = swaps_.at(static_cast<int>(MainScene::Diorama));
    goDioramaLock_->SetActive(!IsDioramaOpen());
    if (selected_ == MainScene::Diorama)
        look->Swap(kSelectedLook);
    else if (IsDioramaOpen())
        look->Revert();
    else
        look->Swap(kLockedLook);
}

void FooterButton::ShowGachaBadge(bool isShow) {
    // Remembered as well as shown, for the footers that start later.
    isShowGachaBadge = isShow;
    goGachaBadge_->SetActive(isShow);
}

void FooterButton::OnClick(MainScene scene) {
    if (IsBlock()) return;
    PlayOk();
    // A locked room explains its condition and returns before `SwapSprite`, so the selection stays
    // where it was.
    if (scene == MainScene::Diorama && !IsDioramaOpen())
        return ShowLocked("ヴェルナリウム", Format("・RANK{0}以上", Const::UnlockFooterDiorama));
    // The table is indexed by the enum, so a new `MainScene` needs an entry at the same position;
    // `at` throws for a value beyond the end.
    const SceneID destination = kDestinations.at(static_cast<int>(scene));

    SwapSprite(scene);
    // Home replaces the scene, whereas the others go through `PushFromHome`.
    if (scene == MainScene::Home)
        SceneControlHelper::SceneChange(destination);
    else
        PushFromHome(destination);
    if (scene == MainScene::Diorama) DioramaTopArgments::contentsType = DioramaTopArgments::ContentsType::DioramaTop;
    if (scene == MainScene::Gacha) GachaTopArgments::Init();
}
