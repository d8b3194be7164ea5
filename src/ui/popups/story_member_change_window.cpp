/*
 * Loads the member selection popup for stories from its prefab, still unfilled.
 */
#include "ui/popups/story_member_change_window.h"

ENGINE_COMPONENT(StoryMemberChangeWindow);

Handle<StoryMemberChangeWindow> StoryMemberChangeWindow::CreateWindow() {
    return LoadTemplate<StoryMemberChangeWindow>("Prefabs/StoryMemberChangeWindow");
}
