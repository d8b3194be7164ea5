// The catalogue of lotteries, and the checking, paying and recording of a play.

#include "sandbox/server/lotteries.h"

#include "sandbox/server/deeds.h"
#include "sandbox/server/stories.h"

namespace sandbox {
namespace {

using Const::RewardType;

// clang-format off
struct OptionCount {
    RECORD_FIELDS(
        (int, count, "count")
        (std::int64_t, day, "day")  // of the latest play
    )
};

// What one player has done with the lotteries. `counts` goes by `KeyOf`, `boxes` by the lottery's
// id alone, since all options of a lottery draw from the same box.
struct LotteryLife {
    static constexpr const char* kTopic = "lotteries";
    RECORD_FIELDS(
        (std::int64_t, newcomerUntil, "newcomer_until")  // 0 before the first login
        (TextMap<OptionCount>, counts, "counts")
        (TextMap<BoxProgress>, boxes, "boxes")
        (RefList<R::LotHistory>, history, "history")  // newest first
    )
};
// clang-format on

void CheckLotteries();
// The check is declared ahead because it reads the rows back through this very object.
const DataFile<LotteryRows> lotteryFile{"lotteries", CheckLotteries};

constexpr int kNewcomerType = 5;
constexpr int kLongestHistory = 30;

/// How many draws the client may offer by a variable option: in gems, one. A box is limited by its size alone.
int MostDraws(const LotteryRow& lottery, const DrawOptionRow& variable) {
    // The gem rule comes first, so it holds even where `maxCount` is larger or the lottery has
    // boxes.
    if (variable.use == GachaCostType::FreeGem || variable.use == GachaCostType::PaidGem) return 1;
    return variable.maxCount > 0 && lottery.boxes.empty() ? variable.maxCount : Const::MaxVariablePlayGachaCount;
}

/// A request names an option by its means and its number of draws alone, and the client knows one ticket for a lottery.
void CheckOptions(const LotteryRow& lottery) {
    // Each pair comes up in both orders, which the price comparison needs: it looks at a fixed
    // `option` beside a variable `other`.
    for (const auto& option : lottery.options)
        for (const auto& other : lottery.options) {
            if (option == other || option->use != other->use) continue;
            const auto refuse = [&](std::string_view slip) {
                throw engine::LoadError(Format("lottery {0}, \"use\" {1}: {2}", lottery.id, int(option->use), slip));
            };
            if (option->draws == other->draws) refuse(Format("two options have \"draws\" {0}", option->draws));
            if (option->use == GachaCostType::Ticket && option->ticket != other->ticket)
                refuse(Format("there are two tickets, {0} and {1}", option->ticket, other->ticket));
            // `ChosenOption` prefers the fixed option for its number, so that one must not be the
            // worse bargain. Both the first and the later price are compared, and lists of
            // different lengths fail too. At 100 for a single draw, ten may cost 1000, but not
            // 1100.
            const auto isNoDearer = [&](int whole, int single) { return whole <= single * option->draws; };
            if (other->draws == 0 && option->draws <= MostDraws(lottery, *other) &&
                !std::ranges::equal(option->cost, other->cost, isNoDearer))
                refuse(Format("{0} draws cost more than by \"draws\" 0", option->draws));
        }
}

void CheckLotteries() {
    // Such an option allows one draw at a time and one play, and `Play` fills that draw with the
    // promised costume. `DrawCostume` is then never asked, so the lottery can do without rates
    // that give anything.
    const auto givesOnlyItsPromise = [](const auto& option) {
        return option->firstCostume != 0 && option->draws <= 1 && option->maxCount == 1;
    };
    for (const auto& lottery : TheLotteries().lotteries) {
        CheckOptions(*lottery);
        if (lottery->boxes.empty() && !HasCostumes(*lottery) &&
            !std::ranges::all_of(lottery->options, givesOnlyItsPromise))
            throw engine::LoadError(Format("lottery {0} has no costume to give", lottery->id));
    }
}

// Before the first login `newcomerUntil` is 0, so the newcomer's lottery is closed then as well.
// Other types have no end here, whatever their `days`.
bool IsOpen(Player& player, const LotteryRow& lottery) {
    return lottery.type != kNewcomerType || player.now < player.State<LotteryLife>().newcomerUntil;
}

// Every endpoint that takes a `lot_id` comes through here, so an unknown id and a lottery that is
// over get the same refusal.
const LotteryRow& OpenLottery(Call& call) {
    const auto lottery = ById(TheLotteries().lotteries, call.Int("lot_id"));
    Require(lottery && IsOpen(call.player, *lottery), "このガチャは開催されていません。");
    return *lottery;
}

/// Without the lotteries that are over.
RefList<R::LotGroup> OpenGroups(Player& player) {
    // A copy, because ids are removed from it. The loop runs backwards so that a removal does not
    // shift the positions still to be visited.
    const auto groups = record::DeepCopy(TheLotteries().groups);
    for (const auto& group : groups)
        for (int i = group->lotIds.size() - 1; i >= 0; --i)
            if (!IsOpen(player, RowOf("lotteries", TheLotteries().lotteries, group->lotIds[i])))
                GachaUtil::RemoveAt(*group, i);
    return groups.Where([](const auto& group) { return !group->lotIds.empty(); });
}

/// Valid until the next call.
PrizeBox BoxOf(Player& player, const LotteryRow& lottery) {
    return {lottery, player.State<LotteryLife>().boxes[std::to_string(lottery.id)]};
}

// Ten draws by means 3 in lottery 12 give "12/3/10". `CheckOptions` keeps means and draws unique
// within a lottery, so no two options share a count. Changing either in the data starts a new
// count.
std::string KeyOf(const LotteryRow& lottery, const DrawOptionRow& option) {
    return Format("{0}/{1}/{2}", lottery.id, int(option.use), option.draws);
}

/// A box's limit is its size, so that no play asks for more prizes than remain.
Ref<R::LotCondition> DescribeOption(Player& player, const LotteryRow& lottery, const DrawOptionRow& option) {
    const auto condition = MakeRef<R::LotCondition>();
    *condition = {.maxCount = option.maxCount, .cost = option.cost, .bonusBadge = option.badge};
    if (!lottery.boxes.empty()) {
        const PrizeBox box = BoxOf(player, lottery);
        condition->maxCount = box.Size();
        condition->count = box.Drawn();
    } else if (const OptionCount* made = player.State<LotteryLife>().counts.Find(KeyOf(lottery, option))) {
        // A daily count of 2 made yesterday reads as 0 today. The stored one stays as it is until
        // the next play overwrites it.
        condition->count = option.daily && made->day != player.Day() ? 0 : made->count;
    }
    return condition;
}

// Asked both when listing and when choosing, so an option that is hidden cannot be played either.
bool IsListed(const Player& player, const DrawOptionRow& option) {
    return !option.ifHeld || player.ItemCount(option.ticket) > 0;
}

Ref<R::LotParamDictionaryValue> DescribeLottery(Player& player, const LotteryRow& lottery) {
    const auto described = MakeRef<R::LotParamDictionaryValue>();
    *described = {.type = lottery.type, .bannerId = lottery.id, .name = lottery.name, .endDate = "00-00 00:00"};
    // Periods end at multiples of `days`. With 7 days, on day 10, the remainder is 3 and 4 days
    // are left; on day 14 it is 0 and a full 7 are. One second less puts the end just before
    // midnight.
    if (lottery.days > 0)
        described->endDate = ShownDate(player.Midnight(lottery.days - int(player.Day() % lottery.days)) - 1);
    if (player.maxQuestId >= Const::UnlockQuestEvent) described->questId = lottery.questId;
    for (const int costumeId : lottery.featured) described->lotDisplayCostumes.push_back(DescribeCostume(costumeId));

    for (const auto& option : lottery.options) {
        if (!IsListed(player, *option)) continue;
        // Options with the same means share one entry, made by the first that is listed, and
        // differ below it by their draws. That is why a lottery can have only one ticket.
        auto& cost = described->lotResourcesDictionary[std::to_string(int(option->use))];
        if (!cost) cost = MakeRef<R::LotCost>(R::LotCost{.ticketId = option->ticket, .owner = lottery.forHolders});
        if (option->ticket != 0) cost->ticketName = DescribeItem(option->ticket, 1)->name;
        cost->lotConditionDictionary[std::to_string(option->draws)] = DescribeOption(player, lottery, *option);
    }
    if (!lottery.boxes.empty()) {
        const PrizeBox box = BoxOf(player, lottery);
        described->boxNo = box.Describe()->boxNo;
        described->maxBoxNo = lottery.boxes.size();
        described->boxPlayCount = box.Drawn();
        described->boxMaxPlayCount = box.Size();
    }
    return described;
}

void GetLotteries(Call& call) {
    Player& player = call.player;
    const auto top = call.reply.lotTop = MakeRef<R::LotTop>();
    top->firstTab = TheLotteries().firstTab;
    top->lotGroup = OpenGroups(player);
    for (const auto& lottery : TheLotteries().lotteries)
        if (IsOpen(player, *lottery))
            top->lotParamDictionary[std::to_string(lottery->id)] = DescribeLottery(player, *lottery);

    // Needs `lotGroup` filled above: a tab keeps only the groups that are still there. The row is
    // copied first, so the catalogue keeps its full list.
    for (const auto& row : TheLotteries().tabs)
        (*top->lotTab.AddNew() = *row).lotGroupId =
            row->lotGroupId.Where([&](int id) { return static_cast<bool>(ById(top->lotGroup, id)); });
}
const Endpoint lotTop{"/lotTop", GetLotteries};

void GetContents(Call& call) {
    const LotteryRow& lottery = OpenLottery(call);
    if (lottery.boxes.empty())
        call.reply.lotContents = DescribeRates(lottery);
    else
        call.reply.boxLotContents = BoxOf(call.player, lottery).Describe();
}
const Endpoint lotContents{"/lotContents", GetContents};

void ResetBox(Call& call) {
    const LotteryRow& lottery = OpenLottery(call);
    // The check for boxes must come first, as a `PrizeBox` looks its row up among them. `MoveOn`
    // itself checks nothing and saves the next index with no prizes drawn.
    Require(!lottery.boxes.empty() && BoxOf(call.player, lottery).CanMoveOn(), "次のBOXには進めません。");
    BoxOf(call.player, lottery).MoveOn();
}
const Endpoint resetBox{"/resetBox", ResetBox};

const Endpoint lotHistory{"/lotHistory",
                          [](Call& call) { call.reply.lotHistory = call.player.State<LotteryLife>().history.Items(); }};

/// The option that a request means. One whose count differs from the request's has another price than the player saw.
const DrawOptionRow& ChosenOption(Call& call, const LotteryRow& lottery, int draws) {
    // Also keeps out 0, which would otherwise match a variable option as if it were a number of
    // draws.
    Require(draws >= 1 && draws <= Const::MaxVariablePlayGachaCount, "その回数では引けません。");
    const auto find = [&](int number) {
        return lottery.options.Find([&](const auto& row) {
            if (int(row->use) != call.Int("use") || row->draws != number || !IsListed(call.player, *row)) return false;
            const auto made = DescribeOption(call.player, lottery, *row);
            return made->count == call.Int("count") && (made->maxCount == 0 || made->count < made->maxCount);
        });
    };
    // A number that has an option of its own is sold at that price.
    auto option = find(draws);
    // Reached too when the fixed option is used up or not listed. The variable one must then have
    // the very count that the request gives.
    if (!option) option = find(0);
    Require(option, "ガチャの内容が更新されました。\nガチャの画面を開き直してください。");
    return *option;
}

// `PayGems` takes the price as it is; the other calls add a negative amount.
void Pay(Player& player, const DrawOptionRow& option, int price) {
    switch (option.use) {
        case GachaCostType::Gold:
            return player.AddItem(int(Const::ItemID::Gold), -price);
        case GachaCostType::FriendPoint:
            return player.AddItem(int(Const::ItemID::FriendPoint), -price);
        case GachaCostType::FreeGem:
            return player.PayGems(price);
        case GachaCostType::PaidGem:
            return player.AddPaidGems(-price);
        case GachaCostType::Ticket:
            return player.AddItem(option.ticket, -price);
    }
}

/// Hands out what a play brings, and notes it for the reply and the history.
class Winnings {
public:
    Winnings(Player& player, const LotteryRow& lottery) : player_(player) {
        *record = {.lotName = lottery.name, .time = ShownDate(player.now)};
    }

