/*
 * Fills the tiles and popups of a result screen from the records of a battle result. A static
 * Create makes the object from its layout, gives a popup its title and buttons, and ends with a
 * private Init that writes the record into the widgets tied to it in Bind. Apart from the exchange
 * popup, which is loaded by path, the layouts come from one scene registry; the sprites for
 * containers and rarities come from another. Both are reached through a static instance, so they
 * have to be in the scene before anything here that uses them is created.
 */
#include "ui/battle/result_dialogs.h"

#include "app/asset_pack_resources.h"
#include "ui/costume/costume_icon.h"
#include "ui/costume/reward_icon.h"

namespace orsol::battle::result {
namespace {

using Orsol::UI::BaseDialog;
using Orsol::UI::ButtonArgment;
using Reward = BattleResult::Reward;

// Shared by the reward tile and the supporter popup, so a change resizes the costume icon in both.
constexpr float kCostumeIconScale = 0.667f;

// The index stays signed and is compared with std::ssize, so a negative one fails the first test
// instead of turning into a huge unsigned number. With three sprites, 0 to 2 give a sprite, while
// -1 and 3 give null.
Ref<engine::Sprite> SpriteAt(const std::vector<Ref<engine::Sprite>>& sprites, int index) {
    return index >= 0 && index < std::ssize(sprites) ? sprites[index] : nullptr;
}

// Does the part of Create that is alike for the popups whose layouts are in the registry. The
// popup comes back with title and buttons but without content, so the caller still has to run Init
// on it.
template <class Popup>
Handle<Popup> MakePopup(const engine::Template& layout, const std::string& title,
                        const Orsol::UI::ButtonList& buttons) {
    const auto popup = BaseDialog::LoadTemplate(layout)->Get<Popup>();
    // The call has to name BaseDialog, because each popup class declares a static Create of its
    // own that hides the inherited one.
    popup->BaseDialog::Create(title, buttons);
    return popup;
}

/// Behind the parent's other children. `shown` is a reward or a supporter.
void AddCostumeIcon(const Handle<Node>& parent, const auto& shown) {
    const auto icon = CostumeIconA::Create(parent);
    // Being the first sibling is what puts the icon behind, so the container picture and the other
    // widgets of a reward tile stay visible over it.
    icon->GetNode().SetAsFirstSibling();
    icon->SetScale(kCostumeIconScale);
    // The parameter is generic, so both records work as long as they have iconId, rarity, element
    // and optionRarity under these names.
    icon->SetData(shown.iconId, int(shown.rarity), int(shown.element), shown.optionRarity, 0);
}

/// The types from gold to costumes have the same numbers in both enumerations.
void LoadPicture(const Reward& reward, const Handle<Image>& image) {
    // The cast goes by number alone. Renumbering either enumeration would load the wrong kind of
    // picture without a compile error.
    LoadRewardPicture(static_cast<Const::RewardType>(reward.type), reward.iconId, image);
}

// The arrow and the new value share the green colour, while the old value keeps the colour of the
// text. Change(10, 11, true) gives "10<color=#0f0>→11</color>", and with false it gives "10→11".
std::string Change(int before, int after, bool highlighted) {
    return Format(highlighted ? "{0}<color=#0f0>→{1}</color>" : "{0}→{1}", before, after);
}

}  // namespace

ENGINE_COMPONENT(BattleResultTemplates);
ENGINE_COMPONENT(BattleResultResources);
ENGINE_COMPONENT(RewardUnit);
ENGINE_COMPONENT(BattleRewardDialog);
ENGINE_COMPONENT(ExchangePartsDialog);
ENGINE_COMPONENT(EventItemUnit);
ENGINE_COMPONENT(EventItemDialog);
ENGINE_COMPONENT(RankUpDialog);
ENGINE_COMPONENT(SupporterDialog);
ENGINE_COMPONENT(MvpDialog);

// The strings are the names on the side of the scene data and are independent of the members. A
// member can be renamed freely, but a string has to change together with the data.
void BattleResultTemplates::Bind(Fields& f) {
    f("rewardUnit", rewardUnit_);
    f("mvpDialog", mvpDialog_);
    f("battleRewardDialog", battleRewardDialog_);
    f("eventItemDialog", eventItemDialog_);
    f("eventItemUnit", eventItemUnit_);
    f("rankUpDialog", rankUpDialog_);
    f("supporterDialog", supporterDialog_);
}

void BattleResultResources::Bind(Fields& f) {
    f("rewardContainerIcons", rewardContainerIcons_);
    f("rarityIcons", rarityIcons_);
}

// The index is used as it stands, without an offset, and goes through the range check of SpriteAt.
Ref<engine::Sprite> BattleResultResources::GetRewardContainerIcon(int containerIndex) {
    return SpriteAt(instance->rewardContainerIcons_, containerIndex);
}

// Turns the rarity into a position in a list that begins at N: N itself gives sprite 0 and the
// next value sprite 1. Lower values return null at once, and values past the end get null from
// SpriteAt.
Ref<engine::Sprite> BattleResultResources::GetRarityIcon(Const::Rarity rarity) {
    if (rarity < Const::Rarity::N) return nullptr;
    return SpriteAt(instance->rarityIcons_, int(rarity) - int(Const::Rarity::N));
}

void RewardUnit::Bind(Fields& f) {
    f("rewardIcon", rewardIcon_);
    f("containerIcon", containerIcon_);
    f("quantity", quantity_);
}

// Init writes through the handles of the component, so the layout has to be instantiated first.
// The caller then only has to give the finished tile a parent.
Handle<RewardUnit> RewardUnit::Create(const Reward& reward) {
    const auto tile = BattleResultTemplates::RewardUnit().Instantiate()->Get<RewardUnit>();
    tile->Init(reward);
    return tile;
}

void RewardUnit::Init(const Reward& reward) {
    if (reward.type == Reward::Type::Costume) {
        // A costume is drawn by an icon object of its own rather than by a picture, so the picture
        // slot is emptied and the icon becomes a child of the tile.
        PictureSlot::Clear(rewardIcon_);
        AddCostumeIcon(&GetNode(), reward);
    } else {
        LoadPicture(reward, rewardIcon_);
    }
    // The text is written for every type, but shown only for gems and items. Three of an item show
    // "3", while a costume shows no number.
    quantity_->text = std::to_string(reward.quantity);
    quantity_->SetActive(reward.type == Reward::Type::Gem || reward.type == Reward::Type::Item);
    PictureSlot::Set(containerIcon_, BattleResultResources::GetRewardContainerIcon(reward.index));
}

void BattleRewardDialog::Bind(Fields& f) {
    // The base class has fields of its own to bind. An override without this call would leave them
    // unbound.
    BaseDialog::Bind(f);
    f("icon", icon_);
    f("rarity", rarity_);
    f("message", message_);
}

Handle<BattleRewardDialog> BattleRewardDialog::Create(const std::string& title, const Reward& reward, Action okAction) {
    const auto popup = MakePopup<BattleRewardDialog>(BattleResultTemplates::BattleRewardDialog(), title,
                                                     {ButtonArgment::Ok(std::move(okAction))});
    popup->Init(reward);
    return popup;
}

void BattleRewardDialog::Init(const Reward& reward) {
    // Models and characters have loaders of their own and must be picked out before LoadPicture,
    // whose cast between the enumerations does not cover them.
    if (reward.type == Reward::Type::Model)
        AssetPackResources::GetModelCostumeIcon(reward.iconId, icon_);
    else if (reward.type == Reward::Type::Character)
        AssetPackResources::GetMemberFaceIcon(reward.iconId, icon_);
    else
        LoadPicture(reward, icon_);
    const bool isCostume = reward.type == Reward::Type::Costume;
    // The slot is set in either case: with the sprite of the rarity for a costume, and with null
    // for any other reward.
    PictureSlot::Set(rarity_, isCostume ? BattleResultResources::GetRarityIcon(reward.rarity) : nullptr);
    // Line breaks arrive as a marker, so "A[[BR]]B" is shown on two lines. A reward without a
    // message leaves the text of the layout in place.
    if (!reward.message.empty()) message_->text = engine::Replace(reward.message, "[[BR]]", "\n");
}

void ExchangePartsDialog::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f("itemIcon", itemIcon_);
    f("costumeIcon", costumeIcon_);
    f("rarityIcon", rarityIcon_);
    f("message", message_);
}

