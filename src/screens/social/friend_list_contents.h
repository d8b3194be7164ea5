#pragma once

#include "data/records/friend.h"
#include "ui/costume/costume_icon.h"
#include "ui/widgets/paged_list.h"

/// One row of a list of players.
class FriendListPanel : public Component {
public:
    /// For a tap on the row or on its detail button.
    Callback<Ref<OrsolResponse::Friend>> onTapped;

    void SetData(Ref<OrsolResponse::Friend> player);
    void Bind(Fields& f) override;

private:
    void OnDetailButtonClicked() { onTapped(friend_); }

    Handle<CostumeIconA> costumeIcon_;
    Handle<Node> friendMark_;
    Handle<Text> userRank_, userName_, lastPlayTimeText_;
    Ref<OrsolResponse::Friend> friend_;
};

/// The friends or the applicants, in the order of `GameData::friendSortArgments`, with a count and a sort button.
class FriendListContents : public Component {
public:
    Callback<Ref<OrsolResponse::Friend>> onFriendSelected;
    /// Gets the sorted list whenever it is set or sorted again.
    Callback<RefList<OrsolResponse::Friend>> onUpdateList;

    void SetData(RefList<OrsolResponse::Friend> players, int maximum);
    void Bind(Fields& f) override;

private:
    /// Sorts, and shows that page or the last one before it.
    void UpdateList(int page);
    void OnClickSortButton();

    Handle<PagedList> list_;
    Handle<Node> goNoFriends_;
    Handle<Text> haveCountText_, maxCountText_;
    /// Absent until the first `SetData`.
    RefList<OrsolResponse::Friend> srcFriendData_, sortedFriendData_;
};
