/*
 * Runs the quest top: a plate for each category, the banner of the current special mission and the
 * raid button. The plates are set up from rank and progress when the scene is created, so locks
 * and covers do not wait for the server; the reply then adds badges, banner and raid state. `Init`
 * must run on a plate before `SetData`, which relies on the lock found there. A tap hands its
 * category to the next scene through `QuestArgments`.
 */
#include "screens/quest/quest_select.h"

#include "app/asset_pack_resources.h"
#include "app/scene_control_helper.h"
#include "data/game_data.h"
#include "data/local_date_time.h"
#include "data/screen_arguments.h"
#include "net/quest_endpoints.h"
#include "net/request_chain.h"
#include "ui/flows/popup_flows.h"
#include "ui/popups/chara_select_window.h"

using Const::QuestType;
using Kp::SceneID;
using HoldingType = OrsolResponse::QuestTop::HoldingType;

namespace {

// The other categories never look up a vote, so their plates show only the locked or the normal
// cover.
bool TakesVotes(QuestType category) {
    return category == QuestType::Event || category == QuestType::Week || category == QuestType::Corridor;
}

}  // namespace

ENGINE_COMPONENT(QuestPlate);
ENGINE_COMPONENT(QuestBanner);
ENGINE_COMPONENT(QuestSelect);

void QuestPlate::Bind(Fields& f) {
    f("questType", questType_);
    f("button", button_);
    f("coverObject", coverObject_);
    f("lockText", lockText_);
    // The badge fields may be missing because `SetData` uses them only for Arena, Corridor and
    // Extream. The plates of those categories must supply what their branch uses, since it is not
    // tested there.
    f.Optional("badgeObject", badgeObject_);
    f.Optional("badgeSprites", badgeSprites_);
    f.Optional("badgeDate", badgeDate_);
    f("beginnerPosition", beginnerPosition_);
    f.Handler("OnQuestClicked", this, &QuestPlate::OnQuestClicked);
}

void QuestPlate::Init(int userRank, int maxQuestId) {
    lock_ = QuestRules::LockOf(questType_, userRank, maxQuestId);
    const int voteId = TakesVotes(questType_) ? GameData::voteArgment.GetVoteId(VoteArgument::VoteType::Quest) : 0;
    // A lock outranks a vote, and a vote outranks the normal look. A vote id of 0 means that there
    // is no vote.
    const Mode mode = lock_ ? Mode::Lock : voteId != 0 ? Mode::Vote : Mode::Normal;
    // Turns on the cover of the chosen mode and turns off the rest, so a repeated call leaves no
    // old cover behind. Entries may be empty for modes that a plate does not draw.
    for (int i = 0; i < std::ssize(coverObject_); ++i)
        if (coverObject_[i]) coverObject_[i]->SetActive(Mode(i) == mode);
    if (lock_) lockText_->text = lock_->brief;
    if (mode == Mode::Vote) ShowVotePicture(voteId);
    ArrangeForBeginner(userRank, maxQuestId);
}

// Hides the button's own picture until the vote icon has arrived, then brings it back together
// with the cover. The button itself is not disabled meanwhile.
void QuestPlate::ShowVotePicture(int voteId) {
    const auto cover = coverObject_.at(int(Mode::Vote));
    button_->GetComponent<Image>()->SetEnabled(false);
    const auto reveal = [this, cover] {
        button_->GetComponent<Image>()->SetEnabled(true);
        cover->Get<DrawCanvasGroupAlpha>()->Draw();
    };
    // The last number is padded to two digits: group 3, vote 2 and type 5 request
    // "mission_3_2_05".
    AssetPackResources::GetVoteIcon(
        Format("mission_{0}_{1}_{2:D2}", GameData::voteArgment.GetGroupId(), voteId, int(questType_)),
        PictureSlot::Request(cover->Get<Image>(), {this, reveal}));
}

// Closes the gaps that hidden plates leave for a new player: without Arena the Chara plate moves,
// and without Extream the Week and Corridor plates do. The two conditions are independent. Nothing
// here shows a plate again or moves it back, so it counts on plates starting active and in their
// regular places.
void QuestPlate::ArrangeForBeginner(int userRank, int maxQuestId) {
    const bool noArena = maxQuestId < Const::UnlockDisableArenaMainQuest;
    const bool noExtreme = userRank < Const::UnlockDisableQuestExtream;
    if ((noArena && questType_ == QuestType::Arena) || (noExtreme && questType_ == QuestType::Extream))
        SetActive(false);
    if ((noArena && questType_ == QuestType::Chara) ||
        (noExtreme && (questType_ == QuestType::Week || questType_ == QuestType::Corridor)))
        GetRect().SetAnchoredPosition(beginnerPosition_);
}

// Only Arena, Corridor and Extream take anything from the reply; the other plates stay as `Init`
// left them.
void QuestPlate::SetData(const OrsolResponse::QuestTop& data) {
    if (questType_ == QuestType::Arena) badgeObject_->Get<QuestCp>()->Init(questType_);
    if (questType_ == QuestType::Corridor) badgeObject_->SetActive(data.corridorOpenFlag == 1);
    if (questType_ != QuestType::Extream) return;
    holdingType_ = data.extremeHoldingType;
    // The holding state is stored in any case, but a locked plate keeps its badge untouched.
    if (!lock_) ShowExtremeBadge(data);
}

