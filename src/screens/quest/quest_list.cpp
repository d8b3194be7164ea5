/*
 * Lists the quests of one category in pages of plates and leads from a tapped plate to its stages
 * or event page. The screen settles category and member in `QuestArgments` when it is created,
 * requests the list when it starts, and hands the reply to the list contents, which pick a plate
 * template and page size by category. A tap runs from the plate's `onTapped` to the screen, which
 * stores the quest and pushes the next scene. The screen's callback must be in place before the
 * plates are filled, because filling assigns it to them.
 */
#include "screens/quest/quest_list.h"

#include "app/asset_pack_resources.h"
#include "app/local_save_data.h"
#include "app/now_loading.h"
#include "app/scene_control_helper.h"
#include "data/game_data.h"
#include "data/quest_util.h"
#include "data/screen_arguments.h"
#include "net/quest_endpoints.h"
#include "net/request_chain.h"
#include "screens/quest/mission_info.h"
#include "ui/navigation/header_ui.h"
#include "ui/popups/tutorial_dialog.h"

using Const::QuestType;
using Kp::SceneID;

namespace {

// `plateKind` is an index into `goBasePanels_`, so the templates there must stand in the order
// that `ShapeOf` assumes. Week gives {3, 4}: the fourth template, four plates to a page.
struct ListShape {
    int plateKind, countPerPage;
};

ListShape ShapeOf(QuestType category) {
    switch (category) {
        case QuestType::Event:
        case QuestType::Corridor:
        case QuestType::Extream:
            return {1, 4};
        case QuestType::Arena:
            return {2, 4};
        case QuestType::Week:
            return {3, 4};
        default:
            return {0, 5};
    }
}

}  // namespace

ENGINE_COMPONENT(QuestListPlateA);
ENGINE_COMPONENT(QuestListPlateB);
ENGINE_COMPONENT(QuestListPlateD);
ENGINE_COMPONENT(QuestListContents);
ENGINE_COMPONENT(QuestMissionSelect);

// Handles bound with `Optional` may stay empty, which is why `SetData` tests them before use. The
// period text and the lock cover are used untested, so a template must have them.
void QuestListPlateBase::Bind(Fields& f) {
    f.Optional("goNewMark", goNewMark_);
    f.Optional("goClearMark", goClearMark_);
    f.Optional("goEndMark", goEndMark_);
    f.Optional("goApHalfMark", goApHalfMark_);
    f.Optional("goExchangeMark", goExchangeMark_);
    f.Optional("goGachaMark", goGachaMark_);
    f.Optional("rewardIcon", rewardIcon_);
    f("periodText", periodText_);
    f("goLockCover", goLockCover_);
    f("unlockText", unlockText_);
    f.Handler("OnClicked", this, &QuestListPlateBase::OnClicked);
}

// Stores the quest first, because `ShowsPeriod` and `ShowPicture` of the derived plates read
// `questData`.
void QuestListPlateBase::SetData(Ref<OrsolResponse::Quest> quest) {
    questData = quest;
    // A plate that shows no period gets a default one, which counts as running: its new and clear
    // marks then depend on the quest alone, and its period text is empty.
    const auto period = ShowsPeriod() ? QuestRules::PeriodOf(*quest) : QuestRules::Period();
    ShowPicture(period.ended);
    if (rewardIcon_) rewardIcon_->Show(quest->rewardIcon);

    // An ended quest loses its new, clear and half-AP marks. New and clear cannot show together,
    // since one needs `questClear` 0 and the other 1.
    ShowIfBound(goNewMark_, !period.ended && quest->unlocked == 1 && quest->questClear == 0);
    ShowIfBound(goClearMark_, !period.ended && quest->questClear == 1);
    ShowIfBound(goApHalfMark_, !period.ended && !quest->bonusText.empty());
    ShowIfBound(goEndMark_, period.ended);
    ShowIfBound(goExchangeMark_, period.exchangeOpen);
    ShowIfBound(goGachaMark_, period.gachaOpen);
    periodText_->text = period.text;

    // The cover depends on whether there is a lock text, not on its length, so an empty one still
    // covers the plate. The trim drops the line break that `LockText` puts after each condition.
    const auto lockText = QuestRules::LockText(*quest, GameData::userData->rank);
    goLockCover_->SetActive(lockText.has_value());
    unlockText_->text = engine::TrimEnd(lockText.value_or(""));
}

void QuestListPlateA::Bind(Fields& f) {
    QuestListPlateBase::Bind(f);
    f("questPanal", questPanal_);
    f("swapQuestPanals", swapQuestPanals_);
    f("questIcon", questIcon_);
    f("questName", questName_);
    f("comment", comment_);
    f("chapterText", chapterText_);
}

void QuestListPlateA::ShowPicture(bool ended) {
    const auto type = QuestType(questData->questType);
    // The flag serves as the index: false takes sprite 0 and true sprite 1. `at` throws if the
    // template supplies fewer than two.
    questPanal_->sprite = swapQuestPanals_.at(ended);
    AssetPackResources::GetQuestIcon(questData->questIcon, questIcon_);
    questName_->text = questData->questName;
    comment_->text = questData->comment;
    // Other types write an empty chapter, or a refilled plate would keep that of the quest it
    // showed before.
    chapterText_->text = type == QuestType::Main || type == QuestType::Chara ? questData->chapter : "";
}

void QuestListPlateB::Bind(Fields& f) {
    QuestListPlateBase::Bind(f);
    f("questBanner", questBanner_);
}

void QuestListPlateB::ShowPicture(bool) {
    // Id 0 stands for no banner. The slot is cleared because the plate may still hold the picture
    // of another quest; id 12 would request "quest_12".
    if (questData->bannerId == 0) return PictureSlot::Clear(questBanner_);
    AssetPackResources::GetBanner(Format("quest_{0}", questData->bannerId), questBanner_);
}

