// Posts to the social network. The sandbox speaks to none: a link is only noted, and a post goes nowhere.

#include "sandbox/server/database.h"
#include "sandbox/server/deeds.h"
#include "sandbox/server/endpoint.h"
#include "sandbox/server/vote_calendar.h"

namespace sandbox {
namespace {

// clang-format off
struct SocialLink {
    static constexpr const char* kTopic = "social_link";
    RECORD_FIELDS(
        (bool, linked, "linked")
    )
};
// clang-format on

constexpr int kNotLinked = 640;

// Refuses until `Link` has set the flag, and does so before anything is counted, so a refused
// attempt earns neither the deed nor the vote.
void Share(Call& call) {
    if (!call.player.State<SocialLink>().linked)
        throw Refusal(kNotLinked, "アカウントが連携されていません。\n連携ページを開きますか？");
    CountDeed(call.player, Deed::Share);
    VoteWithShare(call.player, call.Int("id"), call.Int("chara_id"));
}
const Endpoint tweetDiorama{"/tweetDiorama", Share};

// Both texts enter the page as they stand, so they must already be valid HTML. The title is used
// twice, for the tab and for the heading.
Page::Content Notice(std::string_view title, std::string_view text) {
    return {Format(R"(<!DOCTYPE html><html lang="ja"><head><meta charset="utf-8"><title>{0}</title></head>)"
                   R"(<body style="font-family: sans-serif; margin: 3em"><h1>{0}</h1><p>{1}</p></body></html>)",
                   title, text)};
}

std::optional<Page::Content> Link(const Page::Visit& visit) {
    auto player = visit.database.PlayerByInvitation(visit.query("invitation_id"));
    if (!player) return Notice("連携できませんでした", "プレイヤーが見つかりません。");
    player->State<SocialLink>().linked = true;
    // The flag was set on the player looked up here, so it is written back before the page says to
    // post again.
    visit.database.Save(*player);
    return Notice("連携しました", "ゲームに戻って、もう一度投稿してください。投稿は外部に送信されません。");
}
const Page linkPage{"/twtrLink", Link};

}  // namespace
}  // namespace sandbox
