#include "screens/title/social_test_screen.h"

#include "kp/device.h"
#include "kp/settings.h"
#include "net/network_const.h"

namespace {

/// A PNG of one pixel.
constexpr auto kPicture =
    "iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAIAAACQd1PeAAAADElEQVQI12Pw3/QfAANUAgFHT6CCAAAAAElFTkSuQmCC";

Twitter::Consumer Consumer() { return {Kp::Settings::Current().consumerKey, Kp::Settings::Current().consumerSecret}; }

}  // namespace

ENGINE_COMPONENT_AS(Main, "SocialTestScreen");

void Main::Bind(Fields& f) {
    f("pinField", pinField_);
    f("tweetField", tweetField_);
    f("link", link_);
    f.Handler("OnClickGetPINCodeButton", this, &Main::OnClickGetPINCodeButton);
    f.Handler("OnClickAuthPINCodeButton", this, &Main::OnClickAuthPINCodeButton);
    f.Handler("OnClickTweetButton", this, &Main::OnClickTweetButton);
    f.Handler("OnClickTweetWithMediaButton", this, &Main::OnClickTweetWithMediaButton);
}

void Main::OnStart() {
    link_->onMouseDown = {this, [] { Kp::Utility::SocialUtility::OpenURL(NetworkConst::GetHomePage()); }};
}

void Main::OnClickGetPINCodeButton() {
    StartRoutine(Twitter::API::GetRequestToken(Consumer(), {this, &Main::OnRequestTokenCallback}));
}

void Main::OnClickAuthPINCodeButton() {
    StartRoutine(Twitter::API::GetAccessToken(Consumer(), requestToken_.Token, pinField_->GetText(),
                                              {this, &Main::OnAccessTokenCallback}));
}

void Main::OnClickTweetButton() {
    StartRoutine(Twitter::API::PostTweet(tweetField_->GetText(), Consumer(), accessToken_, {this, &Main::OnPostTweet}));
}

void Main::OnClickTweetWithMediaButton() {
    StartRoutine(Twitter::API::PostTweetWithBase64Media("画像とうこう\n#ハッシュタグ", kPicture, Consumer(),
                                                        accessToken_, {this, &Main::OnPostTweet}));
}

void Main::OnRequestTokenCallback(bool success, Ref<Twitter::RequestTokenResponse> response) {
    if (!success) return Log::Warning("OnRequestTokenCallback - failed.");
    requestToken_ = *response;
    Twitter::API::OpenAuthorizationPage(requestToken_.Token);
}

void Main::OnAccessTokenCallback(bool success, Ref<Twitter::AccessTokenResponse> response) {
    if (!success) return Log::Warning("OnAccessTokenCallback - failed.");
    accessToken_ = {response->Token, response->TokenSecret, "", ""};
}

void Main::OnPostTweet(bool success, const std::string& reply) {
    Log::Info("OnPostTweet - {0}", success ? "succedded." : "failed.");
    if (success) Log::Info("{0}", reply);
}
