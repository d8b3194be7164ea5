/*
 * Shows the login calendars one by one, with the days received so far marked and today's mark
 * animated. OnCreate takes the list from `LoginBonusArgument`, and SetLoginBonusData fills the
 * view for `bonusNumber_` and slides it in. A tap on OK slides it out, and the end of that slide
 * calls SetLoginBonusData for the next calendar; after the last one the home scene follows.
 * `isAnimation_` starts as true and keeps taps out until a calendar has come to rest.
 */
#include "screens/gacha/login_bonus.h"

#include "app/asset_pack_resources.h"
#include "app/scene_control_helper.h"
#include "data/const.h"
#include "data/screen_arguments.h"
#include "engine/render/camera.h"
#include "stage/controller/base_controller.h"
#include "stage/dvn/dvn.h"
#include "ui/costume/costume_icon.h"
#include "ui/costume/icons.h"

using orsol::SoundHelper;

namespace {

constexpr float kSlideDistance = 900, kSlideSeconds = 0.5f;
/// The year in which the server ends what has no end.
constexpr std::string_view kEndlessYear = "2037";

/// The one thing that a day's icon shows.
OrsolResponse::LoginBonusRewardItem ShownItem(const OrsolResponse::LoginBonusReward& reward) {
    using enum Const::ItemID;
    // The first amount above 0 wins, in this order: 5 gems and 100 gold show as 5 gems. The item
    // id serves as the icon id as well.
    for (const auto& [id, count] : {std::pair{FriendPoint, reward.friendPoint}, {Gem, reward.gem}, {Gold, reward.gold}})
        if (count > 0) return {.itemId = static_cast<int>(id), .count = count, .icon = static_cast<int>(id)};
    // Reached only when all three amounts are 0 or less. Without an item either, the icon gets an
    // empty record.
    return reward.item ? *reward.item : OrsolResponse::LoginBonusRewardItem{};
}

/// What could hide the calendar or keep a tap from its button.
void LogStage() {
    const auto logCamera = [](const char* label, dvn::Type type) {
        const auto camera = dvn::Stage().GetComponent<engine::Camera>(0, type);
        Log::Info("{0}{1} / {2}", label, camera->depth, camera->cullingMask.bits);
    };
    logCamera("camera0:", dvn::Type::Camera);
    logCamera("camerafrontcc0:", dvn::Type::CameraFront);
    Log::Info("screen:{0}", dvn::Stage().GetComponent<Image>(0, dvn::Type::Screen)->raycastTarget);
}

}  // namespace

ENGINE_COMPONENT(LoginBonusIcon);
ENGINE_COMPONENT(LoginBonus);

void LoginBonusIcon::Bind(Fields& f) {
    f("dayText", dayText_);
    f("costumeIcon", costumeIcon_);
    f("itemIcon", itemIcon_);
    f("goGetMark", goGetMark_);
    f("getMarkAnimation", getMarkAnimation_);
}

void LoginBonusIcon::SetData(const OrsolResponse::LoginBonusReward& reward, int day, bool isGet) {
    // Exactly one of the two icons is active, and a costume takes precedence over whatever else
    // the reward holds.
    costumeIcon_->SetActive(static_cast<bool>(reward.costume));
    itemIcon_->SetActive(!reward.costume);
    if (reward.costume) {
        costumeIcon_->SetData(MakeRef<OrsolResponse::UserChara>(), reward.costume, false);
    } else {
        const auto item = ShownItem(reward);
        itemIcon_->SetData(item.itemId, item.icon, item.count);
        itemIcon_->ShowCountText(true);
    }
    dayText_->text = Format("{0}日目", day);
    goGetMark_->SetActive(isGet);
}

void LoginBonusIcon::StartGetMarkAnimation(SoundHelper::SeID sound) {
    goGetMark_->SetActive(true);
    getMarkAnimation_->Restart();
    SoundHelper::PlaySe(sound);
}

void LoginBonus::Grid::Bind(Fields& f) {
    f("width", width);
    f("spacing", spacing);
    f("columns", columns);
}

void LoginBonus::Bind(Fields& f) {
    f("banner", banner_);
    f("period", period_);
    f("periodText", periodText_);
    f("ListParent", listParent_);
    f("getBonusText", getBonusText_);
    f("goAnimation", goAnimation_);
    f("narrowGrid", narrowGrid_);
    f("wideGrid", wideGrid_);
    f.Handler("OnClickOkButton", this, &LoginBonus::OnClickOkButton);
}

void LoginBonus::OnCreate() {
    LogStage();
    if (const auto& bonus = LoginBonusArgument::loginBonus) calendars_ = bonus->loginBonusDataList;
    // `calendars_` is also empty when no bonus was passed, and SetLoginBonusData needs at least
    // one calendar.
    if (calendars_.empty())
        StartRoutine(LeaveAtOnce());
    else
        SetLoginBonusData();
}

Routine LoginBonus::LeaveAtOnce() {
    goAnimation_->SetActive(false);
    // Waits for the scene change in progress to end before asking for the next one. The calendar
    // is hidden meanwhile, as it has nothing to show.
    co_await engine::Until([] { return !SceneControlHelper::IsLoading(); });
    SceneControlHelper::PushScene(Kp::SceneID::HOME);
}

