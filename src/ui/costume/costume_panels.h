#pragma once

#include "ui/costume/costume_sheets.h"

/// The selected costume of a list screen: a compact sheet with a details button and a lock button.
class CostumeInfoPanel2 : public Component {
public:
    /// The shown record's lock flag has changed, here or in the details window.
    Action OnChangedCostumeLockStat;

    /// An absent costume empties the block. Without a member it takes the player's own.
    void SetData(CostumeUtil::Costume costume, Ref<OrsolResponse::UserChara> uChara = nullptr);
    const CostumeUtil::Costume& Costume() const { return data_; }
    void ChangeLockButtonImage();
    void HideParamGroup() { simplePanel_->HideParamGroup(); }
    void HideSkillGroup() { simplePanel_->HideSkillGroup(); }

    void OnLockButtonClick();
    void OnDetailButtonClick();

    void Bind(Fields& f) override;

protected:
    void OnCreate() override { SetData(nullptr); }

private:
    void OnLockChanged();

    Handle<CostumeSingleStatusSimplePanel> simplePanel_;
    Handle<engine::Button> specsButton_, lockButton_;
    Ref<OrsolResponse::UserChara> chara_;
    CostumeUtil::Costume data_;
};

/// Base of the rows that sum up a group: its main costume, stats and skills. The whole row can be tapped, so its node
/// needs a graphic. The widget `TeamSummary` supplies all its fields.
class CostumeOverallPanelTypeS : public Component {
public:
    /// Makes the icon and empties the row; only the first call counts. A subclass shows `costumeIcon` and enables
    /// `overallStatusButton` when it has a group.
    virtual void Initialize();
    void SetCostumeIcon(int costumeId, int rarity, int element, int optRarity, int level);
    void SetParameter(int hp, int atk, int spd);
    void SetSkill(const RefList<OrsolResponse::Skill>& skills, int limitbreakCount);

    void Bind(Fields& f) override;

protected:
    /// An override calls it first.
    void OnStart() override;
    virtual void OnPanelClicked() = 0;
    virtual void OnOerallStatusButtonClick() = 0;

    Handle<CostumeIconA> costumeIcon;
    Handle<engine::Button> overallStatusButton;
    Handle<engine::Text> hpText, atkText, spdText;

private:
    Handle<Node> tCostumeIconParent_;
    Handle<PagedList> skills_;
};
