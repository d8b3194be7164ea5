/*
 * Finds its tabs among the children at each call, so their order gives the index. Presses are
 * hooked up once, at creation, so a tab added later reports none.
 */
#include "ui/widgets/tab_bar.h"

ENGINE_COMPONENT(TabBar);

void TabBar::Bind(Fields& f) {
    f("onPressed", onPressed);
    f("selectsOnPress", selectsOnPress_);
}

void TabBar::OnCreate() {
    for (int i = 0; i < Count(); ++i) Tab(i)->onClick.Add({this, [this, i] { Press(i); }});
}

std::vector<Handle<ButtonSpriteSwap>> TabBar::Tabs() const {
    std::vector<Handle<ButtonSpriteSwap>> tabs;
    for (const auto& child : GetNode().Children())
        if (const auto tab = child->Get<ButtonSpriteSwap>()) tabs.push_back(tab);
    return tabs;
}

void TabBar::Select(int index) {
    selected_ = index >= 0 && index < Count() ? index : -1;
    // An index outside the bar equals no position, so all tabs are swapped back.
    for (int i = 0; const auto& tab : Tabs()) tab->SetSwapped(i++ == index);
}

void TabBar::SetBadge(int index, bool shown) { Tab(index)->GetNode().FindDeep("badge")->SetActive(shown); }

void TabBar::ShowFirst(int count) {
    for (int i = 0; const auto& tab : Tabs()) tab->SetActive(i++ < count);
}

void TabBar::Press(int index) {
    // Selects first, so that listeners already see the new `Selected()`.
    if (selectsOnPress_) Select(index);
    onPressed(index);
}
