#pragma once

#include "data/scene_id.h"
#include "screens/item/limit_break_items.h"
#include "ui/widgets/paged_list.h"
#include "ui/widgets/tab_bar.h"

/// An item of the bag. Its button leads to the screen where it is used, if there is one.
class ItemPlate : public Component {
public:
    void SetData(const OrsolResponse::UserItem& item);

    void Bind(Fields& f) override;

private:
    void OnClickUseButton();

    Handle<ItemIcon> itemIcon_;
    Handle<Text> itemName_, itemDescription_, endDate_;
    Handle<Button> useButton_;
    std::optional<Kp::SceneID> usedIn_;
};

/// The scene ITEM: the bag, with a tab for each category.
class Item : public Component {
public:
    ENGINE_MEMBER_ENUM(Category, LimitBreak, Costume, Member, Recovery, Other, Diorama, Fragment)

    /// What a tab lists, by id.
    static RefList<OrsolResponse::UserItem> ItemsOf(Category category);

    void Bind(Fields& f) override;

protected:
    void OnStart() override { Show(Category::LimitBreak); }

private:
    void Show(Category category);
    void OnClickTabButton(Category category);

    Handle<TabBar> tabs_;
    Handle<LimitBreakItemContents> limitBreakItemContents_;
    Handle<PagedList> itemListContents_;
};
