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
    )
};
// clang-format on

const DataFile<R::LoginBonusData> Calendar{"login_bonus"};

/// The calendar as it looks on that day of attendance, from 0.
Ref<R::LoginBonusData> DescribeDay(int number) {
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
    auto& news = player.State<LoginNews>();
    const int untold = news.toldBonuses = Calendar().rewards.empty() ? 0 : news.bonuses;
    const int days = player.State<Attendance>().days;
    const auto bonus = call.reply.loginBonus = MakeRef<R::LoginBonus>(R::LoginBonus{.get = untold == 0});
    for (int day = days - untold; day < days; ++day) bonus->loginBonusDataList.push_back(DescribeDay(day));
}
const Endpoint loginBonus{"/loginBonus", GiveBonus};

const OnVeteran hasCollectedToday{[](Player& player) {
    player.State<Attendance>() = {player.Day(), 3};
    CountDeed(player, Deed::LogIn);
}};

}  // namespace

void Attend(Player& player) {
    if (DeedsToday(player, Deed::LogIn) == 0) CountDeed(player, Deed::LogIn);
    auto& attendance = player.State<Attendance>();
    // Today's is still due once there are some.
    if (Calendar().rewards.empty() || std::exchange(attendance.lastDay, player.Day()) == player.Day()) return;
    const auto today = DescribeDay(attendance.days++);
    ++player.State<LoginNews>().bonuses;
    Pay(player, *today->rewards[today->count]);
}

}  // namespace sandbox
