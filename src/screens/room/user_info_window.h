#pragma once

#include "screens/room/room_panel.h"
#include "ui/popups/base_dialog.h"

/// One player's room profile and posts, with the button to follow or stop following.
class DioramaUserInfoWindow : public Orsol::UI::BaseDialog {
public:
    ENGINE_MEMBER_ENUM(ListViewType, Popularity, Newest)
    using User = Ref<OrsolResponse::DioramaUser>;
    static constexpr int MaxListCount = 30;

    /// Gets true after either change, also when the popup has closed meanwhile.
    Callback<bool> onFollowStatChanged;

    static Handle<DioramaUserInfoWindow> CreateWindow(std::string invitationId, User data, bool isMyself);

    void Bind(Fields& f) override;

private:
    void SetData(std::string invitationId, User data, bool isMyself);
    void ShowFollowState();
    void SetListData(ListViewType type);
    void OnClickSwitchButton();
    void OnClickFollowButton();
    static Routine ChangeFollow(Handle<DioramaUserInfoWindow> popup);

    Handle<Node> goCostumeIconContainer_, followButton_, unfollowButton_;
    Handle<Text> userNameText_, likeCount_, followerCount_, lastUploadDate_, listTitleText_;
    Handle<ScrollRect> scrollRect_;
    Handle<PagedList> list_;

    std::string invitationId_;
    User userData_;
    ListViewType listViewType_ = ListViewType::Popularity;
    bool isMyself_ = false;
    engine::RoutineHandle changing_;
};

/// Looks a player up by invitation id, and shows the profile or says that there is none.
Routine ShowRoomUser(std::string invitationId, Callback<bool> onFollowStatChanged = nullptr);
