#pragma once

#include "app/sound_helper.h"
#include "app/ui_effect_manager.h"
#include "data/scene_id.h"
#include "screens/costume/target_costume_panel.h"

/// For the scenes that work on one costume, which the player can put into a warehouse from their menu: the owned
/// record, or else nothing, and the way back to the target pick.
CostumeUtil::Costume TargetOrReturn(int possessionId);

/// Base of the scenes that show what a power-up or a limit break would do, and carry it out.
class GrowthConfirm : public Component {
public:
    void Bind(Fields& f) override;

protected:
    /// Sends the request and, if it is granted, applies the reply to `GameData`; the lists are fetched afterwards.
    virtual Task<bool> Commit() = 0;
    virtual void OpenResult() = 0;
    virtual void OnOkButtonClicked();
    void StartCommit();

    Handle<TargetCostumeInfoPanel> targetCostumeInfoPanel;
    Handle<Text> useGoldText;
    Handle<Button> okButton;
    CostumeUtil::Costume target;

private:
    Routine Connections();
    void OnCancelButtonClicked();

    bool isCommitting_ = false;
};

/// Base of the scenes that celebrate the outcome.
class GrowthResult : public Component {
public:
    void Bind(Fields& f) override;

protected:
    /// False when the costume has left the box; the scene is then on its way out.
    bool Present(int possessionId);
    /// Shows one of the layout's headlines. False when the player is back from a detour and has already seen it.
    bool Announce(int outcome);
    static void Celebrate(UIEffectConst::UIEffectName effect, orsol::SoundHelper::SeID sound);
    void Say(std::string_view voice) const;
    void OnDestroy() override;

    CostumeUtil::Costume resultCostume;
    Handle<Button> powerupButton;

private:
    Handle<TargetCostumeInfoPanel> targetCostumeInfoPanel_;
    Handle<CostumeIconA> costumeIcon_;
    std::vector<Handle<engine::TweenScale>> outcomes_;
};
