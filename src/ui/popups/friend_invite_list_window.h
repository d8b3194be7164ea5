#pragma once

#include "data/records/battle.h"
#include "ui/popups/base_dialog.h"

/// Sends a friend request and tells the player how it went. Ends when that box has closed.
Routine SendFriendRequest(std::string invitationId);

/// One participant of a raid.
class FriendInvitePanel : public Component {
public:
    /// The first two rows get a medal.
    void SetData(Ref<OrsolResponse::EntrantList::Entrant> entrant, int rowIndex);
    void Bind(Fields& f) override;

private:
    Routine OnClickInvite() { return SendFriendRequest(entrant_->invitationId); }

    Handle<Node> costumeIconRoot_, inviteButton_;
    Handle<Text> userRank_, userName_, contribution_, damage_;
    std::vector<Handle<Image>> badgeImages_;
    /// Host, first row, second row.
    std::vector<Ref<engine::Sprite>> badges_;
    Ref<OrsolResponse::EntrantList::Entrant> entrant_;
};

/// The participants of a raid, each with a button that asks for their friendship.
class FriendInviteListWindow : public Orsol::UI::BaseDialog {
public:
    /// The caller shows it.
    static Handle<FriendInviteListWindow> CreateWindow(const Ref<OrsolResponse::EntrantList>& entrants);

    void SetData(const Ref<OrsolResponse::EntrantList>& entrants);
    void Bind(Fields& f) override;

private:
    Ref<engine::Template> plateTemplate_;
    Handle<Node> goContent_;
};
