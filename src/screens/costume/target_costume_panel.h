#pragma once

#include "engine/ui/ui.h"
#include "ui/costume/costume_sheets.h"

/// The costume of a growth screen: as it is, or beside what it would become, with every change marked.
/// It is filled once.
class TargetCostumeInfoPanel : public Component {
public:
    using Costume = CostumeUtil::Costume;

    void SetData(const Costume& costume);
    void SetDiffData(const Costume& before, const Costume& after);

    void Bind(Fields& f) override;

private:
    void SetCommonData(const Costume& before, const Costume& after);
    void ShowSkills(const Costume& before, const Costume& after);
    void ShowOptions(const Costume& before, const Costume& after);
    void OnSpecsButtonCliocked();

    Handle<CostumeIconA> costumeIcon_;
    Handle<Node> goAfterGroup_;
    Handle<Text> nameText_, currentLevelText_, currentHpText_, currentAtkText_, currentSpdText_;
    Handle<Text> afterLevelText_, afterMaxLevelText_, afterHpText_, afterAtkText_, afterSpdText_;
    Handle<CountMarks> lbCountMarks_, extendCountMarks_;
    Handle<PagedList> skills_, options_;

    /// What the details button shows.
    Costume showData_;
    bool isPowerup_ = false;
};
