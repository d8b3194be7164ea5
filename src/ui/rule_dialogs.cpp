/*
 * Runs the popup flows around costumes, teams and unfinished missions. Each flow builds a dialog,
 * hangs its next step on onFinishedHideAction and shows it, so that step runs after the dialog has
 * gone and may open another dialog or change scene. Retiring goes from the resumption alert to a
 * confirmation, then to a network request run as a coroutine, and ends in a report whose closing
 * runs the caller's callback. Arguments for a following screen are static data and are written
 * before the scene change.
 */
#include "ui/rule_dialogs.h"

#include "app/scene_control_helper.h"
#include "data/game_data.h"
#include "data/screen_arguments.h"
#include "net/request_chain.h"
#include "ui/confirm_dialog.h"

using namespace Orsol::UI;
using Kp::SceneID;

ENGINE_COMPONENT(ConfirmBattleRetireDialog);

namespace {

void Enlarge(ConfirmDialog& box, Vec2 by) { box.SetSize(box.GetSize().x + by.x, box.GetSize().y + by.y); }

}  // namespace

void RunInScene(Routine flow) { engine::RoutineRunner::StartNow(BaseDialog::GetDialogRoot(), std::move(flow)); }

void ShowThen(const Handle<BaseDialog>& popup, Action onOk) {
    // The popup is also given as the owner of the handler. onOk is captured by value because it
    // runs long after ShowThen has returned.
    popup->onFinishedHideAction = {popup, [onOk](int, ButtonType type) {
                                       if (type == ButtonType::OK) onOk();
                                   }};
    popup->Show();
}

Routine CharaUtil::ShowWindow(std::vector<Handle<BaseDialog>> windows, Action finishAction) {
    constexpr float kPause = 0.03f;
    // All are hidden first, so that popups still waiting for their turn do not appear behind the
    // current one.
    for (const auto& popup : windows) popup->SetActive(false);
    for (const auto& popup : windows) {
        if (!popup) continue;
        popup->SetActive(true);
        popup->Show(kPause);
        // Suspends until this popup has closed, which keeps the next one inactive until then.
        co_await popup->ShowAndWait();
    }
    finishAction();
}

bool CostumeUtil::CheckAndShowCostumeOverAlertDialog() {
    if (!IsCostumeBoxOver()) return false;
    const auto box = ConfirmDialog::CreateDialog(
        "戦衣所持数オーバー",
        Format("戦衣の最大所持数をオーバーしています\n"
               "戦衣枠の拡張、強化合成、売却のいずれかを行って\n"
               "戦衣枠に空きを作ってください\n\n"
               "所持数：<color=red>{0}</color>/{1}",
               GameData::userCostumeList.size(), GameData::maxCostumeCount),
        {ButtonArgment::Ok(nullptr, "戦衣枠拡張"), ButtonArgment::Ok(nullptr, "強化合成").WithId(1),
         ButtonArgment::Ok(nullptr, "売却").WithId(2)});
    const auto leave = [](int id, ButtonType type) {
        // Indexed by button id: 強化合成 has id 1 and leads to COSTUMEPOWERUP, 売却 has id 2 and leads
        // to COSTUMESELL. The buttons and this table must change together.
        static constexpr std::array kScenes{SceneID::SHOPCOSTUME, SceneID::COSTUMEPOWERUP, SceneID::COSTUMESELL};
        // The type is tested first, so the id of a button that is not OK never indexes the table.
        // An unavailable scene leaves the player where they are.
        if (type != ButtonType::OK || !SceneControlHelper::CheckAvailable(kScenes.at(id))) return;
        // Resets the scene list to HOME before the push, so the screen that raised the alert does
        // not stay beneath the chosen one.
        SceneControlHelper::SetScenes({SceneID::HOME});
        SceneControlHelper::PushScene(kScenes.at(id));
    };
    box->onFinishedHideAction = {box, leave};
    Enlarge(*box, {180, 60});
    box->Show();
    return true;
}

