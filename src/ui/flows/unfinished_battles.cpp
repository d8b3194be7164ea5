/*
 * Leads the player through what to do with a run that was left unfinished. The first alert offers
 * to resume or retire; retiring asks once more with the drops on show, and a "no" there returns to
 * the first alert. A confirmed retirement takes the map or the battle request, depending on the
 * battle id, then reports the result and runs the callback. A battle that turns out to be cleared
 * already goes to its result instead. The raid alert stands apart and leads to the raid selection.
 */
#include "ui/flows/unfinished_battles.h"

#include "app/scene_control_helper.h"
#include "data/screen_arguments.h"
#include "net/quest_endpoints.h"
#include "net/request_chain.h"
#include "ui/battle/battle_boxes.h"
#include "ui/flows/popup_flows.h"
#include "ui/popups/confirm_dialog.h"

using namespace Orsol::UI;
using Kp::SceneID;

ENGINE_COMPONENT(ConfirmBattleRetireDialog);

namespace QuestUtil {
namespace {

using NetworkConst::ReturnCode::CODE_BATTLE_ALREADY_CLEARED;

void ShowRetireReport(const std::string& title, const std::string& message, Action then) {
    const auto box = ConfirmDialog::CreateOkDialog(title, message);
    // The closing action takes over the owner of `then`, so the step belongs to whoever supplied
    // it and not to this box. It runs whichever button closes the box.
    box->onFinishedHideAction = {then.GetOwner(), [then] { then(); }};
    box->SetSize(460, 290).Show();
}

void ShowRetired(const std::string& questName, const std::string& stageName, Action callback) {
    ShowRetireReport("ミッションリタイア", Format("「{0} {1}」\n\nをリタイアしました", questName, stageName),
                     std::move(callback));
}

// The names are copied into the routine because they are needed after the request, when the
// caller's strings may be gone.
Routine RetireMap(std::string questName, std::string stageName, Action callback) {
    const Reply reply = co_await Request(NetworkAPI::MapRetire);
    // A failed request shows no report and leaves the callback unrun.
    if (reply) ShowRetired(questName, stageName, callback);
}

Routine RetireBattle(std::string battleId, std::string questName, std::string stageName, Action callback) {
    // The extra code is named as acceptable, so that an already cleared battle comes back as a
    // reply to be handled below and not as a failure.
    const Reply reply = co_await Request([&](auto done) { NetworkAPI::BattleRetire(battleId, false, done); },
                                         CODE_BATTLE_ALREADY_CLEARED);
    if (!reply) co_return;
    if (reply.ReturnCode() != CODE_BATTLE_ALREADY_CLEARED) co_return ShowRetired(questName, stageName, callback);
    // There is nothing left to retire, so the caller's callback is replaced by the way to the
    // result. That step belongs to no component, hence the owner that lasts forever; it holds its
    // own copy of the battle id.
    ShowRetireReport("バトルリタイア", Format("「{0} {1}」\n\nリザルトに移行します", questName, stageName),
                     {engine::Owner::Forever(), [battleId] { orsol::GoToBattleResult(battleId); }});
}

// The second question. It needs the whole run, both for the drops and to be able to open the first
// alert again.
void ConfirmRetire(Ref<OrsolResponse::UnfinishedBattle> run, Action callback, bool isRaidBattle) {
    const auto question = ConfirmBattleRetireDialog::CreateWindow();
    question->SetData(run->dropItems);
    // Captures by value, since the answer comes long after this function has returned.
    const auto answered = [=](int, ButtonType type) {
        if (type != ButtonType::OK)
            ShowBattleResumptionAlertDialog(run, callback, isRaidBattle);
        else if (IsMapRun(run->battleId))
            MapRetire(run->questName, run->stageName, callback);
        else
            BattleRetire(run->battleId, run->questName, run->stageName, callback);
    };
    question->onFinishedHideAction = {question, answered};
    question->Show();
}

}  // namespace

// The result tells the caller whether an alert is open. It does not tell what the player chose, as
// the function returns before the answer.
bool ShowBattleResumptionAlertDialog(Ref<OrsolResponse::UnfinishedBattle> unfinishedBattle, Action battleRetireCallback,
                                     bool isRaidBattle) {
    if (!unfinishedBattle) return false;
    // Both buttons are of type OK, so the answer is told apart by these ids and not by the type.
    constexpr int kRetire = 1, kResume = 2;
    const char* kind = isRaidBattle ? "レイドミッション" : "ミッション";
    const auto box = ConfirmDialog::CreateDialog(
        Format("{0}再開確認", kind),
        Format("進行中の{0}があります\n\n「{1} {2}」", kind, unfinishedBattle->questName, unfinishedBattle->stageName),
        {ButtonArgment::Close(), ButtonArgment::Ok(nullptr, "リタイアする").WithId(kRetire).AsDanger(),
         ButtonArgment::Ok(nullptr, "再開する").WithId(kResume)});
    const auto answered = [=](int id, ButtonType) {
        // Closing the box matches neither id: the run stays unfinished and the callback does not
        // run.
        if (id == kResume) BattleResume(unfinishedBattle->battleId);
        if (id == kRetire) ConfirmRetire(unfinishedBattle, battleRetireCallback, isRaidBattle);
    };
    box->onFinishedHideAction = {box, answered};
    box->SetSize(560, 290).Show();
    return true;
}

void BattleResume(const std::string& battleId) {
    SceneControlHelper::SceneChange(PrepareResume(battleId), !IsMapRun(battleId));
}

// Starts the request without a question; `ConfirmRetire` has already asked when it calls this.
void MapRetire(std::string questName, std::string stageName, Action callback) {
    RunInScene(RetireMap(std::move(questName), std::move(stageName), std::move(callback)));
}

void BattleRetire(std::string battleId, std::string questName, std::string stageName, Action callback) {
    RunInScene(RetireBattle(std::move(battleId), std::move(questName), std::move(stageName), std::move(callback)));
}

bool ShowRaidBattleAlertDialog(int raidBattleResultFlag) {
    // The value 1 alone opens the alert; for other values the caller can go on.
    if (raidBattleResultFlag != 1) return false;
    const auto box = ConfirmDialog::CreateDialog("確認", "未確認のレイドバトルがあります",
                                                 {ButtonArgment::Ok(nullptr, "レイドバトルへ")});
    // There is a single button and the type is not checked, so closing the alert leads to the
    // raids.
    box->onFinishedHideAction = {box, [] {
                                     SceneControlHelper::PushScene(SceneID::RAIDSELECT);
                                     RaidSelectArgments::selectedType = Orsol::RaidSelectType::Unidentified;
                                 }};
    box->Show();
    return true;
}

}  // namespace QuestUtil

