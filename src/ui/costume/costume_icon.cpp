/*
 * Draws the costume icons: picture, rarity, element, the frame for options, marks and one line of
 * text. The base SetData keeps the records, works out the values that ShowParam prints and hooks
 * up the taps; the derived SetData then calls ShowKind for the pictures. An icon can be filled
 * again with another costume, so much of the code guards against handlers added twice and
 * leftovers of the previous one. ModelCostumeIcon has a picture and a click action of its own and
 * goes through none of these steps.
 */
#include "ui/costume/costume_icon.h"

#include "app/asset_pack_resources.h"
#include "data/costume_util.h"
#include "ui/costume/icons.h"
#include "ui/widgets/triggers.h"

ENGINE_COMPONENT(CostumeIconA);
ENGINE_COMPONENT(CostumeIconALite);
ENGINE_COMPONENT(ModelCostumeIcon);

void BaseCostumeIcon::SetData(Chara chara, Costume costume, bool isCalculated) {
    userChara_ = std::move(chara);
    userCostume_ = std::move(costume);
    // The costume must not be null. The character may be null as long as `isCalculated` is true,
    // since its rates are then left unread.
    const auto& record = *userCostume_;
    if (optRarityFrame_) {
        ShowSpriteAt(optRarityFrame_, optRarityFrameSprites_, record.optionRarity);
        // Comes after the sprite is chosen, because ShowOption keeps the frame off while it has
        // none.
        ShowOption(record.isRondom == 0);
    }
    hp_ = isCalculated ? record.hp : CostumeUtil::GetCostumeHp(record.hp, userChara_->hpSynchroRate);
    atk_ = isCalculated ? record.atk : CostumeUtil::GetCostumeAtk(record.atk, userChara_->atkSynchroRate);
    spd_ = record.spd;

    // Handlers are added on the first call only, or an icon filled twice would answer a tap twice.
    // They read the members at the time of the tap and so pass on the latest records.
    if (std::exchange(listening_, true)) return;
    const auto trigger = GetNode().GetOrAdd<ObservableTapTrigger>();
    trigger->OnTapAsObservable().Add({this, [this] { onTapped(userChara_, userCostume_); }});
    // Decided once, on the first call: a long press handler that is set after it is not hooked up.
    // `onTapped` may still be set later.
    if (onLongTapped)
        trigger->OnLongPointerDownAsObservable().Add({this, [this] { onLongTapped(userChara_, userCostume_); }});
}

void BaseCostumeIcon::ShowKind(int costumeId, int rarity, int element, bool keepOldPicture) {
    // The request is skipped only if the same costume's picture is in place and nothing is
    // loading. The id alone would not do, since it is stored below before the picture has arrived.
    const bool hasPicture = costumeId == pictureId_ && costume_->sprite && !PictureSlot::IsLoading(costume_);
    pictureId_ = costumeId;
    if (!hasPicture)
        AssetPackResources::GetCostumeIconA(costumeId,
                                            keepOldPicture ? ReplacePicture(costume_) : PictureSlot::Request(costume_));
    // Rarities and elements count from 1, sprites from 0: rarity 3 takes sprite 2. Zero and
    // negative values all end up as -1, which is no sprite's index.
    ShowSpriteAt(rarity_, swapRarity_, std::max(rarity, 0) - 1);
    ShowSpriteAt(element_, elementSprites_, std::max(element, 0) - 1);
}

