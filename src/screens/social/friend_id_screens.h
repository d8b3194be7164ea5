#pragma once

#include "ui/widgets/button_effects.h"

class FriendMenuButtons;

/// Base of the two screens that show the player's invitation id and take another's.
class FriendIdScreen : public Component {
public:
    void Bind(Fields& f) override;

protected:
    void OnCreate() override;
    /// Gets an id of the right length.
    virtual Routine Send(std::string invitationId) = 0;

private:
    void ValueChangedCheck();
    void OnMyIDCopyButtonClicked();
    void OnSendIDButtonClicked();

    Handle<Text> myInvitationIDText_;
    Handle<InputField> inputField_;
    Handle<Button> okButton_;
    engine::RoutineHandle sending_;
};

/// Looks a player up and asks for friendship.
class FriendSearch : public FriendIdScreen {
public:
    void Bind(Fields& f) override;

protected:
    Routine Send(std::string invitationId) override;

private:
    Routine FriendRequest(std::string invitationId);

    Handle<FriendMenuButtons> menuButtons_;
};

/// Takes the inviter's id, once, and posts the player's own.
class FriendInvitation : public FriendIdScreen {
public:
    void Bind(Fields& f) override;

protected:
    void OnCreate() override;
    void OnStart() override;
    Routine Send(std::string invitationId) override;

private:
    /// The form, while the id is empty.
    void ShowInviter(const std::string& invitationId);
    void ShowTweetBonus();
    void OnTweetButtonClicked();
    Routine GetTweetBonus();

    Handle<Text> invitationCountText_, inputedIDText_;
    Handle<Node> goInputWindow_, goInputedWindow_, goTweetedMark_;
    Handle<ButtonSpriteSwap> buttonSpriteSwap_;
    Handle<Image> banner_;
    engine::RoutineHandle claiming_;
};
