#pragma once

#include "data/records/item.h"
#include "data/stares_list_type.h"
#include "screens/member/member_view_events.h"
#include "ui/widgets/paged_list.h"

class MemberViewStaresBtn : public Component {
public:
    void SetData(Ref<OrsolResponse::Stares> entry, Callback<Ref<OrsolResponse::Stares>> clickedAction);
    int StaresNo() const { return entry_->no; }

    void Bind(Fields& f) override;

private:
    void OnClicked() { clickedAction_(entry_); }

    Handle<Text> caption_;
    Ref<OrsolResponse::Stares> entry_;
    Callback<Ref<OrsolResponse::Stares>> clickedAction_;
};

/// The viewer's poses, faces or backgrounds. Choosing one runs its script.
class MemberViewItemList : public Component {
public:
    /// Opens at the entry of that kind that was chosen last, or else at the first, with which the viewer begins.
    void SetData(RefList<OrsolResponse::Stares> list, StaresListType type);
    /// Forgets the pose and the face.
    void Reset();

    void Bind(Fields& f) override;

protected:
    void OnCreate() override;

private:
    /// The number of the entry that the stage shows; 0 for none.
    int Selected() const;
    void PlaceMark();
    void Select(const OrsolResponse::Stares& entry);
    void OnTapIcon(Ref<OrsolResponse::Stares> entry);
    Routine ChangeBackground(Ref<OrsolResponse::Stares> entry);

    Handle<PagedList> pages_;
    Handle<Node> goSelectedMark_;
    Handle<MemberViewSpecialEvent> memberSpecialEvent_;
    RefList<OrsolResponse::Stares> staresList_;
    StaresListType listType_ = StaresListType::None;
    std::map<StaresListType, int> selectedNumbers_;
};
