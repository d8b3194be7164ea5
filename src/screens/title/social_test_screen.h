#pragma once

#include "net/twitter.h"
#include "ui/widgets/triggers.h"

/// For developers: drives the social network's OAuth flow by hand. Its layout is "Debug/SocialTest", which no scene of
/// the game uses. The tokens live only here.
class Main : public Component {
public:
    void OnClickGetPINCodeButton();
    void OnClickAuthPINCodeButton();
    void OnClickTweetButton();
    void OnClickTweetWithMediaButton();

    void Bind(Fields& f) override;

protected:
    void OnStart() override;

private:
    void OnRequestTokenCallback(bool success, Ref<Twitter::RequestTokenResponse> response);
    void OnAccessTokenCallback(bool success, Ref<Twitter::AccessTokenResponse> response);
    void OnPostTweet(bool success, const std::string& reply);

    Handle<InputField> pinField_, tweetField_;
    Handle<MouseDownEvent> link_;
    Twitter::RequestTokenResponse requestToken_;
    Twitter::AccessTokenResponse accessToken_;
};
