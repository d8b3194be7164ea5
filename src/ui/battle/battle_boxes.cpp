/*
 * Builds the dialogs with the battles' fixed texts, evens out their sizes through Sized and turns
 * the answers into actions. The Create functions only prepare a box; the question appears when
 * someone awaits ShowAndWait, as ConfirmAndClose does with the box it is handed. The last two
 * functions leave the battle, and write their argument into GameData before they request the scene
 * change.
 */
#include "ui/battle/battle_boxes.h"

#include "app/scene_control_helper.h"
#include "data/api.h"
#include "data/game_data.h"

namespace orsol {
namespace {

constexpr const char* kLeaveRaid =
    "ホームへ戻りますか？\n\nこのレイドバトルはいつでも再開できますが\n"
    "ボスが倒されるか時間切れになると\nバトルは終了します";

}  // namespace

using namespace Orsol::UI;

// `rim` is what the box has around its text, plus some air, measured before either resize. With a
// box 440 wide and a text area of 400 it is 80 across, so a line of 360 gives a box of 440, while
// one of 300 would need 380 and gets the minimum of 416.
ConfirmDialog::Box Sized(ConfirmDialog::Box box) {
    constexpr float kWidth = 416, kHeight = 280;
    constexpr Vec2 kAir{40, 28};
    const Text& message = *box->messageText;
    const Vec2 rim = box->GetSize() - message.GetRect().Size() + kAir;
    box->SetSize(std::max(kWidth, std::ceil(message.PreferredWidth()) + rim.x), box->GetSize().y);
    // The height is measured only now, after the new width is set, because wrapped text can need
    // fewer lines in a wider box.
    box->SetSize(box->GetSize().x, std::max(kHeight, std::ceil(message.PreferredHeight()) + rim.y));
    return box;
}

ConfirmDialog::Box CreateRetireConfirmation(bool isCorridor) {
    const char* loss = isCorridor ? "現在のWAVE中に獲得したアイテムやゴールドは\nGETできなくなります。\n"
                                    "（クリアしたWAVE分は獲得できます）"
                                  : "バトル中に獲得したアイテムやゴールドは\nGETできなくなります。";
    return Sized(
        ConfirmDialog::CreateNoYesDialog("リタイア", Format("{0}\n\n本当にリタイアしてよろしいですか？", loss)));
}

ConfirmDialog::Box CreateHomeConfirmation(bool isRaid) {
    const char* question = isRaid
                               ? kLeaveRaid
                               : "ホームに戻りますか？\n\nこのバトルはいつでも再開できます。\n"
                                 "他のミッションを実行する場合、\nこのバトルに勝利\nまたはリタイアする必要があります。";
    return Sized(ConfirmDialog::CreateCancelOkDialog("ホームに戻る", question));
}

ConfirmDialog::Box CreateNoContinueNotice() {
    return Sized(ConfirmDialog::CreateOkDialog(
        "コンティニュー", "<color=red>コンティニューできません</color>\n\nコンティニュー可能回数：残り0回"));
}

// On any answer that is not positive the menu stays open and `confirmed` is not run. The
// parameters are taken by value because the coroutine outlives the call while it waits.
Routine ConfirmAndClose(Handle<BaseDialog> menu, ConfirmDialog::Box question, Action confirmed) {
    const DialogResult answer = co_await question->ShowAndWait();
    if (!answer.IsPositive()) co_return;
    confirmed();
    menu->Hide();
}

Task<bool> AskToLeaveRaid() {
    constexpr int kHomeButton = 1, kBattleButton = 2;
    const auto box = Sized(ConfirmDialog::CreateDialog(
        "コンティニュー", kLeaveRaid,
        {{kHomeButton, ButtonType::Other, "ホームへ"}, {kBattleButton, ButtonType::Other, "バトルへ"}}));
    const DialogResult choice = co_await box->ShowAndWait();
    // Only the home button's id counts as leaving; any other result means staying.
    co_return choice.id == kHomeButton;
}

void HidePopups() {
    for (const auto& popup : BaseDialog::GetDialogRoot()->GetAllInChildren<BaseDialog>()) popup->Hide();
}

void GoToBattleResult(const std::string& battleId) {
    GameData::battleResultArgument = {.Type = BattleResultArgument::ResultType::Battle, .BattleId = battleId};
    SceneControlHelper::SceneChange(Kp::SceneID::BATTLERESULT);
}

void GoHomeFromBattle() {
    GameData::changeSceneLoadingArgment = {.apiList = {NetworkConst::API::GetItemList},
                                           .nextSceneId = Kp::SceneID::HOME};
    SceneControlHelper::SceneChange(Kp::SceneID::CHANGESCENELOADING);
}

}  // namespace orsol
