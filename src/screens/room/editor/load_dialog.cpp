/*
 * Fills a popup with the entries of one tab, a page at a time, and adds the selected one to the
 * room. A change of tab or page and a tap on an icon all end in SetIconData, which brings icons,
 * frame, name and cost into line. The selection belongs to the tab, so it outlasts a visit to
 * another one.
 */
#include "screens/room/editor/load_dialog.h"

#include "screens/room/editor/diorama_main.h"
#include "screens/room/editor/object_icon.h"
#include "screens/room/editor/room_hud.h"
#include "ui/widgets/paging.h"
#include "ui/widgets/white_scroll_bar.h"

namespace Diorama {

ENGINE_COMPONENT(DioramaLoadDialog);

void DioramaLoadDialog::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f("pageControl", pageControl_);
    f("toggleGroup", toggleGroup_);
    f("goSelectedMark", goSelectedMark_);
    f("slots", icons_);
    f("objectNameText", objectNameText_);
    f("costBar", costBar_);
}

Handle<DioramaLoadDialog> DioramaLoadDialog::CreateDialog(Handle<Main> main, Type loadType) {
    using Orsol::UI::ButtonArgment;
    const auto popup = LoadTemplate<DioramaLoadDialog>("DioramaLoadDialog");
    const auto load = ButtonArgment::Ok({popup.Get(), &DioramaLoadDialog::OnClickLoadButton}, "配置する");
    // The load button leaves the popup open, so that several items can be placed in a row.
    popup->Create("読み込み", {ButtonArgment::Cancel(), load.KeepingOpen()});
    popup->main_ = main;
    // Must exist before SelectTab below, which reads the entries at once. Each popup gets its own
    // tabs and so starts with nothing selected.
    popup->tabs_ = MakeRef<LoadTabs>(main->StareList);
    popup->pageControl_->SetOnPageChanged({popup, [popup] {
                                               PlayOk();
                                               popup->SetIconData();
                                           }});
    ListenToTabs(*popup->toggleGroup_, loadType, {popup.Get(), &DioramaLoadDialog::SelectTab});
    popup->SelectTab(loadType);
    return popup;
}

void DioramaLoadDialog::SelectTab(Type type) {
    type_ = type;
    pageControl_->CurrentPageIndex = 0;
    pageControl_->SetItemCount(static_cast<int>(Tab().entries.size()), static_cast<int>(icons_.size()));
    SetIconData();
}

void DioramaLoadDialog::SetIconData() {
    // Hidden first, for the selected entry may be on another page, and then no icon below claims
    // the frame.
    goSelectedMark_->SetActive(false);
    // With 10 icons, page index 2 starts at entry 20. Icons past the last entry get null and are
    // hidden.
    std::size_t index = pageControl_->CurrentPageIndex * icons_.size();
    for (const auto& icon : icons_) {
        const Stare entry = index < Tab().entries.size() ? Tab().entries[index++] : nullptr;
        icon->SetActive(static_cast<bool>(entry));
        if (!entry) continue;
        icon->SetData(entry);
        icon->onTapped = {this, [this, entry] {
                              PlayOk();
                              Tab().selected = entry;
                              SetIconData();
                          }};
        if (entry == Tab().selected) SetSelectedMark(goSelectedMark_, icon->GetNode());
    }
    objectNameText_->text = Tab().SelectedName();
    // Passed on so that the gauge at the top of the screen previews the same cost as this popup's
    // own.
    main_->ViewTop->WhiteCost = Tab().SelectedCost();
}

void DioramaLoadDialog::OnUpdate() { ShowCost(*costBar_, *main_, Tab().SelectedCost(), type_ == Type::Bg); }

void DioramaLoadDialog::OnClickLoadButton() { main_->Add(Tab().selected); }

}  // namespace Diorama