void QuestListPlateD::Bind(Fields& f) {
    QuestListPlateB::Bind(f);
    f.Handler("OnInfoClicked", this, &QuestListPlateD::OnInfoClicked);
}

// Takes `onTapped` away while the dialog is up and puts it back once the dialog has finished
// hiding. A second tap on the button in between finds it empty and stops at the first line, so no
// second dialog opens.
void QuestListPlateD::OnInfoClicked() {
    if (!onTapped) return;
    const auto popup = MissionInfoDialog::CreateDialog(*questData);
    popup->onFinishedHideAction = {this, [this, tap = std::exchange(onTapped, nullptr)] { onTapped = tap; }};
    popup->Show();
}

void QuestListContents::Bind(Fields& f) {
    f("ListWindow", list_);
    f("goBasePanels", goBasePanels_);
}

// Makes the plates before it sets how they are filled and which page opens. The filler captures
// the list by value, so it does not depend on this call's parameter staying alive, but it reads
// `onPanelTapped` through `this` at each fill.
void QuestListContents::SetData(QuestType questType, RefList<OrsolResponse::Quest> questData, int requestPageQuestId) {
    const auto [plateKind, countPerPage] = ShapeOf(questType);
    list_->MakePlates(*goBasePanels_.at(plateKind), countPerPage);
    list_->FillWith<QuestListPlateBase>(this, [=, this](auto& plate, int index) {
        plate.SetData(questData[index]);
        plate.onTapped = onPanelTapped;
    });
    list_->ShowAt(questData, [=](const auto& quest) { return quest->questId == requestPageQuestId; });
}

void QuestMissionSelect::Bind(Fields& f) {
    f("listContents", listContents_);
    f("questCp", questCp_);
    f("questExchange", questExchange_);
    f("questHelp", questHelp_);
}

// Settles the category in three steps: one already set stays, None falls back to the saved tab and
// then to Main, and a banner shortcut overrides both. With None set, Week saved and no shortcut,
// the screen shows Week; with an Event shortcut it shows Event.
void QuestMissionSelect::OnCreate() {
    const auto saved = LocalDataManager::Load<LocalSaveData>();
    if (QuestArgments::questType == QuestType::None) {
        const auto lastTab = QuestType(saved->SelectedMissionTabId);
        QuestArgments::questType = lastTab == QuestType::None ? QuestType::Main : lastTab;
        QuestArgments::questCharaId = saved->SelectedMemberMissionCharaId;
    }
    // Reading the shortcut also resets it, so it acts on one opening only. Main and Chara both
    // lead to Main, and the member is cleared so that no earlier choice narrows the list.
    const auto shortcut = std::exchange(QuestArgments::bannerShortCutQuestType, QuestType::None);
    if (shortcut == QuestType::Main || shortcut == QuestType::Chara || shortcut == QuestType::Event) {
        QuestArgments::questType = shortcut == QuestType::Event ? QuestType::Event : QuestType::Main;
        QuestArgments::questCharaId = 0;
    }
    // Saved after the shortcut is applied, so a category reached through a banner is remembered as
    // well.
    saved->SelectedMissionTabId = int(QuestArgments::questType);
    saved->SelectedMemberMissionCharaId = QuestArgments::questCharaId;
    saved->Write();

    listContents_->onPanelTapped = {this, &QuestMissionSelect::OnQuestTapped};
    questHelp_->Init(QuestArgments::questType);
    questExchange_->Init(QuestArgments::questType);
}

void QuestMissionSelect::OnStart() {
    HeaderUI::GetComponent()->SetSceneTitle(QuestUtil::GetMissionSceneTitle(QuestArgments::questType));
    // The routine takes both arguments by value, so a later change of `QuestArgments` cannot alter
    // the request under way.
    StartRoutine(QuestConnections(QuestArgments::questType, QuestArgments::questCharaId));
}

// The loading guard lives in the routine until it ends, whether by success or by a failed reply.
// After a failure the list stays unfilled.
Routine QuestMissionSelect::QuestConnections(QuestType questType, int charaId) {
    NowLoading::Guard loading;
    const Reply reply = co_await Request([&](auto done) { NetworkAPI::GetQuestList(int(questType), charaId, done); });
    if (!reply) co_return;

    const SceneID left = SceneControlHelper::GetPopBeforeSceneID();
    const auto& chosen = QuestArgments::selectQuestData;
    // The page of the chosen quest reopens only on a return from its stages or its event page.
    // Otherwise the id is 0 and the list opens as if nothing had been chosen.
    const bool cameBack = chosen && (left == SceneID::QUESTSTAGESELECT || left == SceneID::EVENTQUEST);
    questCp_->Init(questType);
    listContents_->SetData(questType, reply->questList, cameBack ? chosen->questId : 0);
    ShowQuestPrompts(reply->questTop);
    if (QuestHelp::HasHelp(questType)) HelpPanel::ShowHelpPanel(HelpPanel::HelpID::Corridor);
}

// A quest that is locked or above the player's rank gives the sound but goes nowhere.
void QuestMissionSelect::OnQuestTapped(Ref<OrsolResponse::Quest> quest) {
    PlayOk();
    if (quest->unlocked != 1 || GameData::userData->rank < quest->requireRank) return;
    QuestArgments::selectQuestData = quest;
    // The stage screen opens at the page of `selectStageData`, so a stage left from another quest
    // must be cleared here.
    QuestArgments::selectStageData = nullptr;
    SceneControlHelper::PushScene(QuestRules::HasEventTop(*quest) ? SceneID::EVENTQUEST : SceneID::QUESTSTAGESELECT);
}
