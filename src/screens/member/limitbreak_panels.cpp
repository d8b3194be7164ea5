/*
 * Shows what a limit break would cost and bring, the member's present level, and a dialog with new
 * values. The information window does the deciding: SetData compares level, gold and items with
 * the needs of the result it is given and offers the button only if all are met. The other two
 * classes just display what they receive.
 */
#include "screens/member/limitbreak_panels.h"

#include "app/asset_pack_resources.h"
#include "data/const.h"

ENGINE_COMPONENT(MemberLimitbreakInfomationWindow);
ENGINE_COMPONENT(MemberLimitbreakMemberInfomation);
ENGINE_COMPONENT(MemberLimitbreakDialog);

namespace {

void SetItem(const Node& slot, const OrsolResponse::UseItem& item) {
    const auto picture = slot.Find("ItemIcon")->Get<Image>();
    // An item id of 0 stands for an empty slot. The counts are children of GuideImage, so
    // switching that off hides them too, whatever is written to them below.
    item.itemId == 0 ? PictureSlot::Clear(picture) : AssetPackResources::GetItemIcon(item.icon, picture);
    slot.Find("GuideImage")->SetActive(item.itemId != 0);
    slot.Find("GuideImage/RequireCount")->Get<Text>()->text = engine::ToString(item.useCount);
    slot.Find("GuideImage/PossessionCount")->Get<Text>()->text = engine::ToString(item.haveCount);
}

}  // namespace

void MemberLimitbreakInfomationWindow::Bind(Fields& f) {
    f("limitBreakCount", limitBreakCount_);
    f("level", level_);
    f("requireGold", requireGold_);
    f("gold", gold_);
    f("items", items_);
    f("goAlertLevel", goAlertLevel_);
    f("goAlertGold", goAlertGold_);
    f("goAlertItem", goAlertItem_);
    f("goAlertMax", goAlertMax_);
    f("button", button_);
}

void MemberLimitbreakInfomationWindow::Reset() {
    for (const auto& text : {limitBreakCount_, level_, requireGold_, gold_}) text->text.clear();
    ShowItems({});
    for (const auto& node : {goAlertLevel_, goAlertGold_, goAlertItem_, goAlertMax_, button_}) node->SetActive(false);
}

void MemberLimitbreakInfomationWindow::SetData(const OrsolResponse::UserChara& chara, int possessionGold,
                                               const Ref<OrsolResponse::LimitbreakCharaResult>& result) {
    // Clears the alerts and the button left from the member shown before. The early return below
    // relies on it, as it switches on nothing but one alert.
    Reset();
    gold_->text = Format(Const::GoldTextFormat, possessionGold);
    requireGold_->text = Format(Const::GoldTextFormat, result ? result->requireGold : 0);
    // No result means that no further limit break is possible, so the present values are marked as
    // the maximum.
    if (!result) {
        limitBreakCount_->text = Format("{0}回   <color=red>(Max)</color>", chara.limitbreakCount);
        level_->text = Format("Lv.{0}   <color=red>(Max)</color>", chara.maxLevel);
        return goAlertMax_->SetActive(true);
    }

    const auto& after = *result->userChara;
    // Marks the new values if this break would be the last: with 3 breaks done out of 4, the count
    // after it equals the maximum.
    const char* max = after.limitbreakCount == chara.maxLimitbreakCount ? "<color=red>(Max)</color>" : "";
    limitBreakCount_->text =
        Format("{0}回→<color=#FF00B4FF>{1}回</color>", chara.limitbreakCount, after.limitbreakCount) + max;
    level_->text = Format("Lv.{0}→<color=#FF00B4FF>Lv.{1}</color>", chara.maxLevel, after.maxLevel) + max;

    const auto& items = result->useItemList;
    ShowItems(items);
    const bool lacksItem =
        std::ranges::any_of(items, [](const auto& item) { return item->haveCount < item->useCount; });
    // Gold that just matches the price is enough. The member must have reached her present top
    // level: 49 of 50 still lacks it.
    const bool lacksGold = possessionGold < result->requireGold, lacksLevel = chara.level < chara.maxLevel;
    goAlertItem_->SetActive(lacksItem);
    goAlertGold_->SetActive(lacksGold);
    goAlertLevel_->SetActive(lacksLevel);
    // The alerts are independent, so several can show at once, but a single one is enough to keep
    // the button hidden.
    button_->SetActive(!lacksItem && !lacksGold && !lacksLevel);
}

void MemberLimitbreakInfomationWindow::ShowItems(const RefList<OrsolResponse::UseItem>& items) {
    // Those without an item stay, empty.
    constexpr int kFewestSlots = 3;
    // The list is captured by value, so the slots can still be filled when the reference passed in
    // is gone. An index past its end gets a blank item.
    items_->FillWith<Image>(items_, [items](const Image& slot, int index) {
        SetItem(slot.GetNode(), index < items.size() ? *items[index] : OrsolResponse::UseItem{});
    });
    // Two items still show three slots, the last one empty, while five items show five.
    items_->Show(std::max(items.size(), kFewestSlots));
}

void MemberLimitbreakMemberInfomation::Bind(Fields& f) {
    f("memberName", memberName_);
    f("memberLevel", memberLevel_);
    f("gauge", gauge_);
}

void MemberLimitbreakMemberInfomation::SetData(const OrsolResponse::UserChara& chara) {
    memberName_->text = chara.name;
    memberLevel_->text = Format("<color=#003f56>{0}/{1}</color>", chara.level, chara.maxLevel);
    // The gauge reads the same record as the texts above, so level and progress agree.
    gauge_->Show(chara);
}

Handle<MemberLimitbreakDialog> MemberLimitbreakDialog::CraeteWindow() {
    return LoadTemplate<MemberLimitbreakDialog>("Prefabs/MemberLimitbreakDialog");
}

void MemberLimitbreakDialog::Bind(Fields& f) {
    // The base's fields need binding too, since this override replaces its Bind.
    BaseDialog::Bind(f);
    f("LimitbreakCount", limitbreakCount_);
    f("LevelLimit", levelLimit_);
    f("goMessageText", goMessageText_);
    f.Handler("OnClickCloseButton", this, &MemberLimitbreakDialog::OnClickCloseButton);
}

void MemberLimitbreakDialog::SetData(std::string count, std::string levelLimit, bool isLevelupSkills) {
    limitbreakCount_->text = std::move(count);
    levelLimit_->text = std::move(levelLimit);
    // The message appears only if the limit break also raised skills.
    goMessageText_->SetActive(isLevelupSkills);
}

void MemberLimitbreakDialog::OnClickCloseButton() {
    Hide();
    PlayOk();
}
