#pragma once

#include "screens/room/editor/view_menu.h"

/// The panels of the side menus that list something.
namespace Diorama {

/// Base of them: a page of slots between two arrows, with a frame on the chosen entry.
class PagedSelectList : public DioramaSelectBase {
public:
    void Bind(Fields& f) override;

protected:
    using MenuType = Diorama::ViewMenu::MenuType;

    Diorama::Main& Editor() const { return *ViewMenu->Main; }
    int Page() const { return page_; }
    /// That page, or the nearest one that exists.
    void ShowPage(int page);
    void ShowPageOf(int index) { ShowPage(index / static_cast<int>(slots_.size())); }

    virtual int Count() const = 0;
    /// Gives whether that entry is the chosen one.
    virtual bool Fill(Node& slot, int index) = 0;
    /// The name under the slots.
    virtual std::string ChosenName() const { return ""; }

private:
    void Turn(int pages);

    std::vector<Handle<Node>> slots_;
    Handle<Text> pageNoText_, objectNameText_;
    Handle<Node> prevButton_, nextButton_, goSelectedMark_, emptyNotice_;
    int page_ = 0;
};

/// Poses, faces or backgrounds, by name. A tap applies one.
class ViewItemList : public PagedSelectList {
public:
    void SetData(std::vector<Stare> entries, MenuType type) override;
    void Bind(Fields& f) override;

private:
    void OnUpdate() override;
    int Count() const override { return static_cast<int>(staresList_.size()); }
    bool Fill(Node& slot, int index) override;
    /// What the selected member, or the room, has now. -1 when that is not listed.
    int Chosen() const;
    void OnTapIcon(int index);

    Handle<Text> heading_;
    std::vector<Stare> staresList_;
    MenuType listType_{};
    int chosen_ = -1;
};

/// A button of that list.
class ViewStaresBtn : public Component {
public:
    void SetData(int index, std::string name, Callback<int> action);
    int Index() const { return index_; }
    void Bind(Fields& f) override { f.Handler("OnClicked", this, &ViewStaresBtn::OnClicked); }

private:
    void OnClicked() { clickedAction_(index_); }

    int index_ = 0;
    Callback<int> clickedAction_;
};

/// What stands in the room, to select or remove. It follows the editor's selection.
class ViewLoadingList : public PagedSelectList {
public:
    void SetData(std::vector<Item> items, MenuType type) override;
    void Bind(Fields& f) override;

private:
    void OnUpdate() override;
    int Count() const override { return static_cast<int>(loadDataList_.size()); }
    bool Fill(Node& slot, int index) override;
    std::string ChosenName() const override { return selected_ ? selected_->Stares->name : ""; }
    void OnClickSelect();

    Handle<Button> removeButton_;
    std::vector<Item> loadDataList_;
    Item selected_;
};

/// What can be added, on tabs.
class ViewLoadList : public PagedSelectList {
public:
    LoadType GetLoadType() const { return loadType_; }

    void SetData(std::vector<Stare> entries, MenuType type) override;
    void Hide() override;
    void Bind(Fields& f) override;

private:
    LoadTabs::Tab& Tab() const { return (*tabs_)[loadType_]; }
    int Count() const override { return static_cast<int>(Tab().entries.size()); }
    bool Fill(Node& slot, int index) override;
    std::string ChosenName() const override { return Tab().SelectedName(); }
    void OnCreate() override;
    void SelectTab(LoadType type);
    void OnClickLoad();

    Handle<Node> goBaseOptionToggle_;
    Ref<LoadTabs> tabs_;
    LoadType loadType_ = LoadType::Bg;
};

/// The selected member's outfits.
class CostumeChangeList : public PagedSelectList {
public:
    int SelectedCostumeId = 0;

    void SetData(std::vector<Stare> entries, MenuType type) override;
    /// It gets the id of each tapped costume.
    void SetIconClickedAction(Callback<int> action) { iconClickedAction_ = std::move(action); }
    /// Moves the mark of the worn costume.
    void SetWearingCostumeId(int costumeId);
    void Bind(Fields& f) override;

private:
    int Count() const override { return static_cast<int>(costumes_.size()); }
    bool Fill(Node& slot, int index) override;
    std::string ChosenName() const override;
    int IndexOf(int costumeId) const;
    void OnClickChangeCostume();

    RefList<OrsolResponse::MemberModelCostume> costumes_;
    int wearingCostumeId_ = 0;
    Callback<int> iconClickedAction_;
};

}  // namespace Diorama
