#pragma once

#include "data/quest_util.h"
#include "data/records/quest.h"
#include "ui/popups/base_dialog.h"

namespace QuestUtil {

/// Offers to resume or retire an unfinished run. False, showing nothing, when there is none.
bool ShowBattleResumptionAlertDialog(Ref<OrsolResponse::UnfinishedBattle> unfinishedBattle, Action battleRetireCallback,
                                     bool isRaidBattle = false);
void BattleResume(const std::string& battleId);
/// In both, `callback` runs once the player has closed the report of the retirement.
void MapRetire(std::string questName, std::string stageName, Action callback);
/// A battle that has ended meanwhile leads to its result screen instead.
void BattleRetire(std::string battleId, std::string questName, std::string stageName, Action callback);
/// True when the flag tells of unseen raid results; the alert that leads to them is then open.
bool ShowRaidBattleAlertDialog(int raidBattleResultFlag);

}  // namespace QuestUtil

/// Asks whether to give up a suspended battle, showing what it has dropped so far. "はい" is of type OK.
class ConfirmBattleRetireDialog : public Orsol::UI::BaseDialog {
public:
    static Handle<ConfirmBattleRetireDialog> CreateWindow();
    /// Items, rare items, costumes, rare costumes and gold. A shorter list changes nothing.
    void SetData(const std::vector<int>& dropItems);
    void Bind(Fields& f) override;

private:
    Handle<engine::Text> itemNomal_, itemRare_, costumeNomal_, costumeRare_, gold_;
};
