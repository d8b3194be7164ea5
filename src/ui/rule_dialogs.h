#pragma once

#include "data/chara_util.h"
#include "data/costume_util.h"
#include "data/deck_util.h"
#include "data/quest_util.h"
#include "data/records/quest.h"
#include "ui/base_dialog.h"

/// The popup flows of the rule namespaces of data/. Those of `ShopUtil` are in ui/shop_util.h.

/// Starts a flow that belongs to no component. It ends with the current scene.
void RunInScene(Routine flow);
/// Shows a popup, and runs `onOk` once a button of type OK has closed it.
void ShowThen(const Handle<Orsol::UI::BaseDialog>& popup, Action onOk);

namespace CharaUtil {

/// Shows popups that have been created, each once the one before it has closed, and then runs `finishAction`.
Routine ShowWindow(std::vector<Handle<Orsol::UI::BaseDialog>> windows, Action finishAction = nullptr);

}  // namespace CharaUtil

namespace CostumeUtil {

/// True when the costume box is over its capacity; the alert is then open, and the caller stops what it was doing.
bool CheckAndShowCostumeOverAlertDialog();
/// Asks which kind of material powers that costume up, and opens the materials screen.
void ShowSelectWindow(int possessionId);

}  // namespace CostumeUtil

namespace DeckUtil {

void ShowConfirmBattleStartTeam(Const::DeckTeamID teamId, Action okButtonAction);

}  // namespace DeckUtil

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
