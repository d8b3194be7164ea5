/*
 * Fills the texts, icons and lists of the panels that describe a costume. The two sheets of the
 * details window send their common part through ShowCostume and ShowStats of the base class and
 * then add their own; the compact panel stands apart but shares the option lines, skill icons and
 * count marks with them. Data runs one way, from a record into the handles that Bind has set, so a
 * panel must be bound before it is filled. Each list first gets a callback that fills the row at
 * an index, and is then told how many rows to show.
 */
#include "ui/costume/costume_sheets.h"

#include "data/chara_util.h"
#include "engine/ui/tween.h"
#include "engine/ui/ui.h"
#include "ui/widgets/paged_list.h"

using CostumeUtil::Costume;
using OrsolCostume = OrsolResponse::UserCostume;

ENGINE_COMPONENT(CountMarks);
ENGINE_COMPONENT(CostumeSkillSpecPanel);
ENGINE_COMPONENT(CostumeSingleStatusPanel);
ENGINE_COMPONENT(CostumeOverallStatusPanel);
ENGINE_COMPONENT(CostumeSingleStatusSimplePanel);

namespace {

// Gives the option's name once the costume's level reaches learningLevel, and until then a text
// with the level needed. With learningLevel 20, a costume at level 19 shows the level text and one
// at level 20 shows the name.
std::string OptionLine(const OrsolCostume& costume, int index) {
    const auto& option = *costume.options[index];
    return option.learningLevel > costume.level ? Format(Const::LevelLearningTextFormat, option.learningLevel)
                                                : CostumeUtil::GetOptionName(option.type, option.value);
}

// Used while the option values are not to be shown: the first option gives away its type but not
// its value, and later ones give away nothing.
std::string UnrevealedOptionLine(const OrsolCostume& costume, int index) {
    return index == 0 ? CostumeUtil::GetOptionNameRandomValue(costume.options[0]->type) : "???";
}

void ShowOptionLines(PagedList& list, const Costume& costume, std::string (*lineOf)(const OrsolCostume&, int)) {
    // The callback captures costume and lineOf by value, so it does not depend on the arguments of
    // this call once the call has returned.
    list.FillWith<Text>(&list, [=](Text& line, int index) { line.text = lineOf(*costume, index); });
    list.Show(costume->options.size());
    // The costume before may have been scrolled.
    list.GetComponent<engine::ScrollRect>()->SetVerticalPosition(1);
}

}  // namespace

void ShowSkillIcons(PagedList& icons, const RefList<OrsolResponse::Skill>& skills, int limitbreakCount) {
    // Captures the skill list by value for the same reason as the option lines. A skill counts as
    // unlocked from its own limit break onwards: with a limitbreakCount of 2, learningLevel 2 is
    // open and 3 is still locked.
    icons.FillWith<SkillIcon>(&icons, [=](SkillIcon& icon, int index) {
        const auto& skill = *skills[index];
        icon.SetIcon(skill.icon, skill.level, limitbreakCount >= skill.learningLevel);
    });
    icons.Show(skills.size());
}

// Walks over the sockets that the layout has, so a maxCount beyond them shows no more than those.
// With count 2 and maxCount 4, four sockets appear and the first two marks are lit. Marks are
// paired with sockets by index, and at() throws if there are fewer marks than sockets.
void CountMarks::Set(int count, int maxCount) {
    for (int i = 0; i < std::ssize(sockets_); ++i) {
        sockets_[i]->SetActive(i < maxCount);
        marks_.at(i)->SetEnabled(i < count);
    }
    goNone_->SetActive(maxCount < 1);
}

void CountMarks::Highlight(int first, int end, engine::Color color) {
    // The range is clipped to the marks that exist, so first -1 and end 2 touch marks 0 and 1, and
    // an empty or reversed range touches none.
    for (int i = std::max(first, 0); i < std::min<int>(end, std::ssize(marks_)); ++i) {
        marks_[i]->color = color;
        // GetOrAdd reuses a tween that is already on the mark, so highlighting twice restarts one
        // throb instead of piling up a second.
        const auto throb = marks_[i]->GetNode().GetOrAdd<engine::TweenScale>();
        throb->from = Vec3(1);
        throb->to = Vec3(1.35f);
        throb->duration = 0.6f;
        throb->loop = engine::TweenLoop::PingPong;
        throb->Restart();
    }
}

void CountMarks::Bind(Fields& f) {
    f("sockets", sockets_);
    f("marks", marks_);
    f("goNone", goNone_);
}

