/*
 * Builds the home screen and handles what can be started from it: event stories, the daily date,
 * the sudden event and the linked account. GetHome gathers its answer from many other parts of the
 * player's state, and the handlers after it record what has been done so that the next GetHome
 * leaves it out. Daily things are remembered as the number of the day on which they were done, so
 * they return with the next day without any reset.
 */
#include "data/records/home.h"

#include "data/records/lottery.h"
#include "data/records/member.h"
#include "sandbox/server/affection.h"
#include "sandbox/server/battle.h"
#include "sandbox/server/challenges.h"
#include "sandbox/server/deeds.h"
#include "sandbox/server/endpoint.h"
#include "sandbox/server/gift_box.h"
#include "sandbox/server/login_news.h"
#include "sandbox/server/lotteries.h"
#include "sandbox/server/members.h"
#include "sandbox/server/stages.h"
#include "sandbox/server/stories.h"
#include "sandbox/server/vote_calendar.h"

namespace sandbox {
namespace {

// clang-format off

struct SisterAccount {
    RECORD_FIELDS(
        (std::string, game, "game")
        (std::string, id, "id")
        (std::string, password, "password")
        (std::string, name, "name")
        (int, rank, "rank")
    )
};

struct HomeRows {
    RECORD_FIELDS(
        (RefList<R::HomeBanner>, banners, "banners")
        (List<std::string>, notices, "notices")
        (RefList<R::EventNewsScript>, eventStories, "event_stories")
        (int, beginnerRank, "beginner_rank")  // the guide points to the VR story up to it
        (int, dateExp, "date_exp")
        (R::ResponseItem, dateGift, "date_gift")
        (SisterAccount, sisterAccount, "sister_account")
    )
};

// What home remembers of an account. The two day fields hold day numbers, firstVisit and
// noticesFrom hold seconds; they must not be compared with each other.
struct HomeLife {
    static constexpr const char* kTopic = "home";
    RECORD_FIELDS(
        (std::int64_t, firstVisit, "first_visit")
        (std::int64_t, noticesFrom, "notices_from")
        (std::int64_t, dateDay, "date_day")
        (std::int64_t, suddenEventDay, "sudden_event_day")
        (List<int>, begunStories, "begun_stories")
        (bool, sisterLinked, "sister_linked")
    )
};

// clang-format on

constexpr int kVrStep = 1, kChallengeStep = 2;

const DataFile<HomeRows> Rows{"home"};

/// The partner asks the player out once a day; 0 once she has.
int DateMember(Player& player) { return player.State<HomeLife>().dateDay == player.Day() ? 0 : player.partner; }

/// The members take turns with the day's sudden event; 0 once it is over.
int SuddenEventMember(Player& player) {
    // The check for members also protects the remainder below from a division by zero.
    if (player.State<HomeLife>().suddenEventDay == player.Day() || player.members.empty()) return 0;
    // Depends on the day and the list alone: on day 10 with three members it is the one at index
    // 1.
    return player.members[player.Day() % player.members.size()]->id;
}

Ref<R::SgDatg> DescribeSisterAccount(Player& player) {
    const SisterAccount& account = Rows().sisterAccount;
    // Until it is linked, the account shows nothing but the name of its game.
    if (!player.State<HomeLife>().sisterLinked) return MakeRef<R::SgDatg>(R::SgDatg{.text = account.game});
    return MakeRef<R::SgDatg>(R::SgDatg{account.game, 1, account.rank, account.name});
}

int BeginnerStep(Player& player) {
    // The rank limit itself still counts as a beginner. The VR story goes before the challenges,
    // which are pointed to once it has been read or the rank has been passed.
    if (player.Rank() <= Rows().beginnerRank && !HasReadVrStory(player)) return kVrStep;
    return HasBeginnerChallenges(player) ? kChallengeStep : 0;
}

/// It stays once it is over, for its result.
Ref<R::HomeVote> DescribeVote(Player& player) {
    const VoteCalendar vote = TheVote(player);
    // After the end the vote id becomes 0 while the group and the end date stay.
    return MakeRef<R::HomeVote>(
        R::HomeVote{vote.groupId, DateText(vote.end), player.now <= vote.end ? vote.questVoteId : 0});
}

/// The main story's banner is that of the chapter to play next, and after the last one stays that.
RefList<R::HomeBanner> BannersFor(const Player& player) {
    constexpr int kMainStory = 2;
    RefList<R::HomeBanner> banners;
    for (const auto& row : Rows().banners) {
        R::HomeBanner& banner = *banners.AddNew() = *row;
        // Each match overwrites the one before, so the last one wins and the quests need to come
        // in the order of their reach. With a highest quest of 4, those with a reach of 1 to 5
        // match.
        for (const auto& quest : Quests())
            if (row->type == kMainStory && quest->reach > 0 && quest->reach <= player.maxQuestId + 1)
                banner.name = Format("quest_{0}", quest->banner);
    }
    return banners;
}

// Puts the home screen together. Attendance comes first, so that what follows already belongs to
// the current day. Besides reading, it starts the clock of a new account and may open its gift
// box.
void GetHome(Call& call) {
    Player& player = call.player;
    // The game may have stayed open overnight.
    Attend(player);
    auto& life = player.State<HomeLife>();
    if (life.firstVisit == 0) life.firstVisit = player.now;

    const auto home = call.reply.homeData = MakeRef<R::HomeData>();
    home->homebannerList = BannersFor(player);
    AnnounceLotteries(player, *home);
    // On the first visit this also puts the welcome gifts into the box.
    home->giftCount = CountGifts(player);
    home->raidFlag = !OpenRaids(player).empty();
    home->receivedBeginnerStep = BeginnerStep(player);
    home->canReceiveChallengeRewards = HasChallengeRewards(player);
    home->vote = DescribeVote(player);
    home->charaPresent = HasPresents(player);
    // The list stays empty when the member is 0, which means that today's date is over.
    if (const int member = DateMember(player)) home->happyCharaList.push_back(member);
    if (const int member = SuddenEventMember(player)) home->suddenEvent.push_back(member);
    // 0 for an account that never set it, so the notices show from the start.
    if (player.now >= life.noticesFrom) home->infoBanner = Rows().notices;
    // The first day belongs to the main story.
    if (player.now >= life.firstVisit + kDaySeconds) {
        // Begins 24 hours after the first visit, not at midnight. A story counts as begun once
        // BeginEventStory has been called, whether or not it was finished.
        home->eventScripts =
            Rows().eventStories.Where([&](const auto& story) { return !life.begunStories.contains(story->id); });
    }
    // A story is played before anything is told, and home asks again after it.
    if (home->eventScripts.empty()) player.State<LoginNews>() = {};
    call.reply.sgData = DescribeSisterAccount(player);
}
// Run again even for an identical request, since a remembered reply would show an old state of the
// account.
const Endpoint getHome{"/getHome", GetHome, Endpoint::Needs::Session, Endpoint::Repeats::RunAgain};

// Keeps the notices off the veteran's home screen for the first day.
const OnVeteran hasReadTodaysNotices{
    [](Player& player) { player.State<HomeLife>().noticesFrom = player.now + kDaySeconds; }};

void BeginEventStory(Call& call) {
    const int id = call.Int("id");
    const auto story = ById(Rows().eventStories, id);
    if (!story) throw Refusal(kRefused, "このストーリーは公開されていません。");
    Bookmark(call.player, story->script);
    auto& begun = call.player.State<HomeLife>().begunStories;
    // GetHome leaves out the stories listed here; beginning one again must not add it twice.
    if (!begun.contains(id)) begun.push_back(id);
}
const Endpoint beginEventStory{"/beginEventStory", BeginEventStory};

constexpr const char* kEventIsOver = "このイベントは終了しています。";

// Goes on today's date with the partner and hands over its gift. The member sent must be the one
// home would offer now, so a partner changed since then is refused.
void GetHappyGift(Call& call) {
    Player& player = call.player;
    const int member = DateMember(player);
    Require(member != 0 && member == call.Int("chara_id"), kEventIsOver);
    // From here on DateMember gives 0, so a second request on the same day is refused.
    player.State<HomeLife>().dateDay = player.Day();
    CountDeed(player, Deed::GoOnDate);
    const auto bonus = RaiseAffection(player, member, Rows().dateExp);
    const auto item = DescribeGiftItem(Rows().dateGift.itemId, Rows().dateGift.count);
    player.AddItem(item->itemId, item->count);

    const auto result = call.reply.happyGiftResult = MakeRef<R::HappyGiftResult>();
    result->script = Format("Chara/Date/member{0}", member);
    // Read after the affection was raised, so the client gets the new values.
    result->userChara = player.Member(member);
    result->gift = MakeRef<R::ReceivedGift>();
    result->gift->items.push_back(item);
    result->levelupBonus = bonus;
}
const Endpoint getHappyGift{"/getHappyGift", GetHappyGift};

/// The home screen may have named the member of the day before.
void BeginSuddenEvent(Call& call) {
    // Accepts a member who has joined, without asking that it is her turn. If home was opened
    // before midnight, her scene still plays and uses up the event of the new day.
    const int member = JoinedMember(call.player, call.Int("chara_id")).id;
    Require(SuddenEventMember(call.player) != 0, kEventIsOver);
    call.player.State<HomeLife>().suddenEventDay = call.player.Day();
    call.reply.suddenEventResult = MakeRef<R::SuddenEventResult>();
    call.reply.suddenEventResult->script = Format("Chara/Sudden/member{0}", member);
}
const Endpoint beginSuddenEvent{"/beginSuddenEvent", BeginSuddenEvent};

// Compares both entries with the one account in the data file. Linking twice changes nothing, so
// this may run again for a repeated request.
void LinkSisterAccount(Call& call) {
    const SisterAccount& account = Rows().sisterAccount;
    if (call.Text("sg_id") != account.id || call.Text("sg_pw") != account.password)
        throw Refusal(kRefused, "招待IDまたはパスワードが正しくありません。");
    call.player.State<HomeLife>().sisterLinked = true;
    call.reply.sgData = DescribeSisterAccount(call.player);
}
const Endpoint sgMigration{"/sgMigration", LinkSisterAccount, Endpoint::Needs::Session, Endpoint::Repeats::RunAgain};

}  // namespace
}  // namespace sandbox
