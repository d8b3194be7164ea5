#pragma once

#include "data/records/room.h"
#include "ui/widgets/paged_list.h"

using FollowedUser = Ref<OrsolResponse::DioramaFollowUserData>;

class DioramaFollowUserPanel : public Component {
public:
    Callback<FollowedUser> onClick;

    void SetData(FollowedUser data);
    void Bind(Fields& f) override;

private:
    void OnClick();

    Handle<Image> thumbnail_;
    Handle<Text> userNameText_, follwerCountText_, likeCountText_, lastUploadDateText_;
    FollowedUser panelData_;
};

/// The players whom the player follows, and the searches for a player and for a room.
class DioramaFollow : public Component {
public:
    void Bind(Fields& f) override;

protected:
    void OnStart() override;

private:
    /// Stays on the page shown.
    Routine GetFollowList();
    Routine UserSearch(std::string invitationId);
    /// Labels the sort button too.
    void SortList();

    void OnClickSortButton();
    void OnClickUserSearchButton();
    void OnClickRoomSearchButton();

    Handle<Text> sortButtonText_, followCountText_;
    Handle<PagedList> list_;
    RefList<OrsolResponse::DioramaFollowUserData> followed_;
};