void CostumeSkillSpecPanel::SetData(const Ref<OrsolResponse::Skill>& skill, int costumeLimitbreakCount) {
    if (!skill) return;
    // The learningLevel of a skill is counted in limit breaks, not in costume levels as it is for
    // options.
    const bool unlocked = costumeLimitbreakCount >= skill->learningLevel;
    skillIcon_->SetIcon(skill->icon, skill->learningLevel, unlocked);
    skillName_->text = skill->name;
    description_->text = skill->text;
    // Recast and duration are optional in the layout, hence the checks before each use.
    if (recast_) recast_->text = std::to_string(skill->recast);
    if (duration_) {
        duration_->text = skill->durationText;
        // Hides the parent node too, so that whatever sits beside the duration goes with it when
        // there is no text.
        duration_->GetNode().Parent()->SetActive(!skill->durationText.empty());
    }
    // An unlocked skill keeps the lock text and the colours that the row already has; only a
    // locked one gets the text and the tint below.
    if (unlocked) return;
    lockText_->text = Format("限界突破{0}回", skill->learningLevel);
    TextColorChange(lockedColor_);
}

void CostumeSkillSpecPanel::TextColorChange(engine::Color color) {
    // The recast and duration handles may be empty, so each is tested. The lock text is not in the
    // list and keeps its own colour.
    for (const auto& text : {skillName_, description_, recast_, duration_})
        if (text) text->color = color;
}

void CostumeSkillSpecPanel::Bind(Fields& f) {
    f("skillIcon", skillIcon_);
    f("skillName", skillName_);
    f("description", description_);
    f.Optional("recast", recast_);
    f.Optional("duration", duration_);
    f("lockText", lockText_);
    f("lockedColor", lockedColor_);
}

void CostumeSheet::ShowCostume(const OrsolCostume& data, int charaLevel) {
    // Wakes the sheet, which stays hidden while no costume has been given to it.
    SetActive(true);
    charaLevelText_->text = std::to_string(charaLevel);
    costumeIcon_->SetData(data.costumeId, data.rarity, data.elementId, data.optionRarity, data.lockFlag);
    costumeName_->text = data.name;
    costumeLevelText_->text = Format("<size=22>{0}</size>/{1}", data.level, data.maxLevel);
    ShowSpriteAt(battleTypeIcon_, battleTypeIconSprites_, data.battleType);
    // The skills and the limit break count are copied into the callback, because data is only a
    // reference that the caller may drop after this returns.
    const auto fill = [skills = data.skills, breaks = data.limitbreakCount](CostumeSkillSpecPanel& row, int index) {
        row.SetData(skills[index], breaks);
    };
    skills_->FillWith<CostumeSkillSpecPanel>(this, fill);
    skills_->Show(data.skills.size());
}

// Kept apart from ShowCostume because each sheet works out its numbers differently, and because a
// later call may overwrite an earlier one.
void CostumeSheet::ShowStats(int hp, int atk, int spd) {
    hpText_->text = std::to_string(hp);
    atkText_->text = std::to_string(atk);
    spdText_->text = std::to_string(spd);
}

void CostumeSheet::Bind(Fields& f) {
    f("costumeIcon", costumeIcon_);
    f("charaLevelText", charaLevelText_);
    f("costumeName", costumeName_);
    f("costumeLevelText", costumeLevelText_);
    f("battleTypeIcon", battleTypeIcon_);
    f("battleTypeIconSprites", battleTypeIconSprites_);
    f("hpText", hpText_);
    f("atkText", atkText_);
    f("spdText", spdText_);
    f("skills", skills_);
}

void CostumeSingleStatusPanel::SetData(const Costume& data, int charaLevel) {
    ShowCostume(*data, charaLevel);
    ShowStats(data->hp, data->atk, data->spd);
    // At the top level nothing remains, whatever nextLevelExp holds; below it, a negative
    // difference is raised to 0. With exp 150 and nextLevelExp 200, 50 remain.
    const int remaining = data->level == data->maxLevel ? 0 : std::max(data->nextLevelExp - data->exp, 0);
    remainExpText_->text = Format("<size=12>あと</size> {0}", remaining);
    const int levelStart = CostumeUtil::GetRequireExp(data->levelGroupId, data->level);
    // The bar is full when nothing remains, so LevelProgress is only asked when exp is below
    // nextLevelExp and the span it measures has an end still ahead.
    expBar_->fillAmount = remaining > 0 ? LevelProgress(data->exp, levelStart, data->nextLevelExp) : 1;
    lbCountMarks_->Set(data->limitbreakCount, data->maxLimitbreakCount);
    extendCountMarks_->Set(data->extendCount, data->maxExtendCount);
    ShowSpriteAt(optRarityIcon_, optionRarityIconSprites_, data->optionRarity);
    // isRondom equal to 1 picks the lines that hold the values back; any other value shows the
    // options as learned or not yet learned.
    ShowOptionLines(*options_, data, data->isRondom == 1 ? UnrevealedOptionLine : OptionLine);
}

void CostumeSingleStatusPanel::SetMyData(const Costume& data, const OrsolResponse::UserChara& chara) {
    SetData(data, chara.level);
    // Must follow SetData, which has just written the unscaled stats: this overwrites HP and ATK
    // with scaled ones. SPD has no synchro rate and is written again unchanged.
    ShowStats(CostumeUtil::GetCostumeHp(data->hp, chara.hpSynchroRate),
              CostumeUtil::GetCostumeAtk(data->atk, chara.atkSynchroRate), data->spd);
}

