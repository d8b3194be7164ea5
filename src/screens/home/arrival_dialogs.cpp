/*
 * Builds the popups for a finished date and for earned medals, and hands them back to the caller
 * to queue. The date path also writes the member's new level, experience and nickname into the
 * player's member list. The earlier state therefore has to come in as a separate argument, because
 * the list no longer holds it afterwards.
 */
#include "screens/home/arrival_dialogs.h"

#include "data/chara_util.h"
#include "ui/flows/levelup_bonus.h"
#include "ui/popups/confirm_dialog.h"
#include "ui/popups/gacha_gift_window.h"
#include "ui/popups/info_windows.h"
#include "ui/popups/member_windows.h"

using namespace Orsol::UI;

namespace ArrivalDialogs {
namespace {

Dialog DateRewards(const OrsolResponse::ReceivedGift& gift) {
    constexpr float kHeight = 300;
    const auto window = GachaGiftWindow::CreateWindow();
    window->SetTitle("デート報酬");
    window->SetData(gift.costumes, gift.items, nullptr, Total(gift.gem), 0, Total(gift.gold));
    window->SetHeight(kHeight);
    return window;
}

}  // namespace

std::vector<Dialog> HappyGiftResult(const OrsolResponse::HappyGiftResult& result,
                                    const OrsolResponse::UserChara& before) {
    const auto& after = *result.userChara;
    // A member missing from the list is skipped, and the popups are still made from the reply
    // alone.
    if (const auto listed = CharaUtil::GetUserChara(after.charaId)) {
        listed->level = after.level;
        listed->exp = after.exp;
        listed->nextLevelExp = after.nextLevelExp;
        listed->nickname = after.nickname;
    }
    std::vector<Dialog> dialogs;
    if (result.gift) dialogs.push_back(DateRewards(*result.gift));
    // Between the optional gift and the optional level-up bonus, this window is made for any date.
    // It counts from the old values to the new ones.
    dialogs.push_back(CharaGetExpWindow::CreateWindow(after.charaId, before.level, before.exp, before.nextLevelExp,
                                                      after.level, after.exp, after.nextLevelExp, before.maxLevel,
                                                      false));
    if (result.levelupBonus) AddLevelupBonus(dialogs, *result.levelupBonus);
    return dialogs;
}

Dialog FriendPoints(int getPoint, int totalPoint, int supporterCount) {
    constexpr int kExtraHeight = 30;
    // The placeholders follow the text, not the parameter order: 3 supporters, 30 earned and a
    // total of 530 read as 3, then 530 with +30. The total is shown as given, with nothing added
    // to it.
    const auto box = ConfirmDialog::CreateOkDialog(
        "獲得トモダチメダル",
        Format("{0}人のユーザをサポートしました。\n\nトモダチメダル：{1}（<color=lime>＋{2}</color>）", supporterCount,
               totalPoint, getPoint));
    box->SetHeight(box->GetHeight() + kExtraHeight);
    return box;
}

}  // namespace ArrivalDialogs
