/*
 * Turns ids, flags and names into pack paths and requests each pack for a picture target. The
 * getters differ only in folder, file prefix and digit padding. They all end in `LoadAsset`, some
 * by way of another getter, and it wraps the target's callback so that it receives the pack's main
 * object. Nothing is kept here between calls. The paths must match the pack names to the
 * character, padding included.
 */
#include "app/asset_pack_resources.h"

#include "engine/ui/sprite.h"

namespace AssetPackResources {

// A folder name inside the pack path, shared by both `GetBanner` overloads.
std::string GetBannerDirName() { return "GP_IOS"; }

// The one way from this file to the pack manager. `TakeMainObject` also passes on the callback's
// owner along with the callback itself.
void LoadAsset(std::string_view path, const PictureTarget& target) {
    Kp::AssetPackManager::Instance()->Load(path, TakeMainObject(target.deliver));
}

// Pads to three digits: 7 asks for "ItemIcon/icon_item_007", while 1234 keeps all four of its
// digits.
void GetItemIcon(int id, const PictureTarget& target) { LoadAsset(Format("ItemIcon/icon_item_{0:D3}", id), target); }

void GetCostumeIconA(int id, const PictureTarget& target) {
    LoadAsset(Format("CostumeIconL/icon_costume_{0:D2}", id), target);
}

void GetCostumeIconB(int id, const PictureTarget& target) {
    LoadAsset(Format("CostumeIconS/icon_costume_S_{0:D2}", id), target);
}

// Not padded, unlike the two costume icons above: 7 gives "icon_model_costume_7", not "_07".
void GetModelCostumeIcon(int id, const PictureTarget& target) {
    LoadAsset(Format("ModelCostumeIcon/icon_model_costume_{0}", id), target);
}

void GetCharaTutorialName(int charaId, const PictureTarget& target) {
    LoadAsset(Format("Tutorial/CharaName/startselect_name{0:D2}", charaId), target);
}

// The silhouette is a separate pack with a suffix: 3 gives "icon_face_03", or "icon_face_03_off"
// when `silhouette` is set.
void GetCharaIcon(int id, bool silhouette, const PictureTarget& target) {
    LoadAsset(Format("CharaIcon/icon_face_{0:D2}{1}", id, silhouette ? "_off" : ""), target);
}

void GetMemberFaceIcon(int id, const PictureTarget& target) { GetCharaIcon(id, false, target); }

void GetUniqueIcon(int modelId, int textureId, const PictureTarget& target) {
    LoadAsset(Format("UniqueIcon/enemy_{0}_{1}", modelId, textureId), target);
}

void GetCharaIconL(int id, const PictureTarget& target) {
    LoadAsset(Format("CharaIconL/icon_face_L_{0:D2}", id), target);
}

// The suffix marks the panel that is not owned, so the flag works the other way round from
// `GetCharaIcon`: 5 with `owned` false gives "ui_member_chara_05_off".
void GetMemberPanel(int id, bool owned, const PictureTarget& target) {
    LoadAsset(Format("MemberPanel/ui_member_chara_{0:D2}{1}", id, owned ? "" : "_off"), target);
}

void GetMemberName(int id, const PictureTarget& target) {
    LoadAsset(Format("MemberPanel/ui_member_name{0:D2}", id), target);
}

void GetOrdinalPanel(int titleNumber, const PictureTarget& target) {
    LoadAsset(Format("MemberPanel/ui_member_title{0}", titleNumber), target);
}

// The template in the header casts its enumerations and lands here. With two ints this plain
// function is preferred to the template, so the template does not call itself.
void GetConditionIcon(int type, int element, const PictureTarget& target) {
    LoadAsset(Format("Conditions/cond_{0}_{1}", type, element), target);
}

void GetBattleMemberIcon(int id, const PictureTarget& target) {
    LoadAsset(Format("BattleMembers/battle_member_{0:D2}", id), target);
}

void GetBattleMemberIconLarge(int id, const PictureTarget& target) {
    LoadAsset(Format("BattleMembersL/battle_member_L_{0:D2}", id), target);
}

void GetBattleMemberIconFooter(int id, const PictureTarget& target) {
    LoadAsset(Format("BattleMembersFooter/battle_member_M_{0:D2}", id), target);
}

void GetSkillIconSmall(int id, const PictureTarget& target) {
    LoadAsset(Format("SkillIconS/skill_S_{0:D3}", id), target);
}

// The large icon's number is bare where the small one's has three digits: 12 gives "skill_12" here
// and "skill_S_012" there.
void GetSkillIconLarge(int id, const PictureTarget& target) { LoadAsset(Format("SkillIconL/skill_{0}", id), target); }

void GetRaidBossIcon(int id, const PictureTarget& target) {
    LoadAsset(Format("RaidBossIcon/raid_g_{0:D4}", id), target);
}

void GetPoster(int groupId, int charaId, const PictureTarget& target) {
    LoadAsset(Format("Prefab/Prefab10040_Texture/{0}_{1}", groupId, charaId), target);
}

void GetStageIcon(int id, const PictureTarget& target) { LoadAsset(Format("StageIcon/stageicon_{0}", id), target); }

// Takes the bare file name and adds the folders; the overload by type also comes through here.
void GetBanner(std::string_view fileName, const PictureTarget& target) {
    LoadAsset(Format("Banners/{0}/{1}", GetBannerDirName(), fileName), target);
}

void GetQuestIcon(int genreId, const PictureTarget& target) {
    LoadAsset(Format("QuestIcon/quest_genre_{0}", genreId), target);
}

void GetSdCharacterIcon(int id, const PictureTarget& target) {
    LoadAsset(Format("MapCharaIcon/sd_c_{0:D2}", id), target);
}

void GetVoteIcon(std::string_view fileName, const PictureTarget& target) {
    LoadAsset(Format("VoteIcon/{0}", fileName), target);
}

void GetMapBg(std::string_view name, const PictureTarget& target) { LoadAsset(Format("MapBg/{0}", name), target); }

// The prefixes stand in the order of `BannerType`, so a new type needs its prefix at the same
// place. `Gacha` with id 12 has index 2 and gives "Banners/GP_IOS/lot_12".
void GetBanner(BannerType type, int id, const PictureTarget& target) {
    static constexpr std::array kPrefixes{"quest", "lot_group",  "lot",      "lot_info",
                                          "event", "event_info", "exchange", "loginbonus"};
    // The types count from 1. A value of 0 wraps round to the largest index, so the one comparison
    // below catches it as well as values above 8.
    const auto index = static_cast<std::size_t>(type) - 1;
    if (index < kPrefixes.size())
        GetBanner(Format("{0}_{1}", kPrefixes[index], id), target);
    else
        LoadAsset("", target);
}

}  // namespace AssetPackResources
