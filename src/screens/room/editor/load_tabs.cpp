/*
 * Sorts catalogue entries into tabs by category, and connects a row of toggles to a callback that
 * learns which tab was picked.
 */
#include "screens/room/editor/load_tabs.h"

#include "app/sound_helper.h"
#include "engine/ui/ui.h"

namespace Diorama {

LoadTabs::LoadTabs(const std::vector<Stare>& catalogue) {
    using enum StaresListType;
    for (const Stare& entry : catalogue) {
        const auto type = TypeOf(entry);
        const bool placeable = type == Bg || type == Unique || type == Object || type == Chara;
        // Entries of another type, or with a category outside 0 to 6, appear in no tab.
        if (placeable && entry->category >= 0 && entry->category < std::ssize(tabs_))
            tabs_[entry->category].entries.push_back(entry);
    }
}

void ListenToTabs(Node& toggles, LoadType first, const Callback<LoadType>& picked) {
    int index = 0;
    // Inactive toggles are counted too, or a hidden one would shift the types of those after it.
    for (const auto& toggle : toggles.GetAllInChildren<Toggle>(engine::Inactive::Include)) {
        const auto type = static_cast<LoadType>(index++);
        // Done silently and before the listener is added, so it neither plays a sound nor reports;
        // the caller shows the first tab itself.
        if (type == first) toggle->SetOnSilently(true);
        toggle->onValueChanged.Add({picked.GetOwner(), [=](bool on) {
                                        if (!on) return;
                                        PlayOk();
                                        picked(type);
                                    }});
    }
}

}  // namespace Diorama
