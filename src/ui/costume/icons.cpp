/*
 * Fills the small icons for items, members, skills and ranking places, and holds the picture
 * helpers they share. SetData or SetIcon stores what the icon stands for and asks
 * AssetPackResources for its picture, which may arrive later. The tappable icons listen through
 * OnTap and look up their callback only when a tap comes, so refilling an icon or assigning its
 * callback later needs no new listener.
 */
#include "ui/costume/icons.h"

#include "app/asset_pack_resources.h"
#include "ui/widgets/triggers.h"

ENGINE_COMPONENT(ItemIcon);
ENGINE_COMPONENT(ItemInfoPanel);
ENGINE_COMPONENT(CharaIcon);
ENGINE_COMPONENT(StoryMemberIcon);
ENGINE_COMPONENT(SkillIcon);
ENGINE_COMPONENT(RankIcon);

namespace {

constexpr int kMedalPlaces = 3;

template <class F>
void OnTap(Component& icon, F listener) {
    // The icon is registered along with the listener, which captures it by raw pointer.
    icon.GetNode().GetOrAdd<ObservableTapTrigger>()->OnTapAsObservable().Add({&icon, listener});
}

}  // namespace

void ShowSpriteAt(const Handle<Image>& image, const std::vector<Ref<Sprite>>& sprites, int index) {
    // A negative index becomes a huge unsigned value, so the one comparison below rejects both
    // ends of the range.
    const auto at = static_cast<std::size_t>(index);
    image->sprite = at < sprites.size() ? sprites[at] : nullptr;
    image->SetEnabled(static_cast<bool>(image->sprite));
}

void PlaceCursor(const Handle<Node>& cursor, const Handle<Node>& on) {
    cursor->SetParent(on);
    cursor->GetRect().SetAnchoredPosition({0, 0});
}

PictureCallback ReplacePicture(const Handle<Image>& image) {
    // Acts only when the load failed, which arrives as a null sprite. The old picture would
    // otherwise stay up under KeepOld and pass for the new one.
    const PictureCallback dropStale{image, [image](const Ref<Sprite>& sprite) {
                                        if (!sprite) PictureSlot::Clear(image);
                                    }};
    return PictureSlot::Request(image, dropStale, PictureSlot::Meanwhile::KeepOld);
}

Handle<ItemIcon> ItemIcon::Create(const Handle<Node>& parent) {
    return LoadTemplate()->Instantiate(parent)->Get<ItemIcon>();
}

void ItemIcon::SetData(int itemId, int icon, int count, IconTapDelegate clickedAction) {
    itemId_ = itemId;
    count_ = count;
    onTapped_ = std::move(clickedAction);
    AssetPackResources::GetItemIcon(icon, iconImage_);
    possessionCountText_->text = countText_->text = std::to_string(count);
    // An icon that reports nothing leaves its taps to the plate that it lies on.
    if (onTapped_ && !std::exchange(listening_, true)) OnTap(*this, [this] { onTapped_(this); });
}

void ItemIcon::Bind(Fields& f) {
    f("iconImage", iconImage_);
    f("possessionCountText", possessionCountText_);
    f("countText", countText_);
    f("goFavoriteMark", goFavoriteMark_);
}

void ItemInfoPanel::SetData(int iconId, std::string name, std::string description) {
    AssetPackResources::GetItemIcon(iconId, ReplacePicture(icon_));
    name_->text = std::move(name);
    description_->text = std::move(description);
}

void ItemInfoPanel::Bind(Fields& f) {
    f("icon", icon_);
    f("itemName", name_);
    f("description", description_);
}

Handle<CharaIcon> CharaIcon::Create(const Handle<Node>& parent) {
    return LoadTemplate()->Instantiate(parent)->Get<CharaIcon>();
}

void CharaIcon::SetData(int charaId, bool isShowSilhouette, bool isShowBadge) {
    // Added on the first fill only, since SetData may run again with another member.
    if (!std::exchange(listening_, true)) OnTap(*this, [this] { onTapped(this); });
    charaId_ = charaId;
    // The badge waits for the picture so that a refilled icon does not show the new member's badge
    // on the old face.
    const PictureCallback showBadge{this, [this, isShowBadge] { goBadge_->SetActive(isShowBadge); }};
    AssetPackResources::GetCharaIcon(charaId, isShowSilhouette, PictureSlot::Request(icon_, showBadge));
}

void CharaIcon::Bind(Fields& f) {
    f("icon", icon_);
    f("goBadge", goBadge_);
}

void StoryMemberIcon::OnCreate() {
    OnTap(*this, [this] { tapAction(GetNode(), memberId_); });
}

void StoryMemberIcon::SetData(int memberId, int isPossession) {
    memberId_ = memberId;
    AssetPackResources::GetCharaIcon(memberId, isPossession == 0, iconImage_);
}

void StoryMemberIcon::Bind(Fields& f) { f("iconImage", iconImage_); }

void SkillIcon::SetIcon(int id, int /*level*/, bool isAvailable) {
    if (id == 0) return PictureSlot::Clear(icon_);
    AssetPackResources::GetSkillIconLarge(id, ReplacePicture(icon_));
    // The mark is optional in the layout, so the handle may be empty.
    if (goLockMark_) goLockMark_->SetActive(!isAvailable);
}

void SkillIcon::Bind(Fields& f) {
    f("icon", icon_);
    f.Optional("goLockMark", goLockMark_);
}

Handle<RankIcon> RankIcon::CreateFromTemplate(const Handle<Node>& parent) {
    return LoadTemplate()->Instantiate(parent)->Get<RankIcon>();
}

void RankIcon::SetData(int rank) {
    const bool numbered = rank > kMedalPlaces;
    // Ranks 1 to 3 take sprites 0 to 2, and later ones take the last sprite, the plate. Rank 0 or
    // below gives index -1, for which ShowSpriteAt hides the image.
    ShowSpriteAt(icon_, icons_, (numbered ? static_cast<int>(icons_.size()) : std::max(rank, 0)) - 1);
    rankNo_->SetActive(numbered);
    rankNo_->text = std::to_string(rank);
}

void RankIcon::Bind(Fields& f) {
    f("icon", icon_);
    f("icons", icons_);
    f("rankNo", rankNo_);
}
