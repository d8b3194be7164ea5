/*
 * Counts the days on which a player attends, pays for each one once, and tells the client of it.
 * `Attend` takes a day at most once and leaves it unpaid. The `/loginBonus` endpoint calls it
 * first, adds the unpaid days to those in `LoginNews`, describes them all, but pays only the
 * unpaid ones. Days are numbered from 0 and run through the calendar's rewards again and again.
 */
#include "data/const.h"
#include "data/records/login.h"
#include "sandbox/server/deeds.h"
#include "sandbox/server/endpoint.h"
#include "sandbox/server/login_news.h"

namespace sandbox {
namespace {

// clang-format off
struct Attendance {
    static constexpr const char* kTopic = "login_bonus";
    RECORD_FIELDS(
        (std::int64_t, lastDay, "last_day")
        (int, days, "days")
        (int, unpaid, "unpaid")  // how many of the latest the next login pays for
    )
};
// clang-format on

const DataFile<R::LoginBonusData> Calendar{"login_bonus"};

/// The calendar as it looks on that day of attendance, from 0.
Ref<R::LoginBonusData> DescribeDay(int number) {
    // A deep copy, since names and icons are filled in below. With 7 rewards, day 9 is at position
    // 2; the caller has ruled out an empty calendar, which would divide by zero.
    const auto shown = MakeRef<R::LoginBonusData>(record::DeepCopy(Calendar()));
    shown->count = number % shown->rewards.size();
    for (const auto& day : shown->rewards) {
        if (!day->item) continue;
        const auto item = DescribeItem(day->item->itemId, day->item->count);
        day->item->name = item->name;
        day->item->icon = item->icon;
    }
    return shown;
}

void Pay(Player& player, const R::LoginBonusReward& today) {
    player.AddItem(static_cast<int>(Const::ItemID::Gold), today.gold);
    player.AddItem(static_cast<int>(Const::ItemID::Gem), today.gem);
    player.AddItem(static_cast<int>(Const::ItemID::FriendPoint), today.friendPoint);
    if (today.item) player.AddItem(today.item->itemId, today.item->count);
}

void GiveBonus(Call& call) {
    Player& player = call.player;
    Attend(player);
    const auto bonus = call.reply.loginBonus = MakeRef<R::LoginBonus>(R::LoginBonus{.get = 1});
    if (Calendar().rewards.empty()) return;

    auto& attendance = player.State<Attendance>();
    int& untold = player.State<LoginNews>().bonuses;
    untold += attendance.unpaid;
    bonus->get = untold == 0;
    // With 5 days, 3 untold and 1 unpaid, this tells of days 2, 3 and 4, and pays for 4 alone.
    for (int day = attendance.days - untold; day < attendance.days; ++day) {
        const auto shown = DescribeDay(day);
        bonus->loginBonusDataList.push_back(shown);
        if (day >= attendance.days - attendance.unpaid) Pay(player, *shown->rewards[shown->count]);
    }
    attendance.unpaid = 0;
}
const Endpoint loginBonus{"/loginBonus", GiveBonus};

const OnVeteran hasCollectedToday{[](Player& player) {
    // Today counts as attended and nothing is unpaid, so the next day to be paid is number 3.
    player.State<Attendance>() = {player.Day(), 3};
    CountDeed(player, Deed::LogIn);
}};

}  // namespace

// Days need not be consecutive: after a gap the count goes on where it stopped.
void Attend(Player& player) {
    if (DeedsToday(player, Deed::LogIn) == 0) CountDeed(player, Deed::LogIn);
    auto& attendance = player.State<Attendance>();
    // Today's is still due once there are some.
    if (Calendar().rewards.empty() || std::exchange(attendance.lastDay, player.Day()) == player.Day()) return;
    ++attendance.days;
    ++attendance.unpaid;
}

}  // namespace sandbox