// Reads `holdingType_`, so `SetData` must store it first; it also picks the sprite by index. Only
// the open and announced states show the remaining time, and a state other than the three named
// reads as closed.
void QuestPlate::ShowExtremeBadge(const OrsolResponse::QuestTop& data) {
    badgeObject_->SetActive(true);
    ShowSpriteAt(badgeObject_->Get<Image>(), badgeSprites_, int(holdingType_));
    const std::string remaining = LocalDateTime::FormDateTimeFormatStr(data.extremeDuration);
    badgeDate_->text = holdingType_ == HoldingType::Open     ? "<color=#FF33AAFF>終了まで" + remaining + "</color>"
                       : holdingType_ == HoldingType::Notify ? "<color=#0061EDFF>開催まで" + remaining + "</color>"
                       : holdingType_ == HoldingType::Result ? "<color=#C07818FF>RESULT</color>"
                                                             : "<color=#68708CFF>CLOSED</color>";
}

void QuestPlate::OnQuestClicked() {
    PlayOk();
    if (lock_) return ShowLocked(Const::Name(int(questType_)), lock_->condition);
    switch (questType_) {
        case QuestType::None:
            break;
        case QuestType::Chara:
            PickMember();
            break;
        // Skips the quest list, as this category has one fixed quest. The stage screen takes its
        // quest id from `selectQuestData`, so a record is made that carries just that id.
        case QuestType::Corridor:
            Enter(SceneID::QUESTSTAGESELECT);
            QuestArgments::selectQuestData = MakeRef<OrsolResponse::Quest>();
            QuestArgments::selectQuestData->questId = Const::CorridorQuestId;
            QuestArgments::selectStageData = nullptr;
            break;
        case QuestType::Extream:
            // In the other states the tap only plays its sound.
            if (holdingType_ == HoldingType::Open || holdingType_ == HoldingType::Result)
                Enter(SceneID::QUESTENDSELECT);
            break;
        default:
            Enter(SceneID::QUESTMISSIONSELECT);
    }
}

// Moves on only after the window has finished hiding, and only if the player confirmed. The chosen
// member then narrows the quest list through `questCharaId`.
void QuestPlate::PickMember() {
    const auto picker = Orsol::UI::CharaQuestSelectWindow::CreateWindow();
    picker->CreateCharaIcons(GameData::userCharaList);
    picker->onFinishedHideAction = {this, [this, picker] {
                                        if (picker->Result().IsPositive())
                                            Enter(SceneID::QUESTMISSIONSELECT, picker->SelectCharaId());
                                    }};
    picker->Show();
}

// The arguments are written after the push, so the pushed scene must not read them before this
// returns. The default member 0 clears one chosen earlier.
void QuestPlate::Enter(SceneID scene, int charaId) const {
    SceneControlHelper::PushScene(scene);
    QuestArgments::questType = questType_;
    QuestArgments::questCharaId = charaId;
}

void QuestBanner::Bind(Fields& f) {
    f("bannerImage", bannerImage_);
    f("button", button_);
    f("endDate", endDate_);
}

void QuestBanner::Init(const RefList<OrsolResponse::QuestBunner>& banners) {
    // Without a banner nothing is drawn and no click handler is attached, so the banner stays
    // transparent and inert.
    if (banners.empty()) return;
    const auto& banner = banners.front();
    endDate_->text = "終了まで" + LocalDateTime::FormDateTimeFormatStr(banner->questFinishDate);
    // The picture is requested first and the banner drawn when it arrives, so the player never
    // sees an empty frame.
    AssetPackResources::GetBanner(
        banner->name,
        PictureSlot::Request(bannerImage_, {this, [this] { GetComponent<DrawCanvasGroupAlpha>()->Draw(); }}));
    button_->onClick.Add({this, &QuestBanner::OnClicked});
}

void QuestBanner::OnClicked() {
    // Applies the same lock as the Event plate, so the banner is no way around the required
    // chapter.
    if (const auto lock =
            QuestRules::LockOf(QuestType::Event, GameData::userData->rank, GameData::userData->maxQuestId))
        return ShowLocked(Const::Name(int(QuestType::Event)), lock->condition);
    PlayOk();
    PushFromHome(SceneID::QUESTMISSIONSELECT);
    // The reset comes before the assignments, or it could undo them. The shortcut makes the quest
    // list choose Event and clear the member when it opens.
    QuestArgments::Init();
    QuestArgments::questType = QuestArgments::bannerShortCutQuestType = QuestType::Event;
}

void QuestSelect::Bind(Fields& f) {
    f("mainQuestPlateList", mainQuestPlateList_);
    f("banner", banner_);
    f("menuButtons", menuButtons_);
}

void QuestSelect::OnCreate() {
    // With None, a quest list opened without a choice made here falls back to the saved tab.
    QuestArgments::questType = QuestType::None;
    QuestArgments::questCharaId = 0;
    for (const auto& plate : mainQuestPlateList_) plate->Init(GameData::userData->rank, GameData::userData->maxQuestId);
}

// Keeps the raid button inactive until the reply has set its state. A failed reply leaves it so
// for as long as this scene lasts, and `OnDestroy` turns it on again.
Routine QuestSelect::QuestTopConnections() {
    QuestMenuButtons::isActive = false;
    const Reply reply = co_await Request(NetworkAPI::GetQuestTop);
    if (!reply) co_return;
    const auto top = reply->questTop;
    menuButtons_->SetActiveRaidBoss(top->raidBattleFlag == 1);
    QuestArgments::bannerList = top->bannerList;
    banner_->Init(top->bannerList);
    for (const auto& plate : mainQuestPlateList_) plate->SetData(*top);
    ShowQuestPrompts(top);
    QuestMenuButtons::isActive = true;
}
