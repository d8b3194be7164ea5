#pragma once

#include "screens/room/editor/controller_data.h"

namespace Diorama {

class Main;

/// The tabs of the things that can be added; an entry's `category`.
ENGINE_ENUM(LoadType, Bg, Member, Enemy, ItemL, ItemM, ItemS, Other)

/// The catalogue sorted into those tabs, each of which remembers where the player was.
class LoadTabs {
public:
    struct Tab {
        std::vector<Stare> entries;
        Stare selected;
        int page = 0;

        std::string SelectedName() const { return selected ? selected->name : ""; }
        int SelectedCost() const { return selected ? selected->cost : 0; }
    };

    explicit LoadTabs(const std::vector<Stare>& catalogue);

    Tab& operator[](LoadType type) { return tabs_.at(static_cast<std::size_t>(type)); }

private:
    std::array<Tab, 7> tabs_;
};

/// The toggles below the node are the tabs, in order. Switches `first` on, and reports each one that the player picks.
void ListenToTabs(Node& toggles, LoadType first, const Callback<LoadType>& picked);

}  // namespace Diorama
