#pragma once

#include "data/records/item.h"
#include "ui/costume/icons.h"
#include "ui/widgets/count_field.h"
#include "ui/widgets/paged_list.h"

/// The gifts that the player holds, marked where the chosen member is fond of them.
class MemberGiveItemList : public Component {
public:
    Callback<int> iconClickedAction;

    /// Stays on its page, if that still exists.
    void SetData(RefList<OrsolResponse::UserItem> list, int selectedId);

    void Bind(Fields& f) override;

protected:
    void OnCreate() override;

private:
    void Fill(ItemIcon& icon, const OrsolResponse::UserItem& item);
    void OnTapIcon(Handle<ItemIcon> icon);
    void PlaceMark();

    Handle<PagedList> pages_;
    Handle<Node> goSelectedMark_;
    RefList<OrsolResponse::UserItem> list_;
    int selectedId_ = 0;
};

/// The selected gift, and how many of it to give.
class MemberGiveItemInputNumPlate : public Component {
public:
    /// Gets the item's name and the count.
    Callback<std::string, int> onClickOkButton;
    /// Gets the experience that the count would give.
    Callback<int> onValueChanged;

    /// Starts at a count of 0. A blank item empties the plate.
    void SetData(const OrsolResponse::UserItem& item, float rate);
    int ItemId() const { return itemId_; }
    int InputItemCount() const { return countField_->Value(); }

    void Bind(Fields& f) override;

protected:
    void OnCreate() override { countField_->onChanged = {this, &MemberGiveItemInputNumPlate::ShowCount}; }

private:
    void ShowCount();
    void OnClickOkButton();

    Handle<Text> itemNameText_, getExpText_, itemCountText_;
    Handle<Image> itemIcon_;
    Handle<CountField> countField_;
    Handle<Button> okButton_;
    Handle<Node> goFavoriteMark_;
    int itemId_ = 0, itemExp_ = 0;
    float expRate_ = 1;
};
