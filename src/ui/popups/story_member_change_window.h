#pragma once

#include "ui/popups/chara_select_window.h"

/// Asks whose stories to list. Call `CreateList` and show it.
class StoryMemberChangeWindow : public MemberSelectWindow {
public:
    static Handle<StoryMemberChangeWindow> CreateWindow();
};