Handle<ExchangePartsDialog> ExchangePartsDialog::Create(const BattleResult::ExchangedParts& data) {
    // This layout is loaded by its path and needs no entry in BattleResultTemplates. Init still
    // takes the rarity sprite from BattleResultResources, so that registry must be there all the
    // same.
    const auto popup = LoadTemplate<ExchangePartsDialog>("Prefabs/Dialog/ExchangePartsDialog");
    popup->BaseDialog::Create("戦衣の星片自動交換", {ButtonArgment::Ok()});
    popup->Init(data);
    return popup;
}

void ExchangePartsDialog::Init(const BattleResult::ExchangedParts& data) {
    AssetPackResources::GetItemIcon(data.itemIconId, itemIcon_);
    AssetPackResources::GetCostumeIconA(data.costumeId, costumeIcon_);
    PictureSlot::Set(rarityIcon_, BattleResultResources::GetRarityIcon(data.rarity));
    // The item given up and its count come first, then the costume received and its count. The
    // order of the arguments has to follow the numbers in the text.
    message_->text = Format("「{0}」{1}個と\n「{2}」{3}個を交換しました", data.itemName, data.itemQuantity,
                            data.costumeName, data.costumeQuantity);
}

void EventItemUnit::Bind(Fields& f) {
    f("icon", icon_);
    f("quantity", quantity_);
}

