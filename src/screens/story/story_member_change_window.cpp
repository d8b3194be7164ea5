/*
 * Loads the choice window from its template and wires OK to memberSelectAction, read at press
 * time, so callers can set it after creation.
 */
#include "screens/story/story_member_change_window.h"

ENGINE_COMPONENT(StoryMemberChangeWindow);

Handle<StoryMemberChangeWindow> StoryMemberChangeWindow::CreateWindow() {
    const auto window = LoadTemplate<StoryMemberChangeWindow>("Prefabs/StoryMemberChangeWindow");
    window->onClickOkButton = {window, [window](int memberId) { window->memberSelectAction(memberId); }};
    return window;
}
