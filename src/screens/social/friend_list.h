#pragma once

#include "screens/social/friend_list_contents.h"
#include "screens/social/friend_menu_buttons.h"

class CostumeSpecsWindow;

/// The last friend list reply. The friend list screen asks for it; the other three show what it left.
struct FriendListArgments {
    /// How many players have entered this one's invitation id, and how many may.
    static int inviteCount, maxInviteCount;
    static int maxFriendCount;
    static RefList<OrsolResponse::Friend> friends, requests;
    /// 1 once the reward for posting the invitation has been received.
    static int getTweetBonus;
};

/// Base of the two screens that list players.
class FriendListScreen : public Component {
public:
    void Bind(Fields& f) override;

protected:
    using Friend = Ref<OrsolResponse::Friend>;

    void OnCreate() override;
    /// Fills `FriendListArgments` and shows the list.
    Routine GetFriendList();

    virtual void ShowList() = 0;
    /// Connects the buttons of a player's card.
    virtual void OfferActions(CostumeSpecsWindow& card) = 0;

    Handle<FriendListContents> listContents_;

private:
    void ShowCard(Friend player);

    Handle<FriendMenuButtons> menuButtons_;
};

class FriendList : public FriendListScreen {
protected:
    void OnCreate() override;
    void ShowList() override;
    void OfferActions(CostumeSpecsWindow& card) override;

private:
    Routine FriendRemove(std::string invitationId);
};

/// The players who have asked for friendship.
class FriendRequest : public FriendListScreen {
public:
    void Bind(Fields& f) override;

protected:
    void OnCreate() override;
    void ShowList() override;
    void OfferActions(CostumeSpecsWindow& card) override;

private:
    Routine OnRejectButtonClicked();
    Routine FriendApprove(std::string invitationId);
    /// An empty id rejects all.
    Routine FriendReject(std::string invitationId);

    Handle<Button> rejectButton_;
};
