/*
 * Fills two costume panels: a block for one selected costume, with lock and details buttons, and a
 * summary row for a group. In the block, a lock change made by its own button or in the details
 * window comes back through OnLockChanged, which redraws the button and tells the owner. The row
 * is an abstract base: Initialize makes its icon, so it has to run before SetCostumeIcon, and
 * subclasses decide what a tap does.
 */
#include "ui/costume/costume_panels.h"

#include "data/chara_util.h"
#include "ui/costume/costume_specs_window.h"
#include "ui/widgets/button_effects.h"
#include "ui/widgets/paged_list.h"

ENGINE_COMPONENT(CostumeInfoPanel2);

void CostumeInfoPanel2::SetData(CostumeUtil::Costume costume, Ref<OrsolResponse::UserChara> uChara) {
    // An empty record stands in for an absent costume, so data_ is not null after this and the
    // other methods read it without a check.
    data_ = costume ? costume : MakeRef<OrsolResponse::UserCostume>();
    chara_ = uChara ? uChara : CharaUtil::GetUserChara(data_->charaId);
    simplePanel_->SetData(data_);
    if (specsButton_) specsButton_->interactable = data_->costumeId > 0 && chara_;
    if (lockButton_) lockButton_->interactable = data_->costumeId > 0;
    ChangeLockButtonImage();
}

void CostumeInfoPanel2::ChangeLockButtonImage() {
    // Does nothing on a layout without a lock button, or whose button has no ButtonSpriteSwap.
    if (const auto swap = lockButton_ ? lockButton_->GetComponent<ButtonSpriteSwap>() : nullptr)
        swap->SetSwapped(data_->lockFlag == 1);
}

// The button's picture is not touched here; it changes when the toggle calls back.
void CostumeInfoPanel2::OnLockButtonClick() { ToggleCostumeLock(data_, {this, &CostumeInfoPanel2::OnLockChanged}); }

void CostumeInfoPanel2::OnDetailButtonClick() {
    PlayOk();
    const auto details = CostumeSpecsWindow::CreateSingleStatusWindow(chara_, data_, false);
    details->onChangedCostumeLockStat = {this, &CostumeInfoPanel2::OnLockChanged};
    details->Show();
}

void CostumeInfoPanel2::OnLockChanged() {
    ChangeLockButtonImage();
    OnChangedCostumeLockStat();
}

void CostumeInfoPanel2::Bind(Fields& f) {
    f("simplePanel", simplePanel_);
    f.Optional("specsButton", specsButton_);
    f.Optional("lockButton", lockButton_);
    f.Handler("OnLockButtonClick", this, &CostumeInfoPanel2::OnLockButtonClick);
    f.Handler("OnDetailButtonClick", this, &CostumeInfoPanel2::OnDetailButtonClick);
}

void CostumeOverallPanelTypeS::OnStart() {
    const auto row = GetNode().GetOrAdd<Button>();
    row->pressedTint = {};
    row->onClick.Add({this, &CostumeOverallPanelTypeS::OnPanelClicked});
    overallStatusButton->onClick.Add({this, &CostumeOverallPanelTypeS::OnOerallStatusButtonClick});
}

void CostumeOverallPanelTypeS::Initialize() {
    // The icon doubles as the sign that the row is set up, so a later call does not wipe a filled
    // row.
    if (costumeIcon) return;
    costumeIcon = CostumeIconA::Create(tCostumeIconParent_);
    // Sends a tap on the picture to the same method as a tap on the rest of the row.
    costumeIcon->onTapped = {this, &CostumeOverallPanelTypeS::OnPanelClicked};
    costumeIcon->SetActive(false);
    hpText->text = atkText->text = spdText->text = "";
    SetSkill(nullptr, 0);
    overallStatusButton->interactable = false;
}

void CostumeOverallPanelTypeS::SetCostumeIcon(int costumeId, int rarity, int element, int optRarity, int level) {
    costumeIcon->SetData(costumeId, rarity, element, optRarity, 0);
    // Follows SetData, which leaves the level at 0, and precedes ShowParam, which displays it.
    costumeIcon->SetLevel(level);
    costumeIcon->ShowParam(BaseCostumeIcon::ShowParamType::Level);
}

void CostumeOverallPanelTypeS::SetParameter(int hp, int atk, int spd) {
    hpText->text = std::to_string(hp);
    atkText->text = std::to_string(atk);
    spdText->text = std::to_string(spd);
}

void CostumeOverallPanelTypeS::SetSkill(const RefList<OrsolResponse::Skill>& skills, int limitbreakCount) {
    ShowSkillIcons(*skills_, skills, limitbreakCount);
}

void CostumeOverallPanelTypeS::Bind(Fields& f) {
    f("tCostumeIconParent", tCostumeIconParent_);
    f("hpText", hpText);
    f("atkText", atkText);
    f("spdText", spdText);
    f("overallStatusButton", overallStatusButton);
    f("skills", skills_);
}