Handle<ConfirmBattleRetireDialog> ConfirmBattleRetireDialog::CreateWindow() {
    const auto dialog = LoadTemplate<ConfirmBattleRetireDialog>("Prefabs/ConfirmBattleRetireDialog");
    // The title is left empty.
    dialog->Create("", {ButtonArgment::Cancel(nullptr, "いいえ"), ButtonArgment::Ok(nullptr, "はい")});
    return dialog;
}

void ConfirmBattleRetireDialog::SetData(const std::vector<int>& dropItems) {
    // In the order of the list's first four entries. The array holds handles, so writing through
    // it changes the texts on screen.
    const std::array counts{itemNomal_, itemRare_, costumeNomal_, costumeRare_};
    // Five entries are needed, as the gold follows the four counts. For 3, 1, 0, 2, 500 the counts
    // take the first four and `dropItems[4]`, 500, is the gold.
    if (dropItems.size() <= counts.size()) return;
    for (std::size_t i = 0; i < counts.size(); ++i) counts[i]->text = std::to_string(dropItems[i]);
    gold_->text = Format(Const::GoldTextFormat, dropItems[counts.size()]);
}

void ConfirmBattleRetireDialog::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f("itemNomal", itemNomal_);
    f("itemRare", itemRare_);
    f("costumeNomal", costumeNomal_);
    f("costumeRare", costumeRare_);
    f("gold", gold_);
}
