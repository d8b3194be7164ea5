#pragma once

#include "ui/widgets/paging.h"

/// Shows a list on plates, page by page or all at once, with a page bar and a notice for when it is empty. A screen
/// holds one and says how a plate is filled; docs/ui.md has an example. Pages and entries count from 0, and the page
/// shown is always one that exists.
class PagedList : public Component {
public:
    /// For a list whose pages the server supplies: asked for a page in place of turning to it. The bar stays on the
    /// page shown until `ShowFetched`.
    Callback<int> fetchPage;
    /// After the plates have been filled, with the page.
    Callback<int> onPageShown;

    /// `fill(Plate&, int index)` shows an entry on a plate, which may have shown another before.
    template <class Plate, class Fill>
    void FillWith(engine::Owner owner, Fill fill) {
        fill_ = {owner, [fill](Handle<Node> plate, int index) { fill(*plate->Get<Plate>(), index); }};
    }
    /// Replaces the plates with new ones below `plateRoot`, for a list whose kind of plate varies.
    void MakePlates(const engine::Template& plate, int count);

    /// Shows a list of `count` entries, opened at the page that holds `entry`.
    void Show(int count, int entry = 0);
    /// Opens at the first entry that matches, or else at the start.
    template <class Entries, class Predicate>
    void ShowAt(const Entries& entries, Predicate matches) {
        const auto found = std::ranges::find_if(entries, matches);
        Show(static_cast<int>(entries.size()), found == entries.end() ? 0 : static_cast<int>(found - entries.begin()));
    }
    /// The list has changed: stays on the page, if that still exists.
    void Refresh(int count) { Show(count, page_ * PageSize()); }
    void ShowPage(int page);
    /// The server's `rows` entries of one page, out of `total`. They are filled by their index within the page.
    void ShowFetched(int page, int rows, int total);
    /// Neither plates nor pages nor the notice, as while a list is on its way.
    void Clear();

    /// Moves a list's one selection mark onto the shown plate that matches, or hides it.
    template <class Plate, class Predicate>
    void PlaceMark(const Handle<Node>& mark, Predicate matches) const {
        const auto plate = std::ranges::find_if(
            plates_, [&](const Handle<Node>& node) { return node->IsActiveSelf() && matches(*node->Get<Plate>()); });
        mark->SetActive(plate != plates_.end());
        if (plate != plates_.end()) mark->SetParent(*plate);
    }

    int Page() const { return page_; }
    int PageSize() const { return static_cast<int>(plates_.size()); }
    const std::vector<Handle<Node>>& Plates() const { return plates_; }

    /// Ignored in the frame in which a page was filled.
    void OnClickPageButton(int page);

    void Bind(Fields& f) override;

protected:
    void OnCreate() override;

private:
    void Open(int page, int count);
    void AddPlates(int count);
    void FillPlates(int first, int end);

    std::vector<Handle<Node>> plates_;
    Handle<Node> plateRoot_, emptyNotice_;
    Handle<PageControl> pageBar_;
    bool hidesIdleBar_ = false;
    /// Copies plates until each entry has one, in place of paging.
    bool showsAll_ = false;

    Callback<Handle<Node>, int> fill_;
    int count_ = 0, page_ = 0;
    std::optional<std::int64_t> filledInFrame_;
};
