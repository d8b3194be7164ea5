#pragma once

#include "data/costume_util.h"
#include "ui/costume/costume_icon.h"
#include "ui/costume/icons.h"

class PagedList;

/// The sheets that describe a costume. They never change the records that they are given.

/// A row of sockets, the first few of them lit: a costume's limit breaks or awakenings.
class CountMarks : public Component {
public:
    void Set(int count, int maxCount);
    /// Makes the marks from `first` up to but not including `end` throb in that colour.
    void Highlight(int first, int end, engine::Color color);
    void Bind(Fields& f) override;

private:
    std::vector<Handle<engine::Image>> sockets_, marks_;
    /// Shown when the maximum is 0.
    Handle<Node> goNone_;
};

/// One skill of a sheet.
class CostumeSkillSpecPanel : public Component {
public:
    /// Does nothing for an absent skill.
    void SetData(const Ref<OrsolResponse::Skill>& skill, int costumeLimitbreakCount);
    void TextColorChange(engine::Color color);
    void Bind(Fields& f) override;

private:
    Handle<SkillIcon> skillIcon_;
    Handle<engine::Text> skillName_, description_, recast_, duration_, lockText_;
    engine::Color lockedColor_;
};

/// What the two sheets of the details window share. A sheet is hidden until it is filled, which happens once.
class CostumeSheet : public Component {
public:
    void ChangeCostumeIconLockStat(const CostumeUtil::Costume& data) { costumeIcon_->UpdateLockInfo(data->lockFlag); }
    void Bind(Fields& f) override;

protected:
    void ShowCostume(const OrsolResponse::UserCostume& data, int charaLevel);
    void ShowStats(int hp, int atk, int spd);

private:
    Handle<CostumeIconA> costumeIcon_;
    Handle<engine::Text> charaLevelText_, costumeName_, costumeLevelText_, hpText_, atkText_, spdText_;
    Handle<engine::Image> battleTypeIcon_;
    std::vector<Ref<engine::Sprite>> battleTypeIconSprites_;
    Handle<PagedList> skills_;
};

/// The full sheet of one costume.
class CostumeSingleStatusPanel : public CostumeSheet {
public:
    /// With the stats as the record has them.
    void SetData(const CostumeUtil::Costume& data, int charaLevel);
    /// With HP and ATK scaled by the synchro rates of that member, who may be another player's.
    void SetMyData(const CostumeUtil::Costume& data, const OrsolResponse::UserChara& chara);
    /// A preview reads like an owned costume.
    void SetPowerupData(const CostumeUtil::Costume& data, const OrsolResponse::UserChara& chara) {
        SetMyData(data, chara);
    }
    void Bind(Fields& f) override;

private:
    Handle<engine::Text> remainExpText_;
    Handle<engine::Image> expBar_, optRarityIcon_;
    Handle<CountMarks> lbCountMarks_, extendCountMarks_;
    Handle<PagedList> options_;
    std::vector<Ref<engine::Sprite>> optionRarityIconSprites_;
};

/// The sheet of a group: its main costume, which comes first, under the options of all.
class CostumeOverallStatusPanel : public CostumeSheet {
public:
    void SetData(const std::vector<int>& possessionIds, int charaLevel);
    /// Another player's group.
    void SetData(const CostumeUtil::Costumes& userCostumeList, const OrsolResponse::UserChara& userChara);
    /// One costume, with the stats as the record has them.
    void SetData(const CostumeUtil::Costume& data, int charaLevel);
    void Bind(Fields& f) override;

private:
    void ShowOptions(const std::vector<std::string>& lines);

    Handle<Node> tContentGrid_, goOriginalOptText_;
};

/// The compact sheet, which is refilled whenever the selection changes.
class CostumeSingleStatusSimplePanel : public Component {
public:
    /// An absent costume shows as an empty record. HP and ATK are scaled by that member, or else by the player's own.
    void SetData(const CostumeUtil::Costume& costume, const Ref<OrsolResponse::UserChara>& chara = nullptr);
    void HideParamGroup() { goParamGroup_->SetActive(false); }
    void HideSkillGroup() { goSkillGroup_->SetActive(false); }
    void EnableSpace() { goSpace_->SetActive(true); }
    void Bind(Fields& f) override;

private:
    Handle<engine::Text> nameText_, levelText_, hpText_, atkText_, spdText_;
    Handle<CountMarks> lbCountMarks_, extendCountMarks_;
    Handle<PagedList> skills_, options_;
    Handle<Node> goParamGroup_, goSkillGroup_, goSpace_;
};

/// Shows an icon for each skill, locked until the costume has the limit breaks for it.
void ShowSkillIcons(PagedList& icons, const RefList<OrsolResponse::Skill>& skills, int limitbreakCount);