void BaseCostumeIcon::ShowParam(ShowParamType type, float scale) {
    if (!paramText_) return;
    const auto line = [&]() -> std::string {
        switch (type) {
            case ShowParamType::HP:
                return Format("<color=#1FFF01FF>HP</color> {0}", hp_);
            case ShowParamType::ATK:
                return Format("<color=#1FFF01FF>ATK</color> {0}", atk_);
            case ShowParamType::SPD:
                return Format("<color=#1FFF01FF>SPD</color> {0}", spd_);
            case ShowParamType::TotalPower:
                return Format("<color=#1FFF01FF>総合</color> {0}", CostumeUtil::TotalPower(hp_, atk_));
            // These kinds have no value of their own to print, so they show the level.
            case ShowParamType::Level:
            case ShowParamType::Element:
            case ShowParamType::Chara:
            case ShowParamType::ObtainOrder:
                return Format("<color=#1FFF01FF>Lv.</color>{0}", userCostume_ ? userCostume_->level : 0);
            case ShowParamType::Rarity: {
                // The cast turns a negative rarity into a huge number, so the one comparison below
                // rejects both ends of the range.
                const auto rarity = static_cast<std::size_t>(userCostume_ ? userCostume_->rarity : 0);
                return rarity < Const::RarityNames.size() ? Const::RarityNames[rarity] : "";
            }
            default:
                // An empty line, as for `None`, also hides the plate at the end of this method.
                return "";
        }
    };
    paramText_->text = line();
    // The plate grows only in height, for it already spans the icon.
    const auto plate = paramText_->GetNode().Parent();
    plate->SetLocalScale({1, scale, 1});
    // The text sits under the plate and inherits its height. With a scale of 1.5 the plate gives
    // 1.5 in height and the text adds 1.5 in width, so the letters keep their proportions.
    paramText_->GetNode().SetLocalScale({scale, 1, 1});
    plate->SetActive(!paramText_->text.empty());
}

void BaseCostumeIcon::SetSelectedMark(bool enable) {
    if (goSelectedMark_) goSelectedMark_->SetActive(enable);
}

void BaseCostumeIcon::ShowOption(bool enable) {
    if (optRarityFrame_) optRarityFrame_->SetEnabled(enable && optRarityFrame_->sprite);
}

void BaseCostumeIcon::ShowCursor(const Handle<Node>& cursor) {
    if (goCursorPosition_) PlaceCursor(cursor, goCursorPosition_);
}

void BaseCostumeIcon::RevertColor() { Tint({}); }

void BaseCostumeIcon::GrayColor() { Tint(grayColor_); }

void BaseCostumeIcon::Tint(engine::Color color) {
    const auto lockMark = goLockMark_ ? goLockMark_->Get<Image>() : nullptr;
    // The list includes images that a layout may lack, hence the check on each.
    for (const auto& image : {costume_, rarity_, element_, optRarityFrame_, lockMark})
        if (image) image->color = color;
}

bool BaseCostumeIcon::IsCompleteLimitbreak() const {
    return userCostume_ && CostumeUtil::IsCompleteLimitbreak(userCostume_);
}

void BaseCostumeIcon::Bind(Fields& f) {
    f("costume", costume_);
    f("rarity", rarity_);
    f("element", element_);
    f.Optional("goLockMark", goLockMark_);
    f.Optional("paramText", paramText_);
    f.Optional("goCursorPosition", goCursorPosition_);
    f.Optional("goSelectedMark", goSelectedMark_);
    f.Optional("optRarityFrame", optRarityFrame_);
    f("swapRarity", swapRarity_);
    f("elementSprites", elementSprites_);
    f("optRarityFrameSprites", optRarityFrameSprites_);
    f("grayColor", grayColor_);
}

Handle<CostumeIconA> CostumeIconA::Create(const Handle<Node>& parent) {
    return LoadTemplate()->Instantiate(parent)->Get<CostumeIconA>();
}

Handle<CostumeIconA> CostumeIconA::GetCostumeIcon(Chara chara, Costume costume, const Handle<Node>& parent) {
    const auto icon = Create(parent);
    icon->SetData(std::move(chara), std::move(costume));
    return icon;
}

void CostumeIconA::SetData(Chara chara, Costume costume, bool isCalculated) {
    // The costume is copied here and not moved, because the lines below still read it.
    BaseCostumeIcon::SetData(std::move(chara), costume, isCalculated);
    // `costumeData_` still belongs to the previous call at this point. The old picture is
    // therefore kept just for an icon that was already showing a user's costume, not for a fresh
    // one or one last filled from bare ids.
    ShowKind(costume->costumeId, costume->rarity, costume->elementId, static_cast<bool>(costumeData_));
    costumeData_ = costume;
    ShowInDeckMark(false);
    UpdateLockInfo(costume->lockFlag);
    // Hides the text until ShowParam is called again, so a caller has to pick its value after
    // SetData, as CostumeGroupRow::ShowSlot does.
    ShowParam(ShowParamType::None);
}

