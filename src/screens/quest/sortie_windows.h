#pragma once

#include "data/records/quest.h"
#include "ui/costume/costume_panels.h"
#include "ui/popups/base_dialog.h"

class DeckSelector;

/// Base of the rows that can show a supporter's costume.
class SupporterSummary : public CostumeOverallPanelTypeS {
public:
    /// Empties the row, on every call.
    void Initialize() override;

protected:
    /// An offer without its costume or its character leaves the row empty; false then.
    bool ShowSupporter(Ref<OrsolResponse::SupportUser> owner, Ref<OrsolResponse::SupportCostume> offer);
    void ShowCostume(const OrsolResponse::UserCostume& main, int hp, int atk, int spd);
    void OnOerallStatusButtonClick() override;

    Ref<OrsolResponse::SupportUser> user;
    Ref<OrsolResponse::SupportCostume> costume;
};

/// One group of a team, or the supporter.
class BattleTeamSelectPanel : public SupporterSummary {
public:
    void SetData(int deckId, int groupId);
    void SetData(const OrsolResponse::Supporter& supporter);

    void Bind(Fields& f) override;

private:
    void OnPanelClicked() override {}
    void OnOerallStatusButtonClick() override;

    Handle<Node> goMainOpened_, goMainLocked_, goSupporterMark_;
    Handle<Text> mainUnlockRankText_;
    /// Empty while it shows a supporter.
    std::vector<int> deckCostumeIds_;
};

/// Base of the two popups before a sortie. Neither closes on OK: the caller goes on from there.
class SortieWindow : public Orsol::UI::BaseDialog {
public:
    void Bind(Fields& f) override;

protected:
    /// `stageElement` is the stage's icon id.
    void CreateFor(const std::string& stageName, int stageElement);
    virtual void Answer() = 0;

    std::vector<Handle<BattleTeamSelectPanel>> panels;

private:
    void OnOkButtonClicked();

    Handle<Text> stageNameText_;
    Handle<Image> elementIcon_;
    std::vector<Ref<Sprite>> elementIcons_;
};

/// Chooses among the player's teams, starting from the one in `QuestArgments`.
class BattleTeamSelectWindow : public SortieWindow {
public:
    /// Gets the deck id.
    Callback<int> onOkButtonClicked;

    static Handle<BattleTeamSelectWindow> CreateWindow(const std::string& stageName, int stageElement);
    void SetDeck(int deckId);

    void Bind(Fields& f) override;

private:
    void Answer() override { onOkButtonClicked(deckId_); }
    void OnDeckmakeButtonClicked();

    Handle<DeckSelector> deckSelector_;
    Handle<Text> deckNameText_;
    int deckId_ = 0;
};

/// The chosen team beside its supporter.
class ConfirmSortieDialog : public SortieWindow {
public:
    Action onOkButtonClicked;

    static Handle<ConfirmSortieDialog> CreateDialog(int deckId, const OrsolResponse::Supporter& supporter,
                                                    const std::string& stageName, int stageElement);

private:
    void Answer() override { onOkButtonClicked(); }
};

/// A stage's rules, key item and plays left. It has an OK button only if the stage can be played.
class StageInfoWindow : public Orsol::UI::BaseDialog {
public:
    static Handle<StageInfoWindow> CreateWindow(const OrsolResponse::PlayConditions& conditions);

    void Bind(Fields& f) override;

private:
    void Init(const OrsolResponse::PlayConditions& conditions);

    Handle<Text> missionRuleText_, itemNameText_, itemRequireCountText_, itemCountText_, playCountText_;
    Handle<Node> goNoRequireItem_, goRequireItemPlate_, goNotEnoughText_;
    Handle<Image> itemIcon_;
};