void CostumeUtil::ShowSelectWindow(int possessionId) {
    constexpr int kCostumes = 1, kItems = 2;
    const auto box =
        ConfirmDialog::CreateDialog("素材種類選択", "対象と合成する素材の種類をどちらにしますか？",
                                    {ButtonArgment::Cancel(), ButtonArgment::Ok(nullptr, "戦衣").WithId(kCostumes),
                                     ButtonArgment::Ok(nullptr, "アイテム").WithId(kItems)});
    // Nothing is written to the static arguments unless an OK button was pressed, so cancelling
    // leaves an earlier selection untouched.
    const auto leave = [possessionId](int id, ButtonType type) {
        if (type != ButtonType::OK) return;
        using Args = CostumePowerupArgments;
        Args::firstViewType = id == kItems ? Args::SelectMaterialType::Item : Args::SelectMaterialType::Costume;
        // The arguments outlive a visit to the screen, so materials and page positions left from
        // another costume are cleared before the push.
        Args::powerupMaterialCostumes = nullptr;
        Args::powerupMaterialItems.clear();
        Args::powerupCostume = GetUserCostume(possessionId);
        Args::costumeListRequestPageUserCostumeId = Args::itemListRequestPageItemId = 0;
        SceneControlHelper::PushScene(SceneID::COSTUMEPOWERUPMATERIALS);
    };
    box->onFinishedHideAction = {box, leave};
    Enlarge(*box, {200, 60});
    box->Show();
}

void DeckUtil::ShowConfirmBattleStartTeam(Const::DeckTeamID teamId, Action okButtonAction) {
    static constexpr std::array kNames{"A", "B", "C"};
    // The team id indexes kNames, so 0 to 2 give A to C and a larger id throws from at().
    const auto box = ConfirmDialog::CreateDialog(
        "出撃チーム確認", Format("チーム{0}で出撃しますか？", kNames.at(static_cast<std::size_t>(teamId))),
        {ButtonArgment::Cancel(), ButtonArgment::Ok().WithSound(orsol::SoundHelper::SeID::GoBattle)});
    ShowThen(box, std::move(okButtonAction));
}

