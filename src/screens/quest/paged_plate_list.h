#pragma once

#include "data/list.h"
#include "ui/button_helpers.h"
#include "ui/paging.h"

/// Base of the quest and stage lists: one column of plates, which are made once and refilled for each page.
class PagedPlateList : public Component {
public:
    /// Ignored while a page is being filled.
    void OnClickPageButton(int pageIndex);

    void Bind(Fields& f) override;

protected:
    /// Replaces the plates and opens a page.
    void Build(const engine::Template& plate, int countPerPage, int dataCount, int pageIndex);
    /// Shows entry `index` on a plate.
    virtual void Fill(Node& plate, int index) = 0;

    /// The page of the first entry that matches; 0 when none does.
    template <class T, class Predicate>
    static int PageOf(const List<T>& entries, int countPerPage, Predicate matches) {
        const auto found = std::ranges::find_if(entries, matches);
        return found == entries.end() ? 0 : static_cast<int>(found - entries.begin()) / countPerPage;
    }

private:
    Routine SetPanelData(int pageIndex);

    Handle<Node> goNoContentsText_;
    Handle<PageControl> pageControlScript_;
    Handle<AutoLayoutGroup> autoLayout_;
    std::vector<Handle<Node>> panels_;
    int dataCount_ = 0, shownPage_ = 0;
    bool isCreated_ = false;
};
