#pragma once

#include "screens/quest/raid_plate.h"
#include "ui/button_helpers.h"
#include "ui/paging.h"

namespace Orsol {

/// The tabs of the raid list.
class RaidMenu : public Component {
public:
    Callback<RaidSelectType> MenuClicked;
    /// The first tab then stands for the event's raids.
    bool IsEvent = false;

    /// Shows that tab as selected.
    void Init(RaidSelectType tab);
    void SetUnidentifiedBadge(bool shown) { badge_->SetActive(shown); }
    void OnActiveButtonClicked() { OnTabClicked(IsEvent ? RaidSelectType::ActiveEvent : RaidSelectType::Active); }
    void OnTabClicked(RaidSelectType tab);

    void Bind(Fields& f) override;

private:
    Handle<ButtonSpriteSwap> active_, unidentified_, history_, search_;
    Handle<Node> badge_;
};

/// Raids to join, results not yet seen, past raids and the search by id. It opens on the tab in `RaidSelectArgments`.
class RaidSelect : public Component {
public:
    using Type = RaidSelectType;

    void Bind(Fields& f) override;

protected:
    void OnStart() override;

private:
    const Handle<RaidPlateList>& CurrentList() const;
    void OnTabChanged(Type tab);
    Routine Reload(Type tab, std::string passphrase);
    void ShowPage(int pageIndex);
    const char* EmptyText() const;

    void ActivePlateClicked(Ref<RaidData> raid);
    void UnidentifiedPlateClicked(Ref<RaidData> raid);
    void HistoryPlateClicked(Ref<RaidData> raid);
    void OnSearchButtonClicked();

    Handle<Node> sentinel_, search_;
    Handle<RaidMenu> menu_;
    Handle<PageControl> pager_;
    Handle<Text> emptyText_;
    Handle<RaidPlateList> active_, unidentified_, history_, searchResult_;
    Handle<InputField> inputField_;
    RefList<RaidData> rows_;
};

}  // namespace Orsol
