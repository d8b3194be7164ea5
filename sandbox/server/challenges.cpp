// Challenges: tasks that count deeds, in schedules.

#include "sandbox/server/challenges.h"

#include "data/records/challenge.h"
#include "data/records/gift.h"
#include "data/records/lottery.h"
#include "data/screen_arguments.h"
#include "sandbox/server/deeds.h"
#include "sandbox/server/endpoint.h"
#include "sandbox/server/stages.h"
#include "sandbox/server/vote_calendar.h"

namespace sandbox {
namespace {

using Kind = ChallengeArgments::ChallengeType;

// clang-format off
struct TaskRow {
    // A task without a total in the data needs one deed.
    RECORD_FIELDS(
        (int, id, "id")  // unique among all schedules
        (std::string, name, "name")
        (std::string, description, "description")
        (Deed, deed, "deed")
        (int, total, "total", 1)
        (bool, featured, "featured")
        (RewardRow, reward, "reward")
    )
};

// The type decides both how deeds are counted, today's or all, and which list of receipts applies.
struct ScheduleRow {
    RECORD_FIELDS(
        (int, id, "id")
        (Kind, type, "type")
        (RefList<TaskRow>, tasks, "tasks")
    )
};

// The tasks whose reward the player has received. Only task ids are kept, without their schedule,
// which is why an id may not occur in two schedules. The daily list holds for `day` alone, so it
// should be reached through Received, which empties it when the day has changed.
struct Receipts {
    static constexpr const char* kTopic = "challenges";
    RECORD_FIELDS(
        (List<int>, lasting, "lasting", kEmptyList)
        (List<int>, daily, "daily", kEmptyList)
        (std::int64_t, day, "day")  // of the daily ones
    )
};
// clang-format on

constexpr int kEveryTask = -1, kFeaturedCondition = 2;

const DataFile<RefList<ScheduleRow>> Schedules{"challenges"};

// Returns the stored list itself, so that callers can add to it.
List<int>& Received(Player& player, const ScheduleRow& schedule) {
    auto& receipts = player.State<Receipts>();
    // The exchange stores today and yields the day stored before. With 20 stored on day 21 the two
    // differ and the daily list is emptied; later calls on day 21 find 21 and keep it.
    if (std::exchange(receipts.day, player.Day()) != player.Day()) receipts.daily = kEmptyList;
    return schedule.type == Kind::Daily ? receipts.daily : receipts.lasting;
}

/// Never beyond the total, for the client takes a task as done only when the two are equal.
int Progress(Player& player, const ScheduleRow& schedule, const TaskRow& task) {
    // With a total of 3, five deeds give 3, so ReadyTasks can test for equality.
    return std::min((schedule.type == Kind::Daily ? DeedsToday : DeedsEver)(player, task.deed), task.total);
}

RefList<TaskRow> OpenTasks(Player& player, const ScheduleRow& schedule) {
    return schedule.tasks.Where([&](const auto& task) { return !Received(player, schedule).contains(task->id); });
}

RefList<TaskRow> ReadyTasks(Player& player, const ScheduleRow& schedule) {
    return OpenTasks(player, schedule).Where([&](const auto& task) {
        return Progress(player, schedule, *task) == task->total;
    });
}

RefList<ScheduleRow> Running(Player& player) {
    const VoteCalendar vote = TheVote(player);
    return Schedules().Where([&](const auto& schedule) {
        // The vote's schedule follows the vote's end alone. Of the others, only a beginner
        // schedule ever stops running, once no task in it is left to receive.
        if (schedule->id == vote.challenges) return player.now <= vote.end;
        return schedule->type != Kind::Beginner || !OpenTasks(player, *schedule).empty();
    });
}

/// Empty for a schedule without an end.
std::string EndOf(Player& player, const ScheduleRow& schedule) {
    // Just before the coming midnight, so the date shown is still today's.
    if (schedule.type == Kind::Daily) return DateText(player.Midnight(1) - 1);
    if (const VoteCalendar vote = TheVote(player); schedule.id == vote.challenges) return DateText(vote.end);
    return schedule.id == TheEvent().challenges ? DateText(RenewalEnd(player)) : "";
}

Ref<R::ChallengeReward> DescribeReward(const RewardRow& reward) {
    using enum Const::RewardType;
    // A reward has one type, so at most one of the amounts is not 0: 5 gems give gem 5,
    // friendPoint 0 and gold 0. In the same way, the pointers below stay null unless their type
    // matches.
    const auto amount = [&](Const::RewardType type) { return reward.type == type ? reward.count : 0; };
    return MakeRef<R::ChallengeReward>(
        R::ChallengeReward{.friendPoint = amount(FriendPoint),
                           .gem = amount(Gem),
                           .gold = amount(Gold),
                           .costume = reward.type == Costume ? DescribeCostume(reward.id) : nullptr,
                           .modelCostume = reward.type == Model ? DescribeOutfit(reward.id) : nullptr,
                           .item = reward.type == Item ? DescribeGiftItem(reward.id, reward.count) : nullptr,
                           .dioramaItem = reward.type == kRoomItemReward ? DescribeRoomItem(reward.id) : nullptr});
}

/// The tasks that can be received come first, and those that have been come last.
void ListChallenges(Call& call) {
    Player& player = call.player;
    for (const auto& schedule : Running(player)) {
        const std::string end = EndOf(player, *schedule);
        auto& shown = *call.reply.challenges.AddNew() = {int(schedule->type), schedule->id};
        for (const auto& task : schedule->tasks)
            *shown.achievements.AddNew() = {.id = task->id,
                                            .condition = task->featured ? kFeaturedCondition : 1,
                                            .name = task->name,
                                            .endDate = end,
                                            .description = task->description,
                                            .currentProgress = Progress(player, *schedule, *task),
                                            .totalProgress = task->total,
                                            .isReceived = Received(player, *schedule).contains(task->id),
                                            .reward = DescribeReward(task->reward)};
        // Pairs compare from the left and false sorts before true: a task ready to receive is
        // (false, false), an unfinished one (false, true), a received one starts with true. The
        // stable sort keeps the order of the data among equals.
        std::ranges::stable_sort(shown.achievements, {}, [](const auto& task) {
            return std::pair(task->isReceived, task->currentProgress < task->totalProgress);
        });
    }
}
const Endpoint getChallenges{"/getChallenges", ListChallenges};

void GiveRewards(Call& call) {
    Player& player = call.player;
    // Searching only the running schedules makes an ended one and an unknown id alike come out as
    // null.
    const auto schedule = ById(Running(player), call.Int("schedule_id"));
    Require(schedule, "このチャレンジは終了しています。");
    const int id = call.Int("id");
    // ReadyTasks returns a list of its own, so adding receipts inside the loop does not disturb
    // it. With kEveryTask all of them are given, otherwise the one with the id.
    for (const auto& task : ReadyTasks(player, *schedule)) {
        if (id != kEveryTask && id != task->id) continue;
        // From here on OpenTasks leaves the task out, so its reward is not given twice.
        Received(player, *schedule).push_back(task->id);
        Give(player, task->reward);
        call.reply.challengeReward.push_back(DescribeReward(task->reward));
    }
    // An unknown, unfinished or already received task all end here, since none of them is in
    // ReadyTasks.
    Require(!call.reply.challengeReward.empty(), "受け取れる報酬がありません。");
}
const Endpoint getChallengeReward{"/getChallengeReward", GiveRewards};

// Marks the beginner tasks as received without giving their rewards. That leaves these schedules
// no open task, so Running drops them.
const OnVeteran isNoBeginner{[](Player& player) {
    for (const auto& schedule : Schedules())
        if (schedule->type == Kind::Beginner)
            for (const auto& task : schedule->tasks) Received(player, *schedule).push_back(task->id);
}};

}  // namespace

bool HasChallengeRewards(Player& player) {
    return std::ranges::any_of(Running(player), [&](const auto& row) { return !ReadyTasks(player, *row).empty(); });
}

// The type is enough, as Running has already left out beginner schedules with nothing to receive.
bool HasBeginnerChallenges(Player& player) {
    return std::ranges::any_of(Running(player), [](const auto& row) { return row->type == Kind::Beginner; });
}

}  // namespace sandbox