void CostumeSingleStatusPanel::Bind(Fields& f) {
    // The base binds the fields that ShowCostume and ShowStats write to, so leaving this call out
    // would leave them unset.
    CostumeSheet::Bind(f);
    f("remainExpText", remainExpText_);
    f("expBar", expBar_);
    f("lbCountMarks", lbCountMarks_);
    f("extendCountMarks", extendCountMarks_);
    f("optRarityIcon", optRarityIcon_);
    f("optionRarityIconSprites", optionRarityIconSprites_);
    f("options", options_);
}

void CostumeOverallStatusPanel::SetData(const std::vector<int>& possessionIds, int charaLevel) {
    using namespace CostumeUtil;
    // The first id is the main costume. The list must not be empty, or at() throws before anything
    // is shown.
    const int main = possessionIds.at(0);
    const Options options = GetOptions(possessionIds);
    ShowCostume(*GetUserCostume(main), charaLevel);
    ShowStats(GetOverallHp(main, options), GetOverallAtk(main, options), GetOverallSpd(main, options));
    ShowOptions(GetOptionNames(options));
}

void CostumeOverallStatusPanel::SetData(const CostumeUtil::Costumes& userCostumeList,
                                        const OrsolResponse::UserChara& userChara) {
    using namespace CostumeUtil;
    // Here the records come from the caller instead of being looked up by id, and the totals are
    // built from the main record's stats and the member's synchro rates. The list must hold at
    // least the main costume, as front() has no check.
    const auto& main = *userCostumeList.front();
    const Options options = GetOptions(userCostumeList, main.elementId);
    ShowCostume(main, userChara.level);
    ShowStats(GetOverallHpN(userChara.hpSynchroRate, main.hp, options),
              GetOverallAtkN(userChara.atkSynchroRate, main.atk, options), GetOverallSpdN(main.spd, options));
    ShowOptions(GetOptionNames(options));
}

void CostumeOverallStatusPanel::SetData(const Costume& data, int charaLevel) {
    ShowCostume(*data, charaLevel);
    ShowStats(data->hp, data->atk, data->spd);
    // No group is involved, so the lines come straight from the record's own options, in their
    // order.
    std::vector<std::string> lines;
    for (const auto& option : data->options) lines.push_back(CostumeUtil::GetOptionName(option->type, option->value));
    ShowOptions(lines);
}

void CostumeOverallStatusPanel::ShowOptions(const std::vector<std::string>& lines) {
    for (const auto& line : lines) {
        // Each line adds a new clone to the grid and nothing removes old ones, so a second call
        // would append to the first. That fits a sheet that is filled once.
        const auto row = goOriginalOptText_->Clone(tContentGrid_);
        // The clone is switched on explicitly, so the template it is made from can stay hidden.
        row->SetActive(true);
        row->Find("Text")->Get<Text>()->text = line;
    }
}

void CostumeOverallStatusPanel::Bind(Fields& f) {
    CostumeSheet::Bind(f);
    f("tContentGrid", tContentGrid_);
    f("goOriginalOptText", goOriginalOptText_);
}

void CostumeSingleStatusSimplePanel::SetData(const Costume& costume, const Ref<OrsolResponse::UserChara>& chara) {
    // An empty record in place of a null costume lets the lines below read data without testing it
    // each time.
    const Costume data = costume ? costume : MakeRef<OrsolCostume>();
    nameText_->text = data->name;
    levelText_->text = Format("{0}/<size=16>{1}</size>", data->level, data->maxLevel);
    // Without a member, the overload that takes the whole costume is used in place of the one that
    // takes a synchro rate; ATK follows the same choice.
    hpText_->text = std::to_string(chara ? CostumeUtil::GetCostumeHp(data->hp, chara->hpSynchroRate)
                                         : CostumeUtil::GetCostumeHp(data));
    atkText_->text = std::to_string(chara ? CostumeUtil::GetCostumeAtk(data->atk, chara->atkSynchroRate)
                                          : CostumeUtil::GetCostumeAtk(data));
    spdText_->text = std::to_string(data->spd);
    lbCountMarks_->Set(data->limitbreakCount, data->maxLimitbreakCount);
    extendCountMarks_->Set(data->extendCount, data->maxExtendCount);
    ShowSkillIcons(*skills_, data->skills, data->limitbreakCount);
    // This panel is refilled for each selection, which is why the option list must go back to its
    // top each time.
    ShowOptionLines(*options_, data, OptionLine);
}

void CostumeSingleStatusSimplePanel::Bind(Fields& f) {
    f("nameText", nameText_);
    f("levelText", levelText_);
    f("hpText", hpText_);
    f("atkText", atkText_);
    f("spdText", spdText_);
    f("lbCountMarks", lbCountMarks_);
    f("extendCountMarks", extendCountMarks_);
    f("skills", skills_);
    f("options", options_);
    f("goParamGroup", goParamGroup_);
    f("goSkillGroup", goSkillGroup_);
    f("goSpace", goSpace_);
}
