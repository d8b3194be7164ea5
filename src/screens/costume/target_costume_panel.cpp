/*
 * Fills a panel with one costume, or with a costume and what it would become. SetData sends the
 * same costume through SetCommonData as both before and after, so no label counts as changed;
 * SetDiffData sends two and then writes the after values. Changed labels are recoloured and set
 * pulsing by Show, and nothing here undoes that. The after costume is kept in showData_ for the
 * details button.
 */
#include "screens/costume/target_costume_panel.h"

#include "app/sound_helper.h"
#include "data/chara_util.h"
#include "ui/costume/costume_specs_window.h"
#include "ui/widgets/paged_list.h"

using namespace CostumeUtil;
using engine::Color;

ENGINE_COMPONENT(TargetCostumeInfoPanel);

namespace {

constexpr Color kChangeColor = Color::FromBytes(255, 0, 180), kStatUpColor = Color::FromBytes(0, 255, 50);

// Makes the node fade between full and half opacity without end: PingPong runs the same tween back
// again.
void SetTweenAlpha(Node& target) {
    const auto pulse = target.Add<engine::TweenAlpha>();
    pulse->from = 1;
    pulse->to = 0.5f;
    pulse->duration = 1.5f;
    pulse->curve = *engine::Curve::Parse("ease-in");
    pulse->loop = engine::TweenLoop::PingPong;
    // Comes last, so that the pulse starts with the values set above.
    pulse->Restart();
}

void Show(Text& label, std::string text, bool changed, Color color = kChangeColor) {
    label.text = std::move(text);
    // An unchanged label keeps the colour it has, so filling the panel again would not clear an
    // earlier highlight.
    if (!changed) return;
    label.color = color;
    if (color == kChangeColor) label.outline = Color::White();
    SetTweenAlpha(label.GetNode());
}

}  // namespace

void TargetCostumeInfoPanel::SetData(const Costume& costume) { SetCommonData(costume, costume); }

void TargetCostumeInfoPanel::SetDiffData(const Costume& before, const Costume& after) {
    // Must be set before SetCommonData, which shows or hides the after group by it. The details
    // button reads it later too.
    isPowerup_ = true;
    SetCommonData(before, after);
    Show(*afterLevelText_, std::to_string(after->level), before->level != after->level);
    Show(*afterMaxLevelText_, std::to_string(after->maxLevel), before->maxLevel != after->maxLevel);
    // The mark follows the record's own hp, while the text comes from GetCostumeHp. The same split
    // holds for the two lines below.
    Show(*afterHpText_, std::to_string(GetCostumeHp(after)), before->hp != after->hp, kStatUpColor);
    Show(*afterAtkText_, std::to_string(GetCostumeAtk(after)), before->atk != after->atk, kStatUpColor);
    Show(*afterSpdText_, std::to_string(GetCostumeSpd(after)), before->spd != after->spd, kStatUpColor);
}

void TargetCostumeInfoPanel::SetCommonData(const Costume& before, const Costume& after) {
    showData_ = after;
    goAfterGroup_->SetActive(isPowerup_);
    costumeIcon_->SetData(CharaUtil::GetUserChara(before->charaId), before);
    nameText_->text = before->name;
    currentLevelText_->text = Format("{0}/<size=16>{1}</size>", before->level, before->maxLevel);
    currentHpText_->text = std::to_string(GetCostumeHp(before));
    currentAtkText_->text = std::to_string(GetCostumeAtk(before));
    currentSpdText_->text = std::to_string(GetCostumeSpd(before));
    // The marks are set to the after count, then the step from before to after is coloured: from 1
    // to 3, the highlight is given 1 and 3. With SetData both ends are equal.
    lbCountMarks_->Set(after->limitbreakCount, after->maxLimitbreakCount);
    lbCountMarks_->Highlight(before->limitbreakCount, after->limitbreakCount, kChangeColor);
    extendCountMarks_->Set(after->extendCount, after->maxExtendCount);
    extendCountMarks_->Highlight(before->extendCount, after->extendCount, kChangeColor);
    ShowSkills(before, after);
    ShowOptions(before, after);
}