// Unlike a day's icon, which shows one thing, this names every part of the reward that is present.
std::string LoginBonus::RewardText(const OrsolResponse::LoginBonusReward& reward) {
    std::string text;
    if (reward.costume) text += Format("{0}[{1}]", reward.costume->name, reward.costume->charaName);
    if (reward.item) text += Format("{0}×{1}", reward.item->name, reward.item->count);
    if (reward.gold > 0) text += Format("{0}ゴールド", reward.gold);
    if (reward.gem > 0) text += Format("{0}ジェム", reward.gem);
    if (reward.friendPoint > 0) text += Format("{0}トモダチメダル", reward.friendPoint);
    return text;
}

void LoginBonus::SetLoginBonusData() {
    // `bonusNumber_` is in range here: it starts at 0 with a list that is not empty, and
    // OnClickOkButton checks it before each further call.
    const auto& calendar = *calendars_.at(bonusNumber_);
    AssetPackResources::GetBanner(AssetPackResources::BannerType::LoginBonus, calendar.id, banner_);

    // A calendar of another type than Normal still counts as unlimited when its end date starts
    // with the endless year. It then shows no period and gets the ordinary stamp sound.
    const bool isLimited = BonusType{calendar.type} != BonusType::Normal && !calendar.endDate.starts_with(kEndlessYear);
    period_->SetActive(isLimited);
    periodText_->text = Format("開催期間：{0} ～ {1}", calendar.beginDate, calendar.endDate);
    PlaceDays(calendar, isLimited ? SoundHelper::SeID::LoginBonusSP : SoundHelper::SeID::LoginBonus);

    // `count` is the number of days received before today, and so the index of today's reward.
    // With 10 rewards, a count of 3 names the fourth, while a count of 10 leaves the text empty.
    const bool hasToday = calendar.count >= 0 && calendar.count < calendar.rewards.size();
    getBonusText_->text = hasToday ? "本日の獲得報酬：" + RewardText(*calendar.rewards[calendar.count]) : "";
    Slide(-kSlideDistance, 0, {this, &LoginBonus::FinishSlideInAnimation});
}

void LoginBonus::FinishSlideInAnimation() {
    Log::Info("Animation Finished");
    isAnimation_ = false;
}

void LoginBonus::PlaceDays(const OrsolResponse::LoginBonusData& calendar, SoundHelper::SeID stampSound) {
    constexpr int kRows = 2;
    // A grid fits when two rows hold all days: 7 columns take up to 14 days, and a fifteenth calls
    // for the wide grid.
    const auto fits = [&](const Grid& grid) { return calendar.rewards.size() <= kRows * grid.columns; };
    const bool isWide = BonusType{calendar.type} == BonusType::Special20 || !fits(narrowGrid_);
    const Grid& grid = isWide ? wideGrid_ : narrowGrid_;
    listParent_->GetNode().Parent()->GetRect().SetWidth(grid.width);
    listParent_->spacing.x = grid.spacing;
    listParent_->columns = fits(grid) ? grid.columns : 0;  // else those with which it shrinks least

    // The same list serves each calendar in turn, so the icons of the one before are removed.
    listParent_->GetNode().DestroyChildren();
    for (int day = 1; day <= calendar.rewards.size(); ++day) {
        const auto icon = engine::Instantiate<LoginBonusIcon>("Prefabs/LoginBonusIcon", listParent_->GetNode());
        icon->SetData(*calendar.rewards[day - 1], day, day <= calendar.count);
        // With a count of 3, days 1 to 3 are already marked and day 4 gets the animated mark. This
        // has to follow SetData, which hides the mark of a day not yet received.
        if (day - 1 == calendar.count) icon->StartGetMarkAnimation(stampSound);
    }
}

void LoginBonus::Slide(float fromX, float toX, Action then) {
    // Only the end of a slide-in clears this flag. A slide-out leads straight into the next
    // slide-in, so taps stay blocked through the change of calendar.
    isAnimation_ = true;
    const auto place = [this, fromX, toX](float t) {
        // Only x moves; y is read afresh at each step and keeps its value.
        goAnimation_->SetLocalPosition({glm::mix(fromX, toX, t), goAnimation_->LocalPosition().y, 0});
    };
    engine::Tween(kSlideSeconds, {this, place}, {.ease = engine::EaseInOut, .onFinished = std::move(then)});
}

void LoginBonus::OnClickOkButton() {
    Log::Info("Button Clicked");
    Log::Info(isAnimation_ ? "Now Animation" : "Not Animation");
    if (isAnimation_) return;
    // The number goes up before the comparison: with two calendars, the first tap gives 1 and
    // slides on, and the second gives 2 and goes home.
    if (++bonusNumber_ < calendars_.size())
        Slide(0, kSlideDistance, {this, &LoginBonus::SetLoginBonusData});
    else
        SceneControlHelper::PushScene(Kp::SceneID::HOME);
    PlayOk();
}
