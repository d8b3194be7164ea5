/*
 * Lists received rewards, one row each, cloned from a template and appended in the order of the
 * calls: costumes, items, gems, friend medals, gold, then outfits. Costume rows build their icon
 * at once from the records. The other rows show their text first and get their picture through a
 * callback when the sprite is delivered.
 */
#include "ui/popups/gacha_gift_window.h"

#include "app/asset_pack_resources.h"
#include "data/chara_util.h"
#include "data/const.h"

ENGINE_COMPONENT(FreeGiftPlate);
ENGINE_COMPONENT(GachaGiftWindow);

namespace {

// Pairs the row with the function that fills it. The lambda holds its own copy of the handle,
// because the sprite may arrive after the caller's reference is gone.
PictureCallback PictureOf(const Handle<FreeGiftPlate>& row) {
    return {row, [row](Ref<Sprite> sprite) { row->SetIcon(std::move(sprite)); }};
}

}  // namespace

void FreeGiftPlate::SetIcon(Ref<Sprite> sprite) { PictureSlot::Set(giftIcon_, std::move(sprite)); }

void FreeGiftPlate::SetIcon(BaseCostumeIcon::Chara chara, BaseCostumeIcon::Costume costume) {
    // The icon is made on first use and kept, so a later call changes it and does not stack a
    // second one.
    if (!costumeIcon_) costumeIcon_ = CostumeIconA::Create(tConstumeIconContainer_);
    // The row shows no stats, so it can do without the member.
    costumeIcon_->SetData(chara, std::move(costume), !chara);
}

void FreeGiftPlate::Bind(Fields& f) {
    f("tConstumeIconContainer", tConstumeIconContainer_);
    f("giftIcon", giftIcon_);
    f("giftText", giftText_);
}

Handle<GachaGiftWindow> GachaGiftWindow::CreateWindow() {
    const auto dialog = LoadTemplate<GachaGiftWindow>("Prefabs/GachaGiftWindow");
    dialog->Create("", {Orsol::UI::ButtonArgment::Ok()});
    return dialog;
}

void GachaGiftWindow::SetMessage(std::string text) {
    // The test has to come before the next line, which moves the text away.
    message_->SetActive(!text.empty());
    message_->text = std::move(text);
}

void GachaGiftWindow::SetData(const Costumes& costumes, const Items& items, const ModelCostumes& modelCostumes,
                              int freeGem, int friendPoint, int gold) {
    // An amount of 30 becomes a list with the one entry 30; 0 or less becomes an empty list and so
    // adds no row.
    const auto rows = [](int amount) { return amount > 0 ? List<int>{amount} : List<int>(); };
    SetData(costumes, items, modelCostumes, rows(freeGem), rows(friendPoint), rows(gold));
}

// Amounts are not summed: a freeGem list of 100 and 50 gives two rows, "ジェム×100" and "ジェム×50".
void GachaGiftWindow::SetData(const Costumes& costumes, const Items& items, const ModelCostumes& modelCostumes,
                              const List<int>& freeGem, const List<int>& friendPoint, const List<int>& gold) {
    for (const auto& costume : costumes) {
        // The result can be null. The name then comes from the costume record, and SetIcon tells
        // the icon to do without the member.
        const auto chara = CharaUtil::GetUserChara(costume->charaId);
        AddRow(Format("【{0}】\n {1}", costume->name, chara ? chara->name : costume->charaName))
            ->SetIcon(chara, costume);
    }
    for (const auto& item : items) AddAmount(item->name, item->count, item->icon);
    // These amounts come without a record of their own, so the item id doubles as the icon id.
    for (const int count : freeGem) AddAmount("ジェム", count, int(Const::ItemID::Gem));
    for (const int count : friendPoint) AddAmount("トモダチメダル", count, int(Const::ItemID::FriendPoint));
    for (const int count : gold) AddAmount("ゴールド", count, int(Const::ItemID::Gold));
    for (const auto& outfit : modelCostumes)
        AssetPackResources::GetModelCostumeIcon(outfit->costumeIcon, PictureOf(AddRow(outfit->name)));
}

void GachaGiftWindow::AddAmount(std::string_view name, int count, int iconId) {
    AssetPackResources::GetItemIcon(iconId, PictureOf(AddRow(Format("{0}×{1}", name, count))));
}

Handle<FreeGiftPlate> GachaGiftWindow::AddRow(std::string text) {
    const auto row = plateTemplate_->Clone(goContent_)->Get<FreeGiftPlate>();
    // Switching on the clone lets the template itself stay inactive, so that it does not appear as
    // an empty row.
    row->SetActive(true);
    row->SetData(std::move(text));
    return row;
}

void GachaGiftWindow::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f("plateTemplate", plateTemplate_);
    f("goContent", goContent_);
    f("message", message_);
}
