/*
 * Checks OAuth signing, the two token requests and posting with and without a picture. The signing
 * functions are called directly and compared with published results. The others run as coroutines
 * against the local server, and their callbacks add to or replace one result string, which the
 * test reads once Run has returned.
 */
#include "net/twitter.h"

#include "net/account_extensions.h"
#include "tests/net/net_test.h"

namespace {

using namespace Twitter;
using testing::HasSubstr;

class OAuth : public NetTest {
protected:
    void Run(Routine routine) {
        const auto running = engine::RoutineRunner::StartNow(scope, std::move(routine));
        ASSERT_TRUE(StepUntil([&] { return !running.IsRunning(); }));
    }
    PostTweetCallback Note() {
        // A success flag is written as True or False, followed by a blank and the text, so "False
        // " means a failure with empty text.
        return {scope, [this](bool success, const std::string& text) { result = Format("{0} {1}", success, text); }};
    }

    const Consumer consumer{"key", "consumer-secret"};
    const AccessTokenResponse access{"token", "token-secret"};
    std::string result;
};

TEST_F(OAuth, SignaturesMatchTheExamplesOfRfc5849) {
    API::Parameters parameters{{"oauth_consumer_key", "dpf43f3p2l4k3l03"},
                               {"oauth_consumer_secret", "kd24iq12o263ja94"},
                               {"oauth_signature_method", "HMAC-SHA1"},
                               {"oauth_timestamp", "137131200"},
                               {"oauth_nonce", "wIjqoS"},
                               {"oauth_callback", "http://printer.example.com/ready"}};
    // The secrets and the callback are given as parameters but do not appear in the header. They
    // still count for the signature, which would not match the example otherwise. The default port
    // 443 in the address must not count.
    EXPECT_EQ(API::GetFinalOAuthHeader("POST", "https://photos.example.net:443/initiate", parameters),
              R"(OAuth realm="Twitter API",oauth_consumer_key="dpf43f3p2l4k3l03",oauth_nonce="wIjqoS",)"
              R"(oauth_signature_method="HMAC-SHA1",oauth_timestamp="137131200",)"
              R"(oauth_signature="74KNZJeDHnMBp0EMJ9ZHt%2FXKycU%3D")");

    parameters.erase("oauth_callback");
    parameters["oauth_timestamp"] = "137131202";
    parameters["oauth_nonce"] = "chapoH";
    // The file name is passed as a parameter as well as in the address. The signature takes it
    // from here, since normalizing an address cuts off the query, as the 8080 line below shows;
    // that line also shows that an unusual port stays.
    parameters.insert({{"oauth_token", "nnpp935s01sl7vtp"},
                       {"oauth_token_secret", "pfsferu6ol9j7j98"},
                       {"file", "vacation.jpg"},
                       {"size", "original"}});
    EXPECT_EQ(API::GenerateSignature("GET", "http://Photos.example.net/photos?file=vacation.jpg", parameters),
              "MdpQcU8iPSUjWoN/UDMsK2sui9I=");
    EXPECT_EQ(API::NormalizeUrl("https://www.example.net:8080/?q=1"), "https://www.example.net:8080/");
    // The accented letter is two UTF-8 bytes and becomes two escapes. The exclamation mark is
    // escaped too, while the tilde stays as it is.
    EXPECT_EQ(API::UrlEncode("é !~"), "%C3%A9%20%21~");
}

TEST_F(OAuth, ATokenReplyMustBeWhole) {
    const RequestTokenCallback requested{
        scope, [this](bool success, Ref<RequestTokenResponse> token) { result += success ? token->TokenSecret : "-"; }};
    const AccessTokenCallback granted{
        scope, [this](bool success, Ref<AccessTokenResponse> token) { result += success ? token->ScreenName : "-"; }};
    server.Queue({"oauth_token=a"});
    // Queued twice because the same text is whole for a request token but lacks the screen name
    // for an access token. The four answers therefore give "-", "b", "-" and "n".
    server.Queue({"oauth_token=a&oauth_token_secret=b"}, 2);
    server.Queue({"oauth_token=a&oauth_token_secret=b&user_id=1&screen_name=n"});
    for (int i = 0; i < 2; ++i) Run(API::GetRequestToken(consumer, requested));
    for (int i = 0; i < 2; ++i) Run(API::GetAccessToken(consumer, "a", "1234", granted));
    EXPECT_EQ(result, "-b-n");
    EXPECT_EQ(server.Requests().at(0).body, "oauth_callback=oob");
    EXPECT_THAT(server.Requests().at(3).authorization, HasSubstr(R"(oauth_verifier="1234")"));
}

TEST_F(OAuth, PostsCountCharactersAndCarryTheUploadedPicture) {
    // Each of these characters takes three bytes in UTF-8, so 140 of them pass only if characters
    // are counted, not bytes.
    const auto text = [](int length) { return engine::ToUtf8(std::u32string(length, U'あ')); };
    Run(API::PostTweet(text(141), consumer, access, Note()));
    EXPECT_EQ(result, "False ");
    server.Queue({"<error>busy</error>"});
    Run(API::PostTweet(text(140), consumer, access, Note()));
    EXPECT_EQ(result, "False ");
    // Only the text of 140 was sent. The one of 141 was refused beforehand, and the error text
    // made the other fail although its status was 200.
    EXPECT_EQ(server.Requests().size(), 1u);

    server.Queue({R"({"media_id_string":"77"})"});
    server.Queue({"done"});
    Run(API::PostTweetWithMedia("a b", "fo", consumer, access, Note()));
    EXPECT_EQ(result, "True done");
    // "fo" is Zm8= in Base64, and its equals sign is escaped for the form body. The id from this
    // upload's reply then goes into the post that follows.
    EXPECT_EQ(server.Requests().at(1).body, "media=Zm8%3D");
    EXPECT_EQ(server.Requests().at(2).body, "media_ids=77&status=a%20b");
    EXPECT_THAT(server.Requests().at(2).authorization, testing::Not(HasSubstr("secret")));
}

TEST(AccountExtensionsTest, MailAddressesAreTestedForTheirSyntax) {
    for (const char* address : {"a@b.example", "First.Last+tag@Mail-1.Example.COM"})
        EXPECT_TRUE(AccountExtensions::IsValidEmail(address)) << address;
    for (const char* address :
         {"", "a", "a@b", "@b.example", "a@b@c.example", "a..b@c.example", "a@b.", "a b@c.example"})
        EXPECT_FALSE(AccountExtensions::IsValidEmail(address)) << address;
}

}  // namespace
