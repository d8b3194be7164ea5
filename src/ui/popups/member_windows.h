/*
 * Declares four dialogs that come from static creators and reach their parts through handles
 * filled by `Bind`. The gauge window carries its progress from frame to frame in its own fields,
 * while the others keep nothing beyond their parts.
 */
#pragma once

#include "ui/costume/costume_icon.h"
#include "ui/costume/icons.h"
#include "ui/popups/base_dialog.h"

/// The popups that tell of a member's growth or arrival. The creators return them unshown.

namespace Orsol::UI {

/// Runs a member's experience bar up through every level gained. Experience values are totals.
class CharaGetExpWindow : public BaseDialog {
public:
    // The two `MaxExp` values are the totals at which the respective level ends, not the amount
    // that the level takes.
    static Handle<CharaGetExpWindow> CreateWindow(int charaId, int beforeLevel, int beforeExp, int beforeMaxExp,
                                                  int afterLevel, int afterExp, int afterMaxExp, int maxLevel,
                                                  bool isBonus, Action okAction = nullptr);

    void SetLevelText(int level);
    void SetExpText(int exp);
    void ShowExpText(bool show) { expText_->SetActive(show); }
    void ShowBonusMark(bool show) { goExpBonusMark_->SetActive(show); }
    // Accepts a ratio outside the range: 1.2 fills the bar and -0.1 empties it.
    void SetExpBar(float ratio) { expBar_->fillAmount = std::clamp(ratio, 0.f, 1.f); }

    void Bind(Fields& f) override;

protected:
    void OnUpdate() override;

private:
    float ShareOfLevel(int level, int exp, int maxExp) const;
    void PlayGaugeSound();

    Handle<CharaIcon> charaIcon_;
    Handle<engine::Text> levelText_, expText_;
    Handle<engine::Image> expBar_;
    Handle<Node> goExpBonusMark_, goLevelup_;

    int afterLevel_ = 0, maxLevel_ = 0, animLevel_ = 0;
    // Both ratios are shares of a single level, so `animRatio_` goes back to 0 at each level
    // gained and is comparable with the target only at `afterLevel_`.
    float animRatio_ = 0, animTargetRatio_ = 0;
    // Nothing clears this once `OnUpdate` has set it, so a window plays its gain only once.
    bool stopped_ = false;
    // Repeats the gauge sound while the bar moves.
    engine::RoutineHandle sound_;
};

class CharaLevelupBonusTextWindow : public BaseDialog {
public:
    static Handle<CharaLevelupBonusTextWindow> CreateWindow(const std::vector<std::string>& messages,
                                                            Action okAction = nullptr);
    void Bind(Fields& f) override;

private:
    Handle<engine::Text> contentText_;
};

}  // namespace Orsol::UI

/// A tap anywhere closes it, with the result OK.
class GetNewMemberWindow : public Orsol::UI::BaseDialog {
public:
    static Handle<GetNewMemberWindow> CreateWindow(int charaId, std::string charaName);
    void Bind(Fields& f) override;

private:
    void OnTap();

    Handle<engine::Image> charaIcon_;
    Handle<engine::Text> charaName_;
};

class NewCostumeWindow : public Orsol::UI::BaseDialog {
public:
    static Handle<NewCostumeWindow> CreateWindow();
    // Both arguments are dereferenced for their names, so neither may be null.
    void SetData(BaseCostumeIcon::Chara chara, BaseCostumeIcon::Costume costume);
    void Bind(Fields& f) override;

private:
    void OnClickCloseButton();

    Handle<CostumeIconA> costumeIcon_;
    Handle<engine::Text> costumeInfoText_;
};
