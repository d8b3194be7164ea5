/*
 * Fills the pages of a quest's stage list. StageListContents::SetData chooses the plate template,
 * gives the list a filling callback and then the stages, and each plate is filled through the
 * virtual SetData. The base version stores the stage first, since Is() reads it, and the derived
 * plates add their own marks, costs or countdown. A tap goes back through the onTapped that the
 * plate received when it was filled.
 */
#include "screens/quest/stage_list.h"

#include "app/picture_slot.h"
#include "data/game_data.h"
#include "data/item_util.h"
#include "data/local_date_time.h"
#include "screens/quest/quest_rules.h"
#include "screens/quest/quest_widgets.h"
#include "ui/costume/icons.h"
#include "ui/costume/other_deck_dialog.h"

using Const::QuestType;
using Const::StageType;

namespace {

// The emptiness test has to come before the move, which leaves the string's content unspecified.
void ShowWithParent(const Handle<Text>& label, std::string text) {
    label->GetNode().Parent()->SetActive(!text.empty());
    label->text = std::move(text);
}

}  // namespace

ENGINE_COMPONENT(StageListPlateA);
ENGINE_COMPONENT(StageListPlateB);
ENGINE_COMPONENT(StageListContents);

void StageListPlateBase::Bind(Fields& f) {
    f("stageName", stageName_);
    f("useCost", useCost);
    f("playCount", playCount_);
    f("requireItem", requireItem_);
    f("stageIcon", stageIcon_);
    f("swapStageIcons", swapStageIcons_);
    f("rewardIcon", rewardIcon_);
    f("lockCoverText", lockCoverText_);
    f("goLocked", goLocked_);
    f("stagePanel", stagePanel);
    f.Handler("OnClicked", this, &StageListPlateBase::OnClicked);
}

void StageListPlateBase::SetData(int, Ref<OrsolResponse::QuestStage> stage, int userRank, QuestType) {
    stageData = stage;
    stageName_->text = stage->stageName;
    PictureSlot::Clear(stageIcon_);
    ShowStageIcon(stageIcon_, swapStageIcons_, stage->stageIcon);
    rewardIcon_->Show(stage->rewardIcon);

    // A locked stage, or one without conditions, gets default limits, so its own play count and
    // item are not shown.
    const auto limits =
        stage->unlocked == 1 && stage->conditions ? *stage->conditions : OrsolResponse::PlayConditions();
    // The test is on the maximum, not on what is left: with 3 plays allowed and 3 used the plate
    // shows 0, while a maximum of 0 hides it.
    ShowWithParent(playCount_,
                   limits.maxPlayCount > 0 ? engine::ToString(limits.maxPlayCount - limits.userPlayCount) : "");
    ShowWithParent(requireItem_, limits.itemRequireCount > 0
                                     ? Format("{0} {1}個が必要", limits.itemName, limits.itemRequireCount)
                                     : "");
    // Must be written before the next line, which reads the label back: goLocked_ is only for a
    // locked stage that LockText gives no words for.
    ShowWithParent(lockCoverText_, QuestRules::LockText(*stage, userRank));
    goLocked_->SetActive(stage->unlocked == 0 && lockCoverText_->text.empty());
}

void StageListPlateA::Bind(Fields& f) {
    StageListPlateBase::Bind(f);
    f("goNewMark", goNewMark_);
    f("goClearMark", goClearMark_);
    f("goGetMark", goGetMark_);
    f("swapStagePanels", swapStagePanels_);
    f("goMapAchievedMarks", goMapAchievedMarks_);
    f("informationButton", informationButton_);
    f.Handler("OnInformationButton", this, &StageListPlateA::OnInformationButton);
}

