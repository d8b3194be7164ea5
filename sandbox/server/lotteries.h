#pragma once

#include "data/gacha_util.h"
#include "data/records/home.h"
#include "data/records/login.h"
#include "sandbox/server/endpoint.h"
#include "sandbox/server/rewards.h"

namespace sandbox {

// clang-format off

struct DrawOptionRow {
    RECORD_FIELDS(
        (GachaCostType, use, "use")
        (int, ticket, "ticket")
        (int, draws, "draws")  // 0 for as many as the player asks for, each at the price; in gems, one at a time
        (List<int>, cost, "cost")  // the first time, and from then on
        (int, maxCount, "max_count")  // 0 for no limit
        (bool, daily, "daily")  // its count begins anew each day
        (bool, ifHeld, "if_held")  // listed only while the player holds the ticket
        (int, badge, "badge")
        (int, firstCostume, "first_costume")  // takes the place of the last draw, the first time
        (RefList<RewardRow>, bonus, "bonus")
    )
};

struct PrizeRow {
    RECORD_FIELDS(
        (RewardRow, reward, "reward")
        (int, stock, "stock", 1)
        (bool, featured, "featured")  // once these are won, the player may move on
    )
};

struct MilestoneRow {
    RECORD_FIELDS(
        (RewardRow, reward, "reward")
        (int, draws, "draws")  // from one box
    )
};

struct BoxRow {
    RECORD_FIELDS(
        (RefList<PrizeRow>, prizes, "prizes")
        (RefList<MilestoneRow>, milestones, "milestones")
    )
};

struct LotteryRow {
    RECORD_FIELDS(
        (int, id, "id")  // also of its banners
        (int, type, "type", 1)
        (std::string, name, "name")
        (int, days, "days")  // it is renewed so often; 0 for no end
        (bool, forHolders, "for_holders")  // the client hides it from those without its ticket
        (List<int>, featured, "featured")  // costumes that are shown, and likelier within their rarity
        (int, member, "member")  // only her costumes are drawn; 0 for everyone's
        (List<int>, rates, "rates")  // from N to UR, in hundredths of a percent
        (RefList<DrawOptionRow>, options, "options")
        (RefList<BoxRow>, boxes, "boxes")  // in place of rates
        (bool, refills, "refills")  // its last box
        (int, questId, "quest_id")
    )
};

struct LotteryRows {
    RECORD_FIELDS(
        (int, firstTab, "first_tab")
        (int, newcomerHours, "newcomer_hours")
        (RefList<R::LotTab>, tabs, "tabs")
        (RefList<R::LotGroup>, groups, "groups")
        (RefList<LotteryRow>, lotteries, "lotteries")
    )
};

/// How far a player has come through the boxes of one lottery.
struct BoxProgress {
    RECORD_FIELDS(
        (int, index, "index")
        (List<int>, drawn, "drawn")  // positions among the box's prizes
    )
};

// clang-format on

const LotteryRows& TheLotteries();

/// Whether the lottery's rates can give any costume.
bool HasCostumes(const LotteryRow& lottery);
/// A rarity by the lottery's rates, and then one of its costumes of that rarity.
int DrawCostume(const LotteryRow& lottery, Call& call);
/// The same rates, and every costume that they can give.
Ref<R::LotContents> DescribeRates(const LotteryRow& lottery);

/// A player's box in one lottery. One whose prizes have been changed since, so that they no longer fit, reads as new;
/// only what is done with it is saved, for it may fit again.
class PrizeBox {
public:
    PrizeBox(const LotteryRow& lottery, BoxProgress& saved);

    int Size() const;
    int Drawn() const { return progress_.drawn.size(); }
    /// Takes one of the remaining prizes, each as likely as any other.
    const PrizeRow& Draw(Call& call);
    /// The rewards for having drawn just so many.
    RefList<RewardRow> ReachedMilestones() const;
    /// Replaces an empty box, if the lottery has another. Gives the reply's "empty_type".
    int ReplaceIfEmpty();
    bool CanMoveOn() const;
    void MoveOn() { Save({progress_.index + 1}); }
    Ref<R::BoxLotContents> Describe() const;

private:
    const BoxRow& Row() const { return *lottery_.boxes[progress_.index]; }
    bool IsLast() const { return progress_.index + 1 >= lottery_.boxes.size(); }
    int Remaining(int position) const;
    void Save(BoxProgress progress) { saved_ = progress_ = std::move(progress); }

    const LotteryRow& lottery_;
    BoxProgress& saved_;
    BoxProgress progress_;
};

Ref<R::BoxLotReward> DescribePrize(const RewardRow& reward);

/// The first login opens the newcomer's lottery; each one tells how long that has to run.
void AnnounceLotteries(Player& player, R::LoginData& login);
/// The groups for the footer's badge, and the lotteries' banners after the others.
void AnnounceLotteries(Player& player, R::HomeData& home);

}  // namespace sandbox
