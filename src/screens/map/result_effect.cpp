/*
 * Shows what a cleared map has brought and waits for the player to close it. Create instantiates
 * the screen and fills it through Init, which also keeps the data; Show then starts ShowRoutine,
 * which goes through the gains one popup at a time. The button and the routine are linked only by
 * isFinished_, which Finish sets and the routine polls.
 */
#include "screens/map/result_effect.h"

#include "app/picture_slot.h"
#include "app/sound_helper.h"
#include "data/game_data.h"
#include "screens/map/map_registries.h"
#include "ui/costume/reward_icon.h"
#include "ui/popups/tutorial_dialog.h"

namespace Orsol::Map {
namespace {

using namespace orsol::battle::result;

constexpr float kOpeningPause = 1, kShineSeconds = 0.5f, kPauseBeforeOffer = 0.5f;
// Reaching this rank opens the help page at the end of the rank-up popups.
constexpr int kRoomRank = 10;

}  // namespace

ENGINE_COMPONENT(ResultEffect);

void ResultEffect::Achievement::Bind(Fields& f) {
    f("plate", plate);
    f("icon", icon);
    f("rarity", rarity);
    f("effect", effect);
    f("caption", caption);
}

void ResultEffect::Bind(Fields& f) {
    // The base binds its own fields, among them okButton, which ShowRoutine needs.
    ResultScreen::Bind(f);
    f("questName", questName_);
    f("stageName", stageName_);
    f("getGold", getGold_);
    f("complete", complete_);
    f("achievement", achievements_);
    f.Handler("OkButtonClicked", this, &ResultEffect::OkButtonClicked);
}

Handle<ResultEffect> ResultEffect::Create(Ref<Result> data) {
    const auto screen = MapTemplates::ResultEffect()->Instantiate(MapContainers::Effect())->Get<ResultEffect>();
    screen->Init(std::move(data));
    return screen;
}

void ResultEffect::Init(Ref<Result> data) {
    data_ = data;
    questName_->text = data->questName;
    stageName_->text = data->stageName;
    // Groups the digits by thousands, so 12345 reads 12,345 and 0 still reads 0.
    getGold_->text = Format("{0:#,0}", data->getGold);
    ShowExp(data->getExp, *data->before);
    AddRewards(data->rewards);
    InitAchievement(complete_, data->mapComplete);
    // The layout fixes the number of plates. With three plates and two rewards the third plate
    // gets null and is hidden; a fourth reward would have no plate, but ShowRoutine still opens
    // its popup.
    for (int i = 0; i < std::ssize(achievements_); ++i)
        InitAchievement(achievements_[i], i < data->mapRewards.size() ? data->mapRewards[i] : nullptr);
}

void ResultEffect::InitAchievement(const Achievement& obj, const Ref<Result::Achievement>& data) {
    obj.plate->SetActive(static_cast<bool>(data));
    if (!data) return;
    obj.plate->sprite = MapResources::GetAchievement(data->type, data->cleared);
    // The effect gets the cleared picture in advance but stays hidden until Award shows it, after
    // which the plate itself changes to the same picture.
    obj.effect->sprite = MapResources::GetAchievement(data->type, true);
    obj.effect->SetActive(false);
    obj.caption->text = data->name;
    obj.icon->SetActive(!data->cleared && data->icon);
    // The icon was switched on only if data->icon exists, so this check also guards the reads
    // below. It asks for the node's own state, which does not depend on whether its parents are
    // active.
    if (!obj.icon->GetNode().IsActiveSelf()) return;
    LoadRewardPicture(data->icon->type, data->icon->id, obj.icon);
    const bool isCostume = data->icon->type == Const::RewardType::Costume;
    // Only costumes have a rarity to show; other rewards pass null.
    PictureSlot::Set(obj.rarity, isCostume ? BattleResultResources::GetRarityIcon(data->icon->rarity) : nullptr);
}

Routine ResultEffect::Award(const Achievement* obj, Ref<Result::Achievement> won) {
    if (!won || !won->reward) co_return;
    // Without a plate there is nothing to light up, and the reward's popup opens at once.
    if (obj) {
        obj->effect->SetActive(true);
        co_await engine::Seconds(kShineSeconds);
        obj->icon->SetActive(false);
        obj->plate->sprite = MapResources::GetAchievement(won->type, true);
        obj->effect->SetActive(false);
    }
    const std::string title = Format("{0}報酬獲得", won->name);
    co_await OpenReward(title, *won->reward);
}

Routine ResultEffect::ShowRoutine(Action finished) {
    // Holds its own reference, so the data outlives the waits below.
    const Ref<Result> result = data_;
    co_await engine::Seconds(kOpeningPause);
    for (int i = 0; i < result->mapRewards.size(); ++i) {
        const Achievement* plate = i < std::ssize(achievements_) ? &achievements_[i] : nullptr;
        co_await Award(plate, result->mapRewards[i]);
    }
    co_await Award(&complete_, result->mapComplete);
    if (result->firstQuestClear) co_await OpenReward("初ミッションクリア報酬獲得", *result->firstQuestClear);
    co_await ShowEventGains(result->eventItems, result->eventPoint);
    co_await ShowNewcomers(result->getNewCharacters, result->getNewCostumes);
    // Without experience gained, the gauge, the rank-up popup and the help page are all skipped.
    if (result->getExp > 0) {
        co_await RunGauge(result->before, result->after);
        co_await ShowRankUp(result->before, result->after, result->rankUpRewards);
        // Opens only when this run crosses the rank: going from 9 to 11 does, going from 10 to 11
        // does not.
        if (result->before->rank < kRoomRank && result->after->rank >= kRoomRank && !GameData::IsReview) {
            const std::vector<std::string> pages{"diorama_open01"};
            co_await Open(UI::TutorialDialog::CreateOkDialog("ヘルプ", pages));
        }
    }
    if (result->supporter && !result->supporter->isFriend) {
        co_await engine::Seconds(kPauseBeforeOffer);
        co_await OfferFriendship(result->supporter);
    }

    okButton->SetActive(true);
    // Cleared only now, so a Finish that came during the popups does not close the screen before
    // the player has seen it.
    isFinished_ = false;
    while (!isFinished_) co_await engine::NextFrame();
    // Called before the node is destroyed, because the routine belongs to this component and
    // cannot count on running after that.
    finished();
    GetNode().Destroy();
}

void ResultEffect::OkButtonClicked() {
    PlayOk();
    Finish();
}

}  // namespace Orsol::Map
