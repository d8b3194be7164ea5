#pragma once

#include "ui/popups/chara_select_window.h"

/// Asks whose stories to list. Call `CreateList`, set the action and show it.
class StoryMemberChangeWindow : public MemberSelectWindow {
public:
    /// Gets the member's id when OK is pressed after a pick.
    Callback<int> memberSelectAction;

    static Handle<StoryMemberChangeWindow> CreateWindow();
};
