#pragma once

#include "screens/costume/growth_scenes.h"

/// The scene COSTUMEPOWERUPCONFIRM. A tap on a material leads back to its page of the materials scene.
class CostumePowerupConfirm : public GrowthConfirm {
public:
    void Bind(Fields& f) override;

protected:
    void OnStart() override;
    void OnOkButtonClicked() override;
    Task<bool> Commit() override;
    void OpenResult() override;

private:
    void ShowCostumeIcons();
    void ShowItemIcons();

    Handle<Node> tIconGrid_;
};

/// The scene COSTUMEPOWERUPRESULT.
class CostumePowerupResult : public GrowthResult {
public:
    void Bind(Fields& f) override;

protected:
    void OnStart() override;

private:
    void OnOkButtonClicked();
    void OnPowerupButtonClicked();
    Routine OnLimitbreakButtonClicked();

    Handle<Button> limitbreakButton_;
};
