/*
 * Turns a level-up reply into popups, appended in a fixed order: the bonus text, one window for
 * all gifts together, then a popup per new quest and per new scenario. Parts that the reply leaves
 * empty add no popup.
 */
#include "ui/flows/levelup_bonus.h"

#include <numeric>

#include "ui/popups/gacha_gift_window.h"
#include "ui/popups/info_windows.h"
#include "ui/popups/member_windows.h"

using namespace Orsol::UI;

// An empty list gives 0, which counts below as no gift of that kind.
int Total(const List<int>& amounts) { return std::reduce(amounts.begin(), amounts.end()); }

void AddLevelupBonus(std::vector<Handle<BaseDialog>>& dialogs, const OrsolResponse::MemberLevelupBonus& bonus) {
    if (!bonus.bonusText.empty()) dialogs.push_back(CharaLevelupBonusTextWindow::CreateWindow(bonus.bonusText));
    const int gems = Total(bonus.gem), friendPoints = Total(bonus.friendPoint), gold = Total(bonus.gold);
    const bool hasThings = !bonus.costumes.empty() || !bonus.items.empty() || !bonus.modelCostumes.empty();
    // One kind of gift is enough to open the window: gems of 1, 2 and 2 arrive as 5 and open it
    // even without any costume.
    if (hasThings || gems > 0 || friendPoints > 0 || gold > 0) {
        const auto window = GachaGiftWindow::CreateWindow();
        window->SetTitle("親愛度レベルアップ報酬");
        window->SetData(bonus.costumes, bonus.items, bonus.modelCostumes, gems, friendPoints, gold);
        dialogs.push_back(window);
    }
    for (const auto& name : bonus.charaQuests) dialogs.push_back(GetItemWindow::CreateNewCharaQuestDialog(name));
    for (const auto& name : bonus.charaScenarios) dialogs.push_back(GetItemWindow::CreateNewCharaScenarioDialog(name));
}