void StageListPlateA::SetData(int questId, Ref<OrsolResponse::QuestStage> stage, int userRank, QuestType questType) {
    StageListPlateBase::SetData(questId, stage, userRank, questType);
    questId_ = questId;
    // Types start at 1 and the sprites at 0. With three sprites, type 2 takes index 1, type 5 is
    // held at index 2 and type 0 at index 0.
    stagePanel->sprite = swapStagePanels_.at(std::clamp<int>(stage->stageType, 1, std::ssize(swapStagePanels_)) - 1);
    const bool cleared = stage->unlocked == 1 && stage->stageClar != 0;
    goClearMark_->SetActive(cleared);
    goNewMark_->SetActive(!cleared);
    useCost->text = Format("消費スタミナ：{0}", stage->useAp);
    useCost->SetActive(!Is(StageType::Story) && questType != QuestType::Arena);
    informationButton_->SetActive(Is(StageType::Battle));

    const auto achievements = Is(StageType::Map) && stage->map ? stage->map->achievements : nullptr;
    const auto achieved = [](const auto& achievement) { return achievement->cleared == 1; };
    // Loops over the marks rather than the achievements, so that surplus marks go off: with three
    // marks and two achievements the third is hidden.
    for (int i = 0; i < std::ssize(goMapAchievedMarks_); ++i)
        goMapAchievedMarks_[i]->SetActive(i < achievements.size() && achieved(achievements[i]));
    // Needs stageClar to be exactly 1, where the clear mark takes any value but 0; a map goes by
    // its achievements instead.
    goGetMark_->SetActive(stage->rewardIcon &&
                          (Is(StageType::Map) ? std::ranges::all_of(achievements, achieved) : stage->stageClar == 1));
}

void StageListPlateA::OnInformationButton() {
    PlayOk();
    OtherDeckDialog::CreateDialog(Format("【{0}】クリア者チーム編成", stageData->stageName), questId_,
                                  stageData->stageId)
        ->Show();
}

void StageListPlateB::Bind(Fields& f) {
    StageListPlateBase::Bind(f);
    f("doorIcons", doorIcons_);
    f("timeText", timeText_);
    f("getItemText", getItemText_);
    f("haveItemText", haveItemText_);
}

std::string StageListPlateB::TimeForStringTemplate(std::int64_t finishTime) {
    // A negative difference counts as 0 and reads 00:00:00. One day and five hours left reads 1日;
    // 3 hours, 4 minutes and 5 seconds reads 03:04:05.
    const TimeSpan left{std::max(LocalDateTime::TimeDifference(finishTime).TotalSeconds, 0.0)};
    if (left.Days() > 0) return Format("{0}日", left.Days());
    return Format("{0:D2}:{1:D2}:{2:D2}", left.Hours(), left.Minutes(), left.Seconds());
}

void StageListPlateB::SetData(int questId, Ref<OrsolResponse::QuestStage> stage, int userRank, QuestType questType) {
    StageListPlateBase::SetData(questId, stage, userRank, questType);
    useCost->text = engine::ToString(stage->useAp);
    useCost->SetActive(!Is(StageType::Story));

    const auto& corridor = stage->corridor;
    doorIcons_->SetActive(static_cast<bool>(corridor));
    doorIcons_->SetSwapped(corridor && corridor->door == 1);
    // 0 stands for no corridor and keeps OnUpdate from writing a countdown, even on a plate that
    // had one before.
    doorFinishDate_ = corridor ? LocalDateTime::FromDateTimeFormat(corridor->endDate) : 0;
    timeText_->text = corridor ? TimeForStringTemplate(doorFinishDate_) : "";
    getItemText_->text = corridor ? corridor->itemName : "";
    haveItemText_->text =
        corridor ? Format("{0}/{1}個", ItemUtil::GetUserItemCount(corridor->itemId), corridor->requireItemCount) : "";
}

void StageListPlateB::OnUpdate() {
    if (doorFinishDate_ != 0) timeText_->text = TimeForStringTemplate(doorFinishDate_);
}

void StageListContents::Bind(Fields& f) {
    f("ListWindow", list_);
    f("standardPlate", standardPlate_);
    f("corridorPlate", corridorPlate_);
}

void StageListContents::SetData(int questId, QuestType questType, RefList<OrsolResponse::QuestStage> stages,
                                int requestPageStageId) {
    const bool isCorridor = questType == QuestType::Corridor;
    list_->MakePlates(isCorridor ? *corridorPlate_ : *standardPlate_, isCorridor ? 4 : 5);
    // The lambda copies questId, questType and stages, so it can still fill plates after this
    // method has returned. Naming the base type lets one callback serve both templates.
    list_->FillWith<StageListPlateBase>(this, [=, this](auto& plate, int index) {
        plate.SetData(questId, stages[index], GameData::userData->rank, questType);
        plate.onTapped = onTapped;
    });
    list_->ShowAt(stages, [=](const auto& stage) { return stage->stageId == requestPageStageId; });
}