void CostumeIconA::SetData(int id, int rarityId, int element, int optRarity, int lockFlag) {
    // Bare ids are wrapped in a record that is otherwise blank, so that the base class can treat
    // them like a user's costume. The blank character serves its synchro rates in the same way.
    const auto kind = MakeRef<OrsolResponse::UserCostume>();
    kind->costumeId = id;
    kind->rarity = rarityId;
    kind->elementId = element;
    kind->optionRarity = optRarity;
    BaseCostumeIcon::SetData(MakeRef<OrsolResponse::UserChara>(), kind);
    ShowKind(id, rarityId, element);
    // Must come before UpdateLockInfo: on an icon that is filled again, the flag would otherwise
    // be written into the previous costume's record.
    costumeData_ = nullptr;
    ShowInDeckMark(false);
    UpdateLockInfo(lockFlag);
}

void CostumeIconA::UpdateLockInfo(int lockFlag) {
    goLockMark_->SetActive(lockFlag == 1);
    // The flag also goes into the record that SetData was given, so that mark and data stay in
    // step. An icon made from bare ids has no such record.
    if (costumeData_) costumeData_->lockFlag = lockFlag;
}

void CostumeIconA::ShowRareMedal(bool isShow) {
    rareMedalText_->text = Format("＋{0}", costumeData_ ? costumeData_->medal : 0);
    rareMedalText_->GetNode().Parent()->SetActive(isShow);
}

void CostumeIconA::ShowGuide(LabelId label, bool isShow) {
    for (std::size_t i = 0; i < guideLabels_.size(); ++i)
        guideLabels_[i]->SetActive(isShow && i == static_cast<std::size_t>(label));
}

void CostumeIconA::Bind(Fields& f) {
    BaseCostumeIcon::Bind(f);
    f("rareMedalText", rareMedalText_);
    f("goNewMark", goNewMark_);
    f("guideLabels", guideLabels_);
}

Handle<CostumeIconALite> CostumeIconALite::GetCostumeIcon(Chara chara, Costume costume, const Handle<Node>& parent) {
    const auto icon = LoadTemplate()->Instantiate(parent)->Get<CostumeIconALite>();
    icon->SetData(std::move(chara), std::move(costume));
    return icon;
}

Handle<CostumeIconALite> CostumeIconALite::GetCostumeIcon(int id, int rarityId, int elementId,
                                                          const Handle<Node>& parent) {
    const auto icon = LoadTemplate()->Instantiate(parent)->Get<CostumeIconALite>();
    icon->SetData(id, rarityId, elementId);
    return icon;
}

void CostumeIconALite::SetData(Chara chara, Costume costume, bool isCalculated) {
    BaseCostumeIcon::SetData(std::move(chara), costume, isCalculated);
    ShowKind(costume->costumeId, costume->rarity, costume->elementId);
}

Handle<ModelCostumeIcon> ModelCostumeIcon::GetCostumeIcon(int costumeId, ClickAction clickedAction, int iconId,
                                                          const Handle<Node>& parent) {
    const auto icon = LoadTemplate()->Instantiate(parent)->Get<ModelCostumeIcon>();
    icon->SetData(costumeId, std::move(clickedAction), iconId);
    return icon;
}

void ModelCostumeIcon::SetData(int costumeId, ClickAction clickedAction, int iconId) {
    costumeId_ = costumeId;
    clickedAction_ = std::move(clickedAction);
    AssetPackResources::GetModelCostumeIcon(iconId, ReplacePicture(iconImage_));
    // Without an action no button is added and `listening_` stays false, so a later call that
    // brings an action can still hook it up. After that the handler is not added again.
    if (clickedAction_ && !std::exchange(listening_, true))
        GetNode().GetOrAdd<Button>()->onClick.Add({this, &ModelCostumeIcon::OnClicked});
}

void ModelCostumeIcon::ShowCursor(const Handle<Node>& cursor) { PlaceCursor(cursor, GetNode()); }

void ModelCostumeIcon::Bind(Fields& f) {
    f("iconImage", iconImage_);
    f("goWearingMark", goWearingMark_);
}
