#include "data/const.h"
#include "data/records/login.h"
#include "sandbox/server/deeds.h"
#include "sandbox/server/endpoint.h"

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

void GiveBonus(Call& call) {
    static const auto calendar = ReadDataFile<R::LoginBonusData>("login_bonus");
    Player& player = call.player;
    auto& attendance = player.State<Attendance>();
    const auto bonus = call.reply.loginBonus = MakeRef<R::LoginBonus>();
    bonus->get = std::exchange(attendance.lastDay, player.Day()) == player.Day();
    if (bonus->get) return;
    CountDeed(player, Deed::LogIn);

    const auto shown = bonus->loginBonusDataList.AddNew();
    *shown = record::DeepCopy(calendar);
    shown->count = attendance.days++ % shown->rewards.size();
    for (const auto& day : shown->rewards) {
        if (!day->item) continue;
        const auto item = DescribeItem(day->item->itemId, day->item->count);
        day->item->name = item->name;
        day->item->icon = item->icon;
    }

    const auto& today = shown->rewards[shown->count];
    player.AddItem(static_cast<int>(Const::ItemID::Gold), today->gold);
    player.AddItem(static_cast<int>(Const::ItemID::Gem), today->gem);
    player.AddItem(static_cast<int>(Const::ItemID::FriendPoint), today->friendPoint);
    if (today->item) player.AddItem(today->item->itemId, today->item->count);
}
const Endpoint loginBonus{"/loginBonus", GiveBonus};

const OnVeteran hasCollectedToday{[](Player& player) {
    player.State<Attendance>() = {player.Day(), 3};
    CountDeed(player, Deed::LogIn);
}};

}  // namespace
}  // namespace sandbox