Handle<EventItemUnit> EventItemUnit::Create(int iconId, int quantity, int additional) {
    const auto tile = BattleResultTemplates::EventItemUnit().Instantiate()->Get<EventItemUnit>();
    tile->Init(iconId, quantity, additional);
    return tile;
}

void EventItemUnit::Init(int iconId, int quantity, int additional) {
    AssetPackResources::GetItemIcon(iconId, icon_);
    // The extra amount is shown beside the quantity and not added to it: 10 with 3 extra reads
    // "10(+3)", and 10 with none reads "10".
    quantity_->text = additional < 1 ? std::to_string(quantity) : Format("{0}(+{1})", quantity, additional);
}

void EventItemDialog::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f("unitContents", unitContents_);
}

Handle<EventItemDialog> EventItemDialog::Create(const RefList<BattleResult::EventItem>& eventItems, Action okAction) {
    const auto popup = MakePopup<EventItemDialog>(BattleResultTemplates::EventItemDialog(), "獲得イベントアイテム",
                                                  {ButtonArgment::Ok(std::move(okAction))});
    popup->Init(eventItems);
    return popup;
}

void EventItemDialog::Init(const RefList<BattleResult::EventItem>& eventItems) {
    constexpr int kRowHeight = 96, kFrameHeight = 152;
    // Two tiles share a row, and an odd one takes a row of its own. Five items make (5 + 1) / 2 =
    // 3 rows and a window of 3 * 96 + 152 = 440 high; an empty list leaves only the 152 of the
    // frame.
    const int rows = (eventItems.size() + 1) / 2;
    window->SetHeight(static_cast<float>(rows * kRowHeight + kFrameHeight));
    for (const auto& item : eventItems)
        EventItemUnit::Create(item->iconId, item->quantity, item->additional)->GetNode().SetParent(unitContents_);
}

void RankUpDialog::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f("rank", rank_);
    f("stamina", stamina_);
    f("friend", friend_);
}

Handle<RankUpDialog> RankUpDialog::Create(const BattleResult::Status& before, const BattleResult::Status& after,
                                          Action okAction) {
    const auto popup =
        MakePopup<RankUpDialog>(BattleResultTemplates::RankUpDialog(), "", {ButtonArgment::Ok(std::move(okAction))});
    popup->Init(before, after);
    return popup;
}

void RankUpDialog::Init(const BattleResult::Status& before, const BattleResult::Status& after) {
    // The new rank is green without a comparison, because ResultScreen::ShowRankUp opens this
    // popup only after a rise. The other two lines turn green only if their value grew.
    rank_->text = Change(before.rank, after.rank, true);
    stamina_->text = Change(before.ap, after.ap, before.ap < after.ap);
    friend_->text = Change(before.friend_, after.friend_, before.friend_ < after.friend_);
}

void SupporterDialog::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f("iconRoot", iconRoot_);
    f("rank", rank_);
    f("userName", name_);
    f("lastPlay", lastPlay_);
}

Handle<SupporterDialog> SupporterDialog::Create(const BattleResult::Supporter& supporter, Action okAction,
                                                Action cancelAction) {
    // ResultScreen::OfferFriendship recognises the accepting button by its type Other. With
    // another type here, that step would no longer send the request.
    const auto popup = MakePopup<SupporterDialog>(
        BattleResultTemplates::SupporterDialog(), "トモダチ申請",
        {ButtonArgment::Cancel(std::move(cancelAction)),
         ButtonArgment::Of(Orsol::UI::ButtonType::Other, std::move(okAction), "トモダチ申請")});
    popup->Init(supporter);
    return popup;
}

void SupporterDialog::Init(const BattleResult::Supporter& supporter) {
    // The icon goes under a node meant for it, so being first among the siblings matters only
    // within that node.
    AddCostumeIcon(iconRoot_, supporter);
    rank_->text = Format("RANK {0}", supporter.rank);
    name_->text = supporter.name;
    lastPlay_->text = Format("最終プレイ：{0}", supporter.lastPlay);
}

void MvpDialog::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f("host", host_);
    f("mvp", mvp_);
    f("qmvp", qmvp_);
}

Handle<MvpDialog> MvpDialog::Create(const BattleResult::Mvp& mvp, Action okAction) {
    const auto popup =
        MakePopup<MvpDialog>(BattleResultTemplates::MvpDialog(), "MVP", {ButtonArgment::Ok(std::move(okAction))});
    popup->Init(mvp);
    return popup;
}

// Only pairs each plate with its part of the record; how a player is displayed is left to the
// plate.
void MvpDialog::Init(const BattleResult::Mvp& mvp) {
    host_.Show(mvp.host);
    mvp_.Show(mvp.mvp);
    qmvp_.Show(mvp.qmvp);
}

}  // namespace orsol::battle::result
