#include "screens/home/arrival_dialogs.h"

#include <numeric>

#include "data/chara_util.h"
#include "ui/confirm_dialog.h"
#include "ui/gacha_gift_window.h"
#include "ui/info_windows.h"
#include "ui/member_windows.h"

using namespace Orsol::UI;

namespace ArrivalDialogs {
namespace {

int Sum(const List<int>& amounts) { return std::reduce(amounts.begin(), amounts.end()); }

Dialog DateRewards(const OrsolResponse::ReceivedGift& gift) {
    constexpr float kHeight = 300;
    const auto window = GachaGiftWindow::CreateWindow();
    window->SetTitle("デート報酬");
    window->SetData(gift.costumes, gift.items, nullptr, Sum(gift.gem), 0, Sum(gift.gold));
    window->SetHeight(kHeight);
    return window;
}

void AddLevelupBonus(std::vector<Dialog>& dialogs, const OrsolResponse::MemberLevelupBonus& bonus) {
    if (!bonus.bonusText.empty()) dialogs.push_back(CharaLevelupBonusTextWindow::CreateWindow(bonus.bonusText));
    const int gems = Sum(bonus.gem), friendPoints = Sum(bonus.friendPoint), gold = Sum(bonus.gold);
    const bool hasThings = !bonus.costumes.empty() || !bonus.items.empty() || !bonus.modelCostumes.empty();
    if (hasThings || gems > 0 || friendPoints > 0 || gold > 0) {
        const auto window = GachaGiftWindow::CreateWindow();
        window->SetTitle("親愛度レベルアップ報酬");
        window->SetData(bonus.costumes, bonus.items, bonus.modelCostumes, gems, friendPoints, gold);
        dialogs.push_back(window);
    }
    for (const auto& name : bonus.charaQuests) dialogs.push_back(GetItemWindow::CreateNewCharaQuestDialog(name));
    for (const auto& name : bonus.charaScenarios) dialogs.push_back(GetItemWindow::CreateNewCharaScenarioDialog(name));
}

}  // namespace

std::vector<Dialog> HappyGiftResult(const OrsolResponse::HappyGiftResult& result,
                                    const OrsolResponse::UserChara& before) {
    const auto& after = *result.userChara;
    if (const auto listed = CharaUtil::GetUserChara(after.charaId)) {
        listed->level = after.level;
        listed->exp = after.exp;
        listed->nextLevelExp = after.nextLevelExp;
        listed->nickname = after.nickname;
    }
    std::vector<Dialog> dialogs;
    if (result.gift) dialogs.push_back(DateRewards(*result.gift));
    dialogs.push_back(CharaGetExpWindow::CreateWindow(after.charaId, before.level, before.exp, before.nextLevelExp,
                                                      after.level, after.exp, after.nextLevelExp, before.maxLevel,
                                                      false));
    if (result.levelupBonus) AddLevelupBonus(dialogs, *result.levelupBonus);
    return dialogs;
}

Dialog FriendPoints(int getPoint, int totalPoint, int supporterCount) {
    constexpr int kExtraHeight = 30;
    const auto box = ConfirmDialog::CreateOkDialog(
        "獲得トモダチメダル",
        Format("{0}人のユーザをサポートしました。\n\nトモダチメダル：{1}（<color=lime>＋{2}</color>）", supporterCount,
               totalPoint, getPoint));
    box->SetHeight(box->GetHeight() + kExtraHeight);
    return box;
}

}  // namespace ArrivalDialogs
