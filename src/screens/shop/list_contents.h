#pragma once

#include "data/list.h"
#include "ui/widgets/paged_list.h"

/// A paged list of a reply's records, each on a `Plate` that has `SetData(record)` and an `onTapped` like this one's.
template <class Record, class Plate>
class ListContents : public Component {
public:
    Callback<Ref<Record>> onTapped;
    Callback<RefList<Record>> onUpdateList;

    /// Shows the first page.
    void SetData(RefList<Record> records) {
        srcData_ = std::move(records);
        UpdateList();
    }
    /// For a caller that has changed the list in place.
    void UpdateList() {
        goList_->SetActive(!srcData_.empty());
        FinishUpdateList();
        pages_->FillWith<Plate>(this, [this](Plate& plate, int index) {
            plate.SetData(srcData_[index]);
            plate.onTapped = onTapped;
        });
        pages_->Show(srcData_.size());
    }
    void FinishUpdateList() { onUpdateList(srcData_); }

    void Bind(Fields& f) override {
        f("goList", goList_);
        f("pages", pages_);
    }

private:
    Handle<Node> goList_;
    Handle<PagedList> pages_;
    RefList<Record> srcData_;
};