    // Costumes go their own way because the reply and the history list them apart from items.
    // Anything else is given first and then noted in both.
    void Win(const RewardRow& prize) {
        if (prize.type == RewardType::Costume) return WinCostume(prize.id);
        Give(player_, prize);
        const auto item = DescribeItem(ItemIdOf(prize), prize.count);
        *play->getItemList.AddNew() = {item->itemId, item->count, item->icon};
        *record->lotHistoryItemList.AddNew() = {item->itemId, item->count, item->name, item->icon};
    }

    /// Currencies and items.
    void AddBonus(const RefList<RewardRow>& rewards) {
        // Bonuses show in the reply alone, not in the history. The gift is made with the first
        // reward, so a play without any leaves it absent.
        for (const auto& reward : rewards) {
            Give(player_, *reward);
            if (!play->lotFreeGift) play->lotFreeGift = MakeRef<R::LotFreeGift>();
            play->lotFreeGift->giftItems.push_back(DescribeGiftItem(ItemIdOf(*reward), reward->count));
        }
    }

    const Ref<R::PlayLot> play = MakeRef<R::PlayLot>();
    const Ref<R::LotHistory> record = MakeRef<R::LotHistory>();

private:
    void WinCostume(int costumeId) {
        // Must be asked before `Give`, after which there is a copy in any case. When one play
        // brings the same costume twice, only the first counts as new.
        const bool isNew = player_.CopiesOf(costumeId).empty();
        const Given given = Give(player_, {RewardType::Costume, costumeId});
        const R::UserCostume& costume = *given.costumes.front();
        *play->getCostumeList.AddNew() = {costume.possessionId, isNew};
        play->getNewCharaIds.Append(given.newMembers);
        if (isNew && HasCostumeStory(costumeId)) play->newCostumeScenario.push_back(costume.charaId);
        *record->lotHistoryCostumeList.AddNew() = {costume.name, costume.charaName, costume.rarity};
    }

