/*
 * Runs the two side menus: tabs that slide a panel in and out, and tabs that switch something
 * directly. A tap goes through OnClickTab to SwitchList and ShowList, which fills the matching
 * panel and starts a slide. Changing from one list to another takes two slides: the open one goes
 * out while nextListType_ waits, and OnCompletePosition then opens the next. The left menu works
 * on the room and its objects, the right one on the selected target, and each decides which
 * entries and tabs are available.
 */
#include "screens/room/editor/view_menu.h"

#include "app/sound_helper.h"
#include "screens/room/editor/diorama_main.h"
#include "screens/room/editor/edit_controller.h"
#include "screens/room/editor/side_lists.h"
#include "ui/widgets/button_effects.h"

namespace Diorama {
namespace {

using MenuType = ViewMenu::MenuType;
using ViewType = ViewMenu::ViewType;
using SegmentId = orsol::controller::model::HeadLookController::SegmentId;

constexpr float kSlideSeconds = 0.2f;

// Several tabs can share one panel. Pose, Face and Bg all use the Btn panel, which gets new data
// each time it opens.
ViewType PanelKindOf(MenuType type) {
    switch (type) {
        case MenuType::Pose:
        case MenuType::Face:
        case MenuType::Bg:
            return ViewType::Btn;
        case MenuType::Transform:
            return ViewType::Transform;
        case MenuType::Option:
            return ViewType::Option;
        case MenuType::Menu:
            return ViewType::Menu;
        case MenuType::LoadList:
            return ViewType::ControllIcon;
        default:
            return ViewType::Icon;
    }
}

/// Nothing for a tab that holds no part of a model.
std::optional<SegmentId> SegmentOf(MenuType type) {
    if (type == MenuType::LockHead) return SegmentId::Head;
    if (type == MenuType::LockEye) return SegmentId::Eye;
    return std::nullopt;
}

/// Absent when the model cannot turn that part.
auto FindSegment(BaseCharaController& model, SegmentId segment) {
    const auto& segments = model.HeadLookController().SegmentList();
    // The segment's enum value is its position in the model's list, so a shorter list means that
    // the model lacks that part.
    const auto index = static_cast<std::size_t>(segment);
    return index < segments.size() ? segments[index] : nullptr;
}

bool IsHeld(BaseCharaController& model, SegmentId segment) {
    const auto part = FindSegment(model, segment);
    return part && part->hold;
}

/// Absent when the costume that she wears has none.
Stare SpecialPose(const ControllerData& member, const Stare& lastPose) {
    for (const auto& costume : member.ModelCostumeList) {
        // Only the worn costume counts, and a poseId of 0 means that it has no special pose.
        if (costume->costumeId != member.CostumeId() || costume->poseId == 0) continue;
        // Starts as a copy of an ordinary pose, so the fields not set below, such as the member's
        // id, stay valid for her. The shared list entry itself is not changed.
        const auto pose = MakeRef<OrsolResponse::Stares>(*lastPose);
        pose->no = StageData::kSpecialPose;
        pose->name = "限定ポーズ";
        pose->script = pose->scriptDiorama =
            Format("Diorama/Pose/Costume/Costume_{0}/pose_{1}", costume->costumeId, costume->poseId);
        return pose;
    }
    return nullptr;
}

}  // namespace

ENGINE_COMPONENT(ViewMenuLeft);
ENGINE_COMPONENT(ViewMenuRight);
ENGINE_COMPONENT(ViewMenuTabBtn);
ENGINE_COMPONENT(StepButton);
ENGINE_COMPONENT(DioramaSelectBase);

void ViewMenu::Bind(Fields& f) {
    f("main", Main);
    f("goViewMenuBtns", goViewMenuBtns_);
    f("selectBaseList", selectBaseList_);
}

// vector scales each horizontal slide, so its sign sets the direction. The panels reach the editor
// through the ViewMenu pointer set here, so this has to run before a panel is given data.
void ViewMenu::Init(float vector) {
    vector_ = vector;
    for (const auto& panel : selectBaseList_) panel->ViewMenu = this;
}

std::vector<Handle<ViewMenuTabBtn>> ViewMenu::Tabs() const {
    return goViewMenuBtns_->GetAllInChildren<ViewMenuTabBtn>();
}

std::vector<Stare> ViewMenu::EntriesOf(StaresListType type) const {
    // A copy, so the erasing below leaves the editor's full list as it is.
    auto entries = Main->StareList;
    std::erase_if(entries, [&](const Stare& entry) { return TypeOf(entry) != type; });
    return entries;
}

// No tab can be pressed during a slide. The open list's tab stays enabled even when it is no
// longer usable, so the player can still close the list.
void ViewMenu::OnUpdate() {
    for (const auto& tab : Tabs())
        tab->GetComponent<Button>()->interactable = !slide_ && (tab->type == currentListType_ || IsUsable(tab->type));
}

// With a list open, this only starts closing it. The same type again leaves nothing to follow,
// while another type waits in nextListType_ until the slide ends. With none open, it fills the
// matching panel and slides it in.
void ViewMenu::ShowList(MenuType type) {
    if (currentListType_ != MenuType::None) {
        // openPanel_ is cleared here, so Slide counts a panel width of 0 and moves back to the
        // closed position. The panel itself stays active until the slide has ended.
        if (openPanel_) std::exchange(openPanel_, nullptr)->Hide();
        nextListType_ = type == currentListType_ ? MenuType::None : type;
        currentListType_ = MenuType::None;
        return Slide();
    }
    currentListType_ = type;
    for (const auto& panel : selectBaseList_) {
        const bool shown = panel->ViewType == PanelKindOf(type);
        panel->SetActive(shown);
        if (!shown) continue;
        openPanel_ = panel;
        if (type == MenuType::LoadList)
            panel->SetData(GetSelectableLoadList(), type);
        else
            panel->SetData(GetSelectableStaresList(type), type);
    }
    Slide();
}

void ViewMenu::SwitchList(MenuType type) {
    // The tabs are lit before ShowList, which changes currentListType_. Afterwards, a second tap
    // on the same tab could not be told from a first one.
    LightTab(type == currentListType_ ? MenuType::None : type);
    ShowList(type);
}

// Clearing nextListType_ matters even with no list open: during a change from one list to another
// it is still set, and the next list would open once the slide ends.
void ViewMenu::CloseList() {
    if (currentListType_ != MenuType::None) ShowList(currentListType_);
    nextListType_ = MenuType::None;
    LightTab(MenuType::None);
}

// Tabs marked isLock show a state of their own and not an open list, so they are left alone.
void ViewMenu::LightTab(MenuType type) {
    for (const auto& tab : Tabs())
        if (!tab->isLock) tab->SetOn(tab->type == type);
}

void ViewMenu::SetHidden(bool hidden) {
    hidden_ = hidden;
    Slide();
}

// With a vector of 1, buttons 100 wide and an open panel of 300, the menu goes to -300 when shown
// and to 400 when hidden. With no panel open, it goes to 0 or 100.
void ViewMenu::Slide() {
    const float panelWidth = openPanel_ ? openPanel_->GetRect().Size().x : 0;
    const Vec2 from = GetRect().AnchoredPosition();
    const Vec2 to(vector_ * (hidden_ ? goViewMenuBtns_->GetRect().Size().x + panelWidth : -panelWidth), from.y);
    // The running slide is stopped first, or two would set the position at once. The new one
    // starts from wherever the menu is now, so it does not jump.
    slide_.Stop();
    slide_ = engine::Tween(kSlideSeconds,
                           {this, [=, this](float t) { GetRect().SetAnchoredPosition(engine::Lerp(from, to, t)); }},
                           {.ease = engine::EaseOut, .onFinished = {this, &ViewMenu::OnCompletePosition}});
}

// The waiting type is cleared before ShowList opens it, or the end of that next slide would treat
// it as waiting again. With nothing waiting, the panels that have slid out are switched off.
void ViewMenu::OnCompletePosition() {
    if (nextListType_ != MenuType::None) return ShowList(std::exchange(nextListType_, MenuType::None));
    for (const auto& panel : selectBaseList_) panel->SetActive(panel == openPanel_);
}

void ViewMenuLeft::Bind(Fields& f) {
    ViewMenu::Bind(f);
    f("edit", edit_);
    f("viewLoadList", viewLoadList_);
    f.Handler("OnOperation", this, &ViewMenuLeft::OnOperation);
    f.Handler("OnScaleSlider", this, &ViewMenuLeft::OnScaleSlider);
    f.Handler("OnMotionFrameSlider", this, &ViewMenuLeft::OnMotionFrameSlider);
    f.Handler("OnLock", this, &ViewMenuLeft::OnLock);
}

LoadType ViewMenuLeft::GetLoadType() const { return viewLoadList_->GetLoadType(); }

std::vector<Stare> ViewMenuLeft::GetSelectableStaresList(MenuType type) const {
    if (type == MenuType::Bg) return EntriesOf(StaresListType::Bg);
    return type == MenuType::Load ? Main->StareList : std::vector<Stare>();
}

// Backgrounds are left out, so a selected background is not found in the list that shows these
// items.
std::vector<Item> ViewMenuLeft::GetSelectableLoadList() const {
    auto items = Main->TargetData();
    std::erase_if(items, [](const Item& item) { return TypeOf(item->Stares) == StaresListType::Bg; });
    return items;
}

// Only moving and transforming need a selected object; the other tabs work on the room as a whole.
bool ViewMenuLeft::IsUsable(MenuType type) const {
    return (type != MenuType::Transform && type != MenuType::MoveMode) || Main->GetTarget();
}

void ViewMenuLeft::OnClickTab(ViewMenuTabBtn& tab) {
    PlayOk();
    if (tab.type == MenuType::CameraMode) {
        Main->Touch->ModeRotation = !Main->Touch->ModeRotation;
        tab.SetOn(!tab.IsOn());
    } else if (tab.type == MenuType::MoveMode) {
        SwitchTransformMode();
        tab.SetOn(!tab.IsOn());
    } else {
        SwitchList(tab.type);
    }
}

// Steps through moving, turning and no handles, then back to moving. Without a selected object the
// mode stays as it is.
void ViewMenuLeft::SwitchTransformMode() {
    using enum Touch::TRANSFORM_MODE;
    if (!Main->GetTarget()) return;
    const auto mode = Main->Touch->ActiveMode();
    Main->Touch->SetTransformMode(mode == POS ? ROT : mode == NONE ? POS : NONE);
}

// Buttons come in pairs, an even index for plus and an odd one for minus. Index 7 gives operation
// 7 / 2 + 1 = 4 with a step of -1, while index 2 gives operation 2 with 0.01.
void ViewMenuLeft::OnOperation(int index) {
    const float step = index < 6 ? 0.01f : 1;
    edit_->SetButtonTransform(static_cast<Touch::OPERATION>(index / 2 + 1), index % 2 == 0 ? step : -step);
}

// The slider's 0 to 1 is spread over the allowed scales, so 0.5 gives the middle between the
// smallest and the largest.
void ViewMenuLeft::OnScaleSlider(float value) {
    edit_->SetButtonTransform(Touch::OPERATION::SCL_XYZ,
                              engine::Lerp(EditController::MIN_SCALE, EditController::MAX_SCALE, value));
}

void ViewMenuLeft::OnMotionFrameSlider(float value) {
    if (const Item target = Main->GetTarget(); target && target->Model()) target->Model()->PlayFrame(value, 0);
}

void ViewMenuLeft::OnLock() {
    PlayOk();
    Main->SwitchLock();
}

// Works out the tabs afresh from the current target. List tabs go dark, and head and eye tabs
// light up when that part is held. IsUsable has to be tested first, because IsHeld needs a model.
void ViewMenuRight::Close() {
    CloseList();
    const Item target = Main->GetTarget();
    const auto model = target ? target->Model() : nullptr;
    for (const auto& tab : Tabs()) {
        const auto segment = SegmentOf(tab->type);
        tab->SetOn(
            IsUsable(tab->type) &&
            (segment ? IsHeld(*model, *segment) : tab->type == MenuType::Accessory && model->GetAccessaryFlag(true)));
    }
}

std::vector<Stare> ViewMenuRight::GetSelectableStaresList(MenuType type) const {
    const Item target = Main->GetTarget();
    if (target && type == MenuType::Bg) return EntriesOf(StaresListType::Bg);
    if (!target || (type != MenuType::Pose && type != MenuType::Face)) return {};
    auto entries = EntriesOf(type == MenuType::Pose ? StaresListType::Pose : StaresListType::Face);
    // Poses and faces of other members are dropped by id. The special pose comes last and is built
    // from one of her own entries, so a member without any gets none.
    std::erase_if(entries, [&](const Stare& entry) { return entry->id != target->Stares->id; });
    if (type == MenuType::Pose && !entries.empty())
        if (const Stare special = SpecialPose(*target, entries.back())) entries.push_back(special);
    return entries;
}

// A head or eye tab needs a model that can turn that part; every other tab needs the target to be
// a member.
bool ViewMenuRight::IsUsable(MenuType type) const {
    const Item target = Main->GetTarget();
    if (!target) return false;
    const auto segment = SegmentOf(type);
    return segment ? target->Model() && FindSegment(*target->Model(), *segment) : bool(target->Member());
}

void ViewMenuRight::OnClickTab(ViewMenuTabBtn& tab) {
    const Item target = Main->GetTarget();
    if (!target) return;
    PlayOk();
    const auto segment = SegmentOf(tab.type);
    if (!segment && tab.type != MenuType::Accessory) return SwitchList(tab.type);

    const auto model = target->Model();
    // The tab changes first, because the calls below take the new state from it. Without a model
    // it ends up off and nothing else happens.
    tab.SetOn(model && !tab.IsOn());
    if (model && segment)
        model->HeadLookController().SetHold(*segment, tab.IsOn(), Main->Touch->CameraWorkPos->Position());
    else if (model)
        model->EnableAccessory(tab.IsOn());
}

void ViewMenuTabBtn::Bind(Fields& f) {
    f("type", type);
    f("isLock", isLock);
    f.Handler("OnClickBtn", this, &ViewMenuTabBtn::OnClickBtn);
}

// A tab need not have the sprite swap; its on state is kept either way.
void ViewMenuTabBtn::SetOn(bool on) {
    isOn_ = on;
    if (const auto swap = GetComponent<ButtonSpriteSwap>()) swap->SetSwapped(on);
}

void StepButton::OnPointerDown(const PointerEvent&) {
    held_ = pressed_ = true;
    frames_ = 0;
}

// A press gives one step on the next update. While the button stays held, steps begin again once
// frames_ passes kRepeatAfterFrames, and then come on every update.
void StepButton::OnUpdate() {
    if (held_) ++frames_;
    if (std::exchange(pressed_, false) || (held_ && frames_ > kRepeatAfterFrames)) onStep_();
}

}  // namespace Diorama
