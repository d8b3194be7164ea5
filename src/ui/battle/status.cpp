/*
 * Keeps the state of the members and enemies in a battle and updates it from responses.
 * InitFromResponse takes the lasting values and then calls UpdateFromResponse for those that
 * change during the battle. A null record marks the combatant as absent on initialisation, but
 * leaves everything as it was on an update. Members also request their pictures here and count the
 * loads still open.
 */
#include "ui/battle/status.h"

#include "app/asset_pack_resources.h"

namespace orsol::battle {
namespace {

// Gathers the separate fields so that skills can be handled by slot number. An entry is null where
// the member has no skill.
std::array<Ref<OrsolResponse::BattleSkill>, kSkillSlots> SkillsOf(const OrsolResponse::BattleMember& member) {
    return {member.skill0, member.skill1, member.skill2};
}

}  // namespace

float GaugeFill(int value, int maximum) {
    // Keeps a nearly empty gauge visible: 1 of 1000 gives 0.04 rather than 0.001, so only a value
    // of 0 or less looks empty. The test below also rules out a division by zero.
    constexpr float kLeastToSee = 0.04f;
    if (value <= 0 || maximum <= 0) return 0;
    return std::clamp(static_cast<float>(value) / static_cast<float>(maximum), kLeastToSee, 1.f);
}

void CombatantStatus::SetConditionFromResponse(const RefList<OrsolResponse::BattleCondition>& conditions) {
    // Null entries are dropped here, which lets IsApraxia dereference each condition without a
    // test.
    Conditions = conditions.Where([](const auto& condition) { return static_cast<bool>(condition); });
}

void CombatantStatus::ChangeHp(std::int64_t by) {
    // Adding in 64 bits keeps a large change from overflowing an int. With 100 left, a change of
    // -150 gives 0. The inner max is needed because std::clamp requires an upper bound that is not
    // below the lower one.
    CurHp = static_cast<int>(std::clamp<std::int64_t>(CurHp + by, 0, std::max(MaxHp, 0)));
}

void MemberStatus::InitFromResponse(int index, const Ref<OrsolResponse::BattleMember>& member) {
    // Set before the test for null, so an empty slot still knows its position.
    Index = index;
    IsExist = static_cast<bool>(member);
    if (!member) return;
    CharacterId = member->charaId;
    IconId = member->iconId;
    Element = member->element;
    Rarity = member->rarity;
    MaxHp = member->maxHp;
    Atk = member->baseAtk;
    const auto skills = SkillsOf(*member);
    // The skills are copied, so later updates change the turn in this object's own copy.
    for (int i = 0; i < kSkillSlots; ++i)
        if (skills[i]) Skills[i] = *skills[i];
    UpdateFromResponse(member);
}

void MemberStatus::UpdateFromResponse(const Ref<OrsolResponse::BattleMember>& member) {
    if (!member) return;
    const auto skills = SkillsOf(*member);
    // Only the turn is refreshed. A skill that was absent on initialisation is not added by an
    // update.
    for (int i = 0; i < kSkillSlots; ++i)
        if (skills[i] && Skills[i]) Skills[i]->turn = skills[i]->turn;
    CurHp = member->curHp;
    SetConditionFromResponse(member->conditions);
}

bool MemberStatus::IsApraxia() const {
    return std::ranges::any_of(Conditions, [](const auto& condition) {
        return condition->type == ConditionType::Palsy || condition->type == ConditionType::Sleep;
    });
}

void MemberStatus::LoadSprite() {
    if (!IsExist) return;
    // Each target raises the count when it is made and lowers it through its callback, so
    // loadSpriteCount_ tells how many pictures are still awaited.
    const auto counted = [this] {
        ++loadSpriteCount_;
        return PictureTarget(loads_, [this] { --loadSpriteCount_; });
    };
    GetMemberIcon(counted());
    GetMemberFooterIcon(counted());
    GetMemberLargeIcon(counted());
    for (int skill = 0; skill < kSkillSlots; ++skill) {
        GetSkillLargeIcon(skill, counted());
        GetSkillSmallIcon(skill, counted());
    }
}

void MemberStatus::GetMemberIcon(const PictureTarget& target) const {
    AssetPackResources::GetBattleMemberIcon(IconId, target);
}

void MemberStatus::GetMemberFooterIcon(const PictureTarget& target) const {
    AssetPackResources::GetBattleMemberIconFooter(IconId, target);
}

void MemberStatus::GetMemberLargeIcon(const PictureTarget& target) const {
    // This picture goes by the character, unlike the other two, which go by the icon id.
    AssetPackResources::GetBattleMemberIconLarge(CharacterId, target);
}

void MemberStatus::GetSkillSmallIcon(int skill, const PictureTarget& target) const {
    // An empty slot delivers null instead of loading, so the target counted by LoadSprite is still
    // answered. The call to at checks the index before the plain access.
    Skills.at(skill) ? AssetPackResources::GetSkillIconSmall(Skills[skill]->iconId, target) : target.deliver(nullptr);
}

void MemberStatus::GetSkillLargeIcon(int skill, const PictureTarget& target) const {
    Skills.at(skill) ? AssetPackResources::GetSkillIconLarge(Skills[skill]->iconId, target) : target.deliver(nullptr);
}

MemberStatusList BuildMemberStatuses(const RefList<OrsolResponse::BattleMember>& members) {
    // The list gets kMemberSlots entries however many members exist, so a position in it equals
    // the slot number. A null record yields an entry with IsExist false.
    MemberStatusList statuses;
    for (int slot = 0; slot < kMemberSlots; ++slot)
        statuses.emplace_back(MakeRef<MemberStatus>())->InitFromResponse(slot, RecordAt(members, slot));
    return statuses;
}

void EnemyStatus::InitFromResponse(const Ref<OrsolResponse::BattleEnemy>& enemy) {
    IsExist = static_cast<bool>(enemy);
    if (!enemy) return;
    Name = enemy->name;
    ModelId = enemy->modelId;
    TextureId = enemy->textureId;
    Element = enemy->element;
    MaxHp = enemy->maxHp;
    UpdateFromResponse(enemy);
}

// The maxima of charge and mode gauge are read anew each time, whereas MaxHp is set only on
// initialisation.
void EnemyStatus::UpdateFromResponse(const Ref<OrsolResponse::BattleEnemy>& enemy) {
    if (!enemy) return;
    CurHp = enemy->curHp;
    MaxCharge = enemy->maxCharge;
    CurCharge = enemy->curCharge;
    Mode = enemy->mode;
    MaxModeGauge = enemy->maxModeGauge;
    CurModeGauge = enemy->curModeGauge;
    SetConditionFromResponse(enemy->conditions);
}

}  // namespace orsol::battle
