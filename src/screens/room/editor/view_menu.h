#pragma once

#include "engine/ui/ui.h"
#include "screens/room/editor/load_tabs.h"

namespace Diorama {

class DioramaSelectBase;
class ViewLoadList;
class ViewMenuTabBtn;

/// A column of tabs at the screen's edge. A tab slides one of the menu's panels out, and in again.
class ViewMenu : public Component {
public:
    ENGINE_MEMBER_ENUM(MenuType, None, Pose, Face, Bg, LockEye, LockHead, Accessory, Costume, Load, Transform, Option,
                       Menu, CameraMode, MoveMode, LoadList)
    /// The kinds of panel.
    ENGINE_MEMBER_ENUM(ViewType, Icon, Btn, Transform, Option, Menu, ControllIcon)
    /// The background that shows a picture of the player's choice.
    static constexpr int READ_BG_NO = 100000;

    Handle<Diorama::Main> Main;

    /// `None` while the menu is closed.
    MenuType CurrentListType() const { return currentListType_; }
    /// Opens a list. One that is open closes first, and if it is the same one, nothing else happens.
    void ShowList(MenuType type);
    /// The whole menu leaves the screen, and comes back.
    void Hide() { SetHidden(true); }
    void Show() { SetHidden(false); }

    virtual std::vector<Stare> GetSelectableStaresList(MenuType) const { return {}; }
    virtual std::vector<Item> GetSelectableLoadList() const { return {}; }
    /// Whether that tab can do something for the selected item; otherwise it is greyed.
    virtual bool IsUsable(MenuType type) const = 0;
    virtual void OnClickTab(ViewMenuTabBtn& tab) = 0;

    void Bind(Fields& f) override;

protected:
    /// `vector` is the way out of the screen: -1 on the left, +1 on the right.
    void Init(float vector);
    /// Opens or closes that tab's list, and lights the tab of the list that is to be open.
    void SwitchList(MenuType type);
    void CloseList();
    std::vector<Stare> EntriesOf(StaresListType type) const;
    std::vector<Handle<ViewMenuTabBtn>> Tabs() const;

private:
    void OnUpdate() override;
    void SetHidden(bool hidden);
    void LightTab(MenuType type);
    void Slide();
    void OnCompletePosition();

    Handle<Node> goViewMenuBtns_;
    std::vector<Handle<DioramaSelectBase>> selectBaseList_;
    Handle<DioramaSelectBase> openPanel_;
    MenuType currentListType_ = MenuType::None;
    /// To open once the closing slide has finished.
    MenuType nextListType_ = MenuType::None;
    engine::RoutineHandle slide_;
    float vector_ = 0;
    bool hidden_ = false;
};

/// For the room as a whole.
class ViewMenuLeft : public ViewMenu {
public:
    LoadType GetLoadType() const;
    /// Even steps go forward and odd ones back: 0 to 5 move along x, y and z, and 6 to 11 turn about them.
    void OnOperation(int index);
    void SwitchTransformMode();

    std::vector<Stare> GetSelectableStaresList(MenuType type) const override;
    /// All but the background.
    std::vector<Item> GetSelectableLoadList() const override;
    bool IsUsable(MenuType type) const override;
    void OnClickTab(ViewMenuTabBtn& tab) override;
    void Bind(Fields& f) override;

private:
    void OnCreate() override { Init(-1); }
    void OnScaleSlider(float value);
    void OnMotionFrameSlider(float value);
    void OnLock();

    Handle<class EditController> edit_;
    Handle<ViewLoadList> viewLoadList_;
};

/// For the selected item.
class ViewMenuRight : public ViewMenu {
public:
    /// For a new selection: closes the open list and sets the switches from it.
    void Close();

    std::vector<Stare> GetSelectableStaresList(MenuType type) const override;
    bool IsUsable(MenuType type) const override;
    void OnClickTab(ViewMenuTabBtn& tab) override;

private:
    void OnCreate() override { Init(1); }
};

/// A tab of the menu that it is inside of.
class ViewMenuTabBtn : public Component {
public:
    ViewMenu::MenuType type{};
    /// A switch rather than a list's tab: the lists leave its look alone.
    bool isLock = false;

    bool IsOn() const { return isOn_; }
    void SetOn(bool on);
    void Bind(Fields& f) override;

private:
    void OnClickBtn() { GetNode().GetInParents<ViewMenu>()->OnClickTab(*this); }

    bool isOn_ = false;
};

/// Steps once when it is pressed, and in every frame once it has been held for a while.
class StepButton : public Component, public engine::PointerHandler {
public:
    static constexpr int kRepeatAfterFrames = 30;

    void OnPointerDown(const PointerEvent&) override;
    void OnPointerUp(const PointerEvent&) override { held_ = false; }
    void Bind(Fields& f) override { f("onStep", onStep_); }

private:
    void OnUpdate() override;
    void OnDisable() override { held_ = pressed_ = false; }

    engine::Event<> onStep_;
    bool held_ = false, pressed_ = false;
    int frames_ = 0;
};

/// Base of the menus' panels. By itself it is one that only holds controls.
class DioramaSelectBase : public Component {
public:
    Diorama::ViewMenu::ViewType ViewType{};
    Handle<Diorama::ViewMenu> ViewMenu;

    virtual void Hide() {}
    virtual void SetData(std::vector<Item>, Diorama::ViewMenu::MenuType) {}
    virtual void SetData(std::vector<Stare>, Diorama::ViewMenu::MenuType) {}

    void Bind(Fields& f) override { f("viewType", ViewType); }
};

}  // namespace Diorama
