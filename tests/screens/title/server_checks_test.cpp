/*
 * Queues replies on a fake server, runs the status check, the platform account check and the
 * social test screen against them, and compares what they leave behind in server addresses, stored
 * account and later requests. Replies are used in the order in which they were queued, so each
 * must be in place before the request that is to receive it.
 */
#include "app/local_save_data.h"
#include "app/session.h"
#include "data/game_data.h"
#include "kp/device.h"
#include "net/network_api.h"
#include "screens/title/social_test_screen.h"
#include "screens/title/title.h"
#include "tests/net/net_test.h"

using testing::HasSubstr;

namespace {

/// The requests that no screen of this edition makes, and that the sandbox therefore does not answer.
class ServerChecks : public NetTest {
protected:
    // Steps the engine until the coroutine has stored its result, pressing OK on any open dialog
    // because a check may be waiting for that. If the steps run out, the expectation fails and the
    // result is false.
    bool Run(Task<bool> check) {
        std::optional<bool> outcome;
        engine::RoutineRunner::StartNow(scope, Store(std::move(check), &outcome));
        EXPECT_TRUE(StepUntil([&] {
            if (dialogs->IsOpen()) dialogs->Press(ButtonType::OK);
            return outcome.has_value();
        }));
        return outcome.value_or(false);
    }

private:
    static Routine Store(Task<bool> check, std::optional<bool>* outcome) { *outcome = co_await std::move(check); }
};

TEST_F(ServerChecks, TheStatusCheckGoesToTheConfiguredServerAndMaySwitchToTheReviewOnes) {
    server.Queue(
        FakeServer::Reply(0, R"("extra_data":{"is_review":1,"url":"https://api.example,https://cdn.example/"})"));
    EXPECT_TRUE(Run(Title::Status()));
    EXPECT_TRUE(GameData::IsReview);
    EXPECT_EQ(NetworkConst::GetResourceBaseURL(), "https://cdn.example/");

    // Nothing is queued for this second check, and it has to undo the first: review mode goes off
    // and the configured address returns.
    EXPECT_TRUE(Run(Title::Status()));
    EXPECT_FALSE(GameData::IsReview);
    EXPECT_EQ(NetworkConst::GetApiBaseURL(), server.url);
}

TEST_F(ServerChecks, APlatformAccountReplacesOrClearsTheStoredOne) {
    const auto stored = [] {
        LocalSaveData record;
        record.Read();
        return Format("{0}/{1}/{2}", record.UserID, record.GUID, record.InivitationID);
    };
    Session::StoreAccount("1", "old", "invite");
    server.Queue(FakeServer::Reply(330));
    EXPECT_FALSE(Run(Title::QevCheck("q")));
    EXPECT_EQ(stored(), "1/old/invite");

    server.Queue(FakeServer::Reply(0, R"("user_data":{"user_id":"2","guid":"new"})"));
    EXPECT_TRUE(Run(Title::QevCheck("q")));
    EXPECT_EQ(stored(), "2/new/invite");

    // User id "0" clears the user and invitation ids but keeps the GUID, so "2/new/invite" becomes
    // "/new/".
    server.Queue(FakeServer::Reply(0, R"("user_data":{"user_id":"0"})"));
    EXPECT_TRUE(Run(Title::QevCheck("q")));
    EXPECT_EQ(stored(), "/new/");
    EXPECT_EQ(NetworkAPI::UserID, "");
}

TEST_F(ServerChecks, TheSocialTestScreenCarriesEachTokenIntoTheNextRequest) {
    const auto device = Kp::RecordingDevice::Install();
    const auto screen = engine::Instantiate<Main>("Debug/SocialTest");
    screen->GetNode().FindDeep("pinField")->Get<InputField>()->SetText("1234");
    screen->GetNode().FindDeep("tweetField")->Get<InputField>()->SetText("hello");
    // Five replies serve four buttons, since the last one sends two requests: the upload yields id
    // 77 and the post after it carries that id.
    server.Queue({"oauth_token=asked&oauth_token_secret=a"});
    server.Queue({"oauth_token=granted&oauth_token_secret=b&user_id=1&screen_name=n"});
    server.Queue({"done"});
    server.Queue({R"({"media_id_string":"77"})"});
    server.Queue({"done"});
    // The condition below stays false, so each press gets its full 10 steps to finish its requests
    // before the next button needs their token.
    for (const char* button : {"GetPINCode", "AuthPINCode", "Tweet", "TweetWithMedia"}) {
        screen->GetNode().SendMessage(Format("OnClick{0}Button", button));
        (void)StepUntil([] { return false; }, 10);
    }

    EXPECT_THAT(device->openedUrls, testing::ElementsAre(server.url + "/oauth/authenticate?oauth_token=asked"));
    const auto requests = server.Requests();
    ASSERT_EQ(requests.size(), 5u);
    EXPECT_THAT(requests[1].authorization, HasSubstr(R"(oauth_token="asked",oauth_verifier="1234")"));
    EXPECT_THAT(requests[2].authorization, HasSubstr(R"(oauth_token="granted")"));
    EXPECT_EQ(requests[2].body, "status=hello");
    EXPECT_THAT(requests[4].body, HasSubstr("media_ids=77"));
}

}  // namespace
