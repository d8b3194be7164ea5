#pragma once

#include "app/picture_slot.h"
#include "kp/asset_pack_manager.h"

/// The game's pictures by id, each in a pack of its own that stays loaded until the next scene change.
///
///     AssetPackResources::GetItemIcon(item->iconId, icon_);  // a Handle<Image>: only its latest request is shown
///     AssetPackResources::GetItemIcon(item->iconId, {this, [this](Ref<engine::Sprite> sprite) { ... }});
namespace AssetPackResources {

ENGINE_ENUM(BannerType, Quest = 1, GachaGroup, Gacha, GachaInfo, Event, EventInfo, ExchangeShop, LoginBonus)

std::string GetBannerDirName();

/// Passes on the main object of a pack; nothing on failure.
template <class T>
Kp::AssetPackManager::Loaded TakeMainObject(Callback<Ref<T>> callback) {
    return {callback.GetOwner(),
            [callback](Ref<Kp::AssetPackManager::Result> result) { callback(result->LoadMainObject<T>()); }};
}
void LoadAsset(std::string_view path, const PictureTarget& target);

void GetItemIcon(int id, const PictureTarget& target);
void GetCostumeIconA(int id, const PictureTarget& target);
void GetCostumeIconB(int id, const PictureTarget& target);
void GetModelCostumeIcon(int id, const PictureTarget& target);
void GetCharaTutorialName(int charaId, const PictureTarget& target);
void GetCharaIcon(int id, bool silhouette, const PictureTarget& target);
void GetMemberFaceIcon(int id, const PictureTarget& target);
void GetUniqueIcon(int modelId, int textureId, const PictureTarget& target);
void GetCharaIconL(int id, const PictureTarget& target);
void GetMemberPanel(int id, bool owned, const PictureTarget& target);
void GetMemberName(int id, const PictureTarget& target);
void GetOrdinalPanel(int titleNumber, const PictureTarget& target);
void GetConditionIcon(int type, int element, const PictureTarget& target);
void GetBattleMemberIcon(int id, const PictureTarget& target);
void GetBattleMemberIconLarge(int id, const PictureTarget& target);
void GetBattleMemberIconFooter(int id, const PictureTarget& target);
void GetSkillIconSmall(int id, const PictureTarget& target);
void GetSkillIconLarge(int id, const PictureTarget& target);
void GetRaidBossIcon(int id, const PictureTarget& target);
void GetPoster(int groupId, int charaId, const PictureTarget& target);
void GetStageIcon(int id, const PictureTarget& target);
void GetBanner(std::string_view fileName, const PictureTarget& target);
void GetQuestIcon(int genreId, const PictureTarget& target);
void GetSdCharacterIcon(int id, const PictureTarget& target);
void GetVoteIcon(std::string_view fileName, const PictureTarget& target);
void GetMapBg(std::string_view name, const PictureTarget& target);
void GetBanner(BannerType type, int id, const PictureTarget& target);

/// For the enumerations of either battle.
template <class Type, class Element>
void GetConditionIcon(Type type, Element element, const PictureTarget& target) {
    GetConditionIcon(static_cast<int>(type), static_cast<int>(element), target);
}

/// `Layout` is the battle's asset type for a battlefield. No battle can do without it, so a failure offers a retry.
/// One from the cache calls back inside the call.
template <class Layout>
void GetBattlePosition(std::string_view background, int enemyCount, bool hasBoss, Callback<Ref<Layout>> callback) {
    Kp::AssetPackManager::Instance()->LoadIfAny(
        Format("BattlePositions/Bg{0}_{1}_{2}", background, enemyCount, hasBoss ? 1 : 0),
        TakeMainObject(std::move(callback)));
}

}  // namespace AssetPackResources
