#pragma once

#include "screens/quest/raid_plate.h"
#include "ui/widgets/paged_list.h"
#include "ui/widgets/tab_bar.h"

namespace Orsol {

/// Raids to join, results not yet seen, past raids and the search by id. It opens on the tab in `RaidSelectArgments`.
class RaidSelect : public Component {
public:
    using Type = RaidSelectType;

    void Bind(Fields& f) override;

protected:
    void OnStart() override;

private:
    const Handle<PagedList>& CurrentList() const;
    void OnTabChanged(int index);
    Routine Reload(Type tab, std::string passphrase);
    const char* EmptyText() const;

    void ActivePlateClicked(Ref<RaidData> raid);
    void UnidentifiedPlateClicked(Ref<RaidData> raid);
    void HistoryPlateClicked(Ref<RaidData> raid);
    void OnSearchButtonClicked();

    Handle<Node> sentinel_, search_;
    Handle<TabBar> menu_;
    Handle<PageControl> pager_;
    Handle<Text> emptyText_;
    Handle<PagedList> active_, unidentified_, history_, searchResult_;
    Handle<InputField> inputField_;
    RefList<RaidData> rows_;
    /// The first tab then stands for the event's raids.
    bool isEvent_ = false;
};

}  // namespace Orsol