void TargetCostumeInfoPanel::ShowSkills(const Costume& before, const Costume& after) {
    // The callback holds its own references to both costumes, so it can still run once this
    // method's arguments are gone.
    skills_->FillWith<SkillIcon>(this, [before, after](SkillIcon& icon, int i) {
        const auto& skill = *after->skills[i];
        const bool isKnown = after->limitbreakCount >= skill.learningLevel;
        // New means not yet learned before, absent before, or another skill in the same place. The
        // size check must precede the index, as the costume before may have fewer skills. For a
        // skill learned at limit break 2, going from 1 to 2 gives its name, highlighted; one
        // learned at 3 still shows the requirement, without highlight.
        const bool isNew = before->limitbreakCount < skill.learningLevel || i >= before->skills.size() ||
                           before->skills[i]->id != skill.id;
        icon.SetIcon(skill.icon, skill.level, isKnown);
        Show(*icon.GetNode().Find("Name")->Get<Text>(),
             isKnown ? skill.name : Format(Const::LimitbreakLearningTextFormat, skill.learningLevel), isKnown && isNew);
    });
    skills_->Show(after->skills.size());
}

void TargetCostumeInfoPanel::ShowOptions(const Costume& before, const Costume& after) {
    // Works like the skills, but options are learned by level, and a change is told by the value.
    // An option learned at level 20 is highlighted when the costume goes from 15 to 25; from 22 to
    // 25 it is highlighted only if its value differs.
    options_->FillWith<Text>(this, [before, after](Text& line, int i) {
        const auto& option = *after->options[i];
        const bool isKnown = after->level >= option.learningLevel;
        const bool isNew = before->level < option.learningLevel || i >= before->options.size() ||
                           before->options[i]->value != option.value;
        Show(line,
             isKnown ? GetOptionName(option.type, option.value)
                     : Format(Const::LevelLearningTextFormat, option.learningLevel),
             isKnown && isNew);
    });
    options_->Show(after->options.size());
}

void TargetCostumeInfoPanel::OnSpecsButtonCliocked() {
    PlayOk();
    // The result of a power-up is handed over as a record, since looking up its possession id
    // would not give the forecast. A plain costume is named by its id.
    const auto details = isPowerup_ ? CostumeSpecsWindow::CreateSinglePowerupStatusWindow(showData_)
                                    : CostumeSpecsWindow::CreateSingleStatusWindow(showData_->possessionId);
    // Changes just the lock on the icon; the rest of the panel does not depend on it.
    details->onChangedCostumeLockStat = {this,
                                         [this](Costume owned) { costumeIcon_->UpdateLockInfo(owned->lockFlag); }};
    details->Show();
}

// The after labels are bound in both uses of the panel, though SetDiffData alone writes them.
void TargetCostumeInfoPanel::Bind(Fields& f) {
    f("costumeIcon", costumeIcon_);
    f("goAfterGroup", goAfterGroup_);
    f("nameText", nameText_);
    f("currentLevelText", currentLevelText_);
    f("currentHpText", currentHpText_);
    f("currentAtkText", currentAtkText_);
    f("currentSpdText", currentSpdText_);
    f("afterLevelText", afterLevelText_);
    f("afterMaxLevelText", afterMaxLevelText_);
    f("afterHpText", afterHpText_);
    f("afterAtkText", afterAtkText_);
    f("afterSpdText", afterSpdText_);
    f("lbCountMarks", lbCountMarks_);
    f("extendCountMarks", extendCountMarks_);
    f("skills", skills_);
    f("options", options_);
    f.Handler("OnSpecsButtonCliocked", this, &TargetCostumeInfoPanel::OnSpecsButtonCliocked);
}