namespace QuestUtil {
namespace {

using NetworkConst::ReturnCode::CODE_BATTLE_ALREADY_CLEARED;

void ShowRetireReport(const std::string& title, const std::string& message, Action then) {
    const auto box = ConfirmDialog::CreateOkDialog(title, message);
    // The handler takes its owner from `then` instead of from the box, and it ignores which button
    // was pressed: any way of closing the report continues the flow.
    box->onFinishedHideAction = {then.GetOwner(), [then] { then(); }};
    box->SetSize(460, 290).Show();
}

void ShowRetired(const std::string& questName, const std::string& stageName, Action callback) {
    ShowRetireReport("ミッションリタイア", Format("「{0} {1}」\n\nをリタイアしました", questName, stageName),
                     std::move(callback));
}

// Takes its strings by value because the coroutine still needs them after the request, when the
// caller's own are gone. A failed reply ends it without a report and without running the callback.
Routine RetireMap(std::string questName, std::string stageName, Action callback) {
    const Reply reply = co_await Request([&](auto done) { NetworkAPI::MapRetire(done); });
    if (reply) ShowRetired(questName, stageName, callback);
}

Routine RetireBattle(std::string battleId, std::string questName, std::string stageName, Action callback) {
    // Naming CODE_BATTLE_ALREADY_CLEARED here lets that code come back as a usable reply, which
    // the test of the return code below depends on.
    const Reply reply = co_await Request([&](auto done) { NetworkAPI::BattleRetire(battleId, false, done); },
                                         CODE_BATTLE_ALREADY_CLEARED);
    if (!reply) co_return;
    if (reply.ReturnCode() != CODE_BATTLE_ALREADY_CLEARED) co_return ShowRetired(questName, stageName, callback);
    // Replaces the callback in this branch: the caller's callback does not run when the battle
    // turns out to be cleared already. Clear comes first so that no field of an earlier result
    // remains.
    const auto toResult = [battleId] {
        auto& result = GameData::battleResultArgument;
        result.Clear();
        result.Type = BattleResultArgument::ResultType::Battle;
        result.BattleId = battleId;
        SceneControlHelper::SceneChange(SceneID::BATTLERESULT);
    };
    ShowRetireReport("バトルリタイア", Format("「{0} {1}」\n\nリザルトに移行します", questName, stageName),
                     {engine::Owner::Forever(), toResult});
}

void ConfirmRetire(Ref<OrsolResponse::UnfinishedBattle> run, Action callback, bool isRaidBattle) {
    const auto question = ConfirmBattleRetireDialog::CreateWindow();
    question->SetData(run->dropItems);
    // Refusing goes back to the resumption alert with the same run, callback and raid flag, so the
    // player moves between the two dialogs until they choose. Everything is captured by value
    // because the function has returned by then.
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

bool ShowBattleResumptionAlertDialog(Ref<OrsolResponse::UnfinishedBattle> unfinishedBattle, Action battleRetireCallback,
                                     bool isRaidBattle) {
    if (!unfinishedBattle) return false;
    constexpr int kRetire = 1, kResume = 2;
    const char* kind = isRaidBattle ? "レイドミッション" : "ミッション";
    const auto box = ConfirmDialog::CreateDialog(
        Format("{0}再開確認", kind),
        Format("進行中の{0}があります\n\n「{1} {2}」", kind, unfinishedBattle->questName, unfinishedBattle->stageName),
        {ButtonArgment::Close(), ButtonArgment::Ok(nullptr, "リタイアする").WithId(kRetire),
         ButtonArgment::Ok(nullptr, "再開する").WithId(kResume)});
    // Both choices are of type OK, so the id decides. Closing the alert matches neither id and
    // leaves the run unfinished.
    const auto answered = [=](int id, ButtonType) {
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

// Returns as soon as the flow has started. The callback is not certain to run, since the request
// may fail or the scene may end first.
void MapRetire(std::string questName, std::string stageName, Action callback) {
    RunInScene(RetireMap(std::move(questName), std::move(stageName), std::move(callback)));
}

void BattleRetire(std::string battleId, std::string questName, std::string stageName, Action callback) {
    RunInScene(RetireBattle(std::move(battleId), std::move(questName), std::move(stageName), std::move(callback)));
}

bool ShowRaidBattleAlertDialog(int raidBattleResultFlag) {
    // Only the value 1 raises the alert; any other flag returns false.
    if (raidBattleResultFlag != 1) return false;
    const auto box = ConfirmDialog::CreateDialog("確認", "未確認のレイドバトルがあります",
                                                 {ButtonArgment::Ok(nullptr, "レイドバトルへ")});
    // The handler looks at neither id nor type, so closing the box leads to the raid screen in
    // every case.
    box->onFinishedHideAction = {box, [] {
                                     RaidSelectArgments::selectedType = Orsol::RaidSelectType::Unidentified;
                                     SceneControlHelper::PushScene(SceneID::RAIDSELECT);
                                 }};
    box->Show();
    return true;
}

}  // namespace QuestUtil

Handle<ConfirmBattleRetireDialog> ConfirmBattleRetireDialog::CreateWindow() {
    const auto dialog = LoadTemplate<ConfirmBattleRetireDialog>("Prefabs/ConfirmBattleRetireDialog");
    dialog->Create("", {ButtonArgment::Cancel(nullptr, "いいえ"), ButtonArgment::Ok(nullptr, "はい")});
    return dialog;
}

void ConfirmBattleRetireDialog::SetData(const std::vector<int>& dropItems) {
    const std::array counts{itemNomal_, itemRare_, costumeNomal_, costumeRare_};
    // At least five entries are needed, four counts and then gold. {3, 1, 0, 2, 500} shows 3
    // items, 1 rare item, no costumes, 2 rare costumes and 500 gold; with only four entries the
    // texts stay as they were.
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
