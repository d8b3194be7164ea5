#pragma once

#include "ui/widgets/button_effects.h"

/// A bar of tabs, at most one of them selected. Its tabs are those of its children that are a `TabButton`, or another
/// button with a `ButtonSpriteSwap`; they count from 0. It plays no sound.
class TabBar : public Component {
public:
    /// Reports every press, also of the selected tab. A layout may name its handler.
    engine::Event<int> onPressed;

    /// Reports nothing. An index that names no tab selects none.
    void Select(int index);
    /// -1 until a tab is selected.
    int Selected() const { return selected_; }
    /// Shows or hides the tab's child "badge".
    void SetBadge(int index, bool shown);
    /// Shows the first `count` tabs and hides the rest.
    void ShowFirst(int count);

    int Count() const { return static_cast<int>(Tabs().size()); }
    Handle<Button> Tab(int index) const { return Tabs().at(index)->GetComponent<Button>(); }

    void Bind(Fields& f) override;

protected:
    void OnCreate() override;

    /// Off for a bar whose screen first asks something, or leaves.
    bool selectsOnPress_ = true;

private:
    std::vector<Handle<ButtonSpriteSwap>> Tabs() const;
    void Press(int index);

    int selected_ = -1;
};
