#pragma once

#include "data/records/quest.h"
#include "engine/ui/ui.h"
#include "ui/costume/costume_sheets.h"

/// Base of the rows that show one group of a team: a main costume, three assists and their totals. The widget
/// `GroupRow` supplies its fields.
class CostumeGroupRow : public Component {
public:
    void Bind(Fields& f) override;

protected:
    /// `position` is 0 for the main and 1 to 3 for the assists. An absent costume leaves the slot empty.
    void ShowSlot(int position, const BaseCostumeIcon::Chara& chara, const CostumeUtil::Costume& costume);
    void ShowTotals(int hp, int atk, int spd);
    void Clear();

    virtual void OnCostumeIconClicked(int position) = 0;
    virtual void OnOverallStatusButtonClick() = 0;

    Handle<Button> overallStatusButton;

private:
    /// Makes the icons; only the first call counts.
    void Initialize();

    std::vector<Handle<Node>> tCostumeIconParents_;
    Handle<Text> hpText_, atkText_, spdText_;
    std::vector<Handle<CostumeIconA>> costumeIcons_;
};

/// A group of one of the player's teams, with its rank locks; the layout "Parts/DeckMainCostumeGroup" (490 x 132).
class DeckMainCostumeGroup : public CostumeGroupRow {
public:
    ENGINE_MEMBER_ENUM(Type, ShowAssistCostumes = 0, ShowMainSkills)

    /// Gets the tapped slot's index in the team's whole slot list.
    Callback<int> OnCostumeClicked;

    /// `deckCostumeIds` are the group's four slots.
    void SetData(Type type, int deckId, int groupId, std::vector<int> deckCostumeIds);
    void Bind(Fields& f) override;

protected:
    void OnCostumeIconClicked(int position) override;
    void OnOverallStatusButtonClick() override;

private:
    void ShowLocks(Type type, int deckId);

    Handle<Node> goMainOpened_, goMainLocked_, goAssistGroup_;
    Handle<Text> mainUnlockRankText_;
    /// One in the open row and one on the locked plate; the parent of each is the lock.
    std::vector<Handle<Text>> assistLockTexts_;
    Handle<PagedList> mainSkills_;

    std::vector<int> deckCostumeIds_;
    int groupId_ = 0;
};

/// A group of another player's team, which can only be looked at.
class OtherDeckCostumeGroup : public CostumeGroupRow {
public:
    /// A group without its main shows as empty.
    void SetData(RefList<OrsolResponse::StageDeckData> entries);

protected:
    void OnCostumeIconClicked(int position) override;
    void OnOverallStatusButtonClick() override;

private:
    bool HasCostume(int position) const;
    CostumeUtil::Costumes Costumes() const;
    int MainElement() const;

    RefList<OrsolResponse::StageDeckData> costumeDataList_;
};