    Player& player_;
};

// Draws one by one from a single box. `Play` has made sure that enough prizes remain, so the box
// is replaced only after the last draw.
void DrawFromBox(Call& call, const LotteryRow& lottery, int draws, Winnings& winnings) {
    PrizeBox box = BoxOf(call.player, lottery);
    const auto info = winnings.play->lotBoxInfo = MakeRef<R::LotBoxInfo>();
    for (int i = 0; i < draws; ++i) {
        const PrizeRow& prize = box.Draw(call);
        winnings.Win(prize.reward);
        if (prize.featured) info->specialRewards.push_back(DescribePrize(prize.reward));
        // Asked after each draw, since a milestone answers only to its exact number. A play that
        // goes from 8 to 13 would miss the one at 10 if this were asked once at the end.
        winnings.AddBonus(box.ReachedMilestones());
    }
    info->emptyType = box.ReplaceIfEmpty();
}

// All refusals come before the payment, and `before` is taken before anything is recorded, because
// the limit, the price and the promised costume depend on the count as it was.
void Play(Call& call) {
    Player& player = call.player;
    const LotteryRow& lottery = OpenLottery(call);
    const int draws = call.Int("play_count");
    const DrawOptionRow& option = ChosenOption(call, lottery, draws);
    const auto before = DescribeOption(player, lottery, option);
    // A fixed option is counted and priced as a whole, a variable one draw by draw. A box counts its prizes.
    const int units = option.draws == 0 ? draws : 1;
    const bool isBox = !lottery.boxes.empty();
    // `ChosenOption` has only seen that the limit is not yet reached. With 7 of 10 used, a
    // variable play of 4 passes there and is refused here.
    Require(before->maxCount == 0 || before->count + (isBox ? draws : units) <= before->maxCount,
            isBox ? "BOXの残りが足りません。" : "これ以上は引けません。");
    // As on the client, a play may overfill the box, but then no other follows.
    Require(player.costumes.size() <= player.Capacity(), "戦衣の所持数が上限を超えています。");
    // The first price holds for the whole first play: with costs 50 and 100, three variable draws
    // cost 150, and 300 the next time. For a box the count is of its drawn prizes, so each new box
    // begins at the first price.
    Pay(player, option, option.cost[before->count == 0 ? 0 : 1] * units);

    auto& life = player.State<LotteryLife>();
    Winnings winnings(player, lottery);
    if (!isBox) {
        // Written from `before`, which already reads as 0 on a new day, so a daily count begins
        // anew instead of growing.
        life.counts[KeyOf(lottery, option)] = {before->count + units, player.Day()};
        // Goes by the same count, so a daily option keeps its promise once each day. Of ten draws,
        // nine follow the rates and the tenth is the promised costume.
        const int promised = before->count == 0 ? option.firstCostume : 0;
        for (int i = 1; i <= draws; ++i)
            winnings.Win({RewardType::Costume, i == draws && promised != 0 ? promised : DrawCostume(lottery, call)});
    } else {
        DrawFromBox(call, lottery, draws, winnings);
    }
    // Once for each play, however many draws it had.
    winnings.AddBonus(option.bonus);
    call.reply.playLot = winnings.play;

    CountDeed(player, Deed::DrawLottery, draws);
    auto& history = life.history.Edit();
    history.insert(history.begin(), winnings.record);
    // A play adds one record, so dropping one is enough to keep the limit.
    if (history.size() > kLongestHistory) history.pop_back();
}
const Endpoint playLot{"/playLot", Play};

/// Absent once it is over or has been drawn.
Ref<LotteryRow> NewcomerLottery(Player& player) {
    // Judged by the first option alone, so a newcomer's lottery must have one. Plays by its other
    // options do not end the announcement.
    return TheLotteries().lotteries.Find([&](const auto& lottery) {
        return lottery->type == kNewcomerType && IsOpen(player, *lottery) &&
               DescribeOption(player, *lottery, *lottery->options.front())->count == 0;
    });
}

// The present moment closes the lottery at once, and as it is not 0, a later login does not open
// it.
const OnVeteran isNoNewcomer{[](Player& player) { player.State<LotteryLife>().newcomerUntil = player.now; }};

}  // namespace

const LotteryRows& TheLotteries() { return lotteryFile(); }

void AnnounceLotteries(Player& player, R::LoginData& login) {
    auto& until = player.State<LotteryLife>().newcomerUntil;
    // Set only once, and before the search below, which would find the lottery closed while this
    // is 0. With 48 hours it ends 172800 seconds from now.
    if (until == 0) until = player.now + TheLotteries().newcomerHours * 3600;
    if (!NewcomerLottery(player)) return;
    login.gachaTimeLimitType = kNewcomerType;
    login.gachaTimeLimit = until;
}

void AnnounceLotteries(Player& player, R::HomeData& home) {
    constexpr int kGachaBanner = 1, kNewcomerBanner = 7;
    for (const auto& group : OpenGroups(player)) home.lotGroupId.push_back(group->id);

    const auto advertise = [&](int type, int id) { *home.homebannerList.AddNew() = {Format("lot_{0}", id), type, id}; };
    const auto isForAll = [](const auto& lottery) { return lottery->type != kNewcomerType; };
    // The first in the catalogue's order that is not for newcomers, so the order of the rows
    // decides which one is advertised.
    if (const auto lottery = TheLotteries().lotteries.Find(isForAll)) advertise(kGachaBanner, lottery->id);
    if (const auto lottery = NewcomerLottery(player)) advertise(kNewcomerBanner, lottery->id);
}

}  // namespace sandbox
