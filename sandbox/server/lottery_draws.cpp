// What a lottery gives: costumes by its rates, or prizes out of a box.

#include <numeric>

#include "sandbox/server/lotteries.h"

namespace sandbox {
namespace {

using Const::RewardType;

constexpr int kCertain = 10'000;
constexpr int kFeaturedWeight = 3;

std::vector<Ref<CostumeRow>> CostumesOf(const LotteryRow& lottery, int rarity) {
    return Master::Get().costumes.Where([&](const auto& row) {
        return row->rarity == rarity && (lottery.member == 0 || row->charaId == lottery.member);
    });
}

/// From N to UR. The others share the rate of a rarity that has no costume.
std::vector<int> RatesOf(const LotteryRow& lottery) {
    std::vector<int> rates;
    // Before each push the size is the index of the rate, so one more is its rarity. Rates of 50,
    // 30 and 20 with no costume of rarity 2 become 50, 0 and 20, which PickWeighted shares out of
    // 70.
    for (const int rate : lottery.rates)
        rates.push_back(CostumesOf(lottery, static_cast<int>(rates.size()) + 1).empty() ? 0 : rate);
    return rates;
}

int Sum(const std::vector<int>& weights) { return std::accumulate(weights.begin(), weights.end(), 0); }

// Takes each weight from the roll until the rest falls inside one. With weights 3, 0 and 2 a roll
// of 2 stops at position 0, while 3 passes the first two and stops at position 2. The sum must be
// above zero, or no position can hold the roll.
int PickWeighted(const std::vector<int>& weights, Call& call) {
    int position = 0, roll = call.Random(Sum(weights));
    while (roll >= weights.at(position)) roll -= weights[position++];
    return position;
}

}  // namespace

bool HasCostumes(const LotteryRow& lottery) { return Sum(RatesOf(lottery)) > 0; }

// Draws the rarity first and then a costume within it, so being featured leaves the odds of the
// rarity alone. One featured costume among four has weight 3 of 6 and comes half the time.
// HasCostumes must hold for the lottery.
int DrawCostume(const LotteryRow& lottery, Call& call) {
    const auto costumes = CostumesOf(lottery, 1 + PickWeighted(RatesOf(lottery), call));
    std::vector<int> weights;
    for (const auto& row : costumes) weights.push_back(lottery.featured.contains(row->id) ? kFeaturedWeight : 1);
    return costumes[PickWeighted(weights, call)]->id;
}

Ref<R::LotContents> DescribeRates(const LotteryRow& lottery) {
    const auto contents = MakeRef<R::LotContents>();
    const auto rates = RatesOf(lottery);
    const int sum = Sum(rates);
    for (int rarity = lottery.rates.size(); rarity >= 1; --rarity) {
        // This also guards the division below: with a sum of 0 each rate is 0 and gets skipped.
        if (rates[rarity - 1] == 0) continue;
        // Multiplied first to keep the decimals: 50 out of 70 gives 500035 / 70 = 7143, shown as
        // 71.43%. Each line is rounded by itself, so three equal rates add up to 99.99%.
        const int rate = (rates[rarity - 1] * kCertain + sum / 2) / sum;  // rounded, as the client's notes say
        contents->rarityText.push_back(
            Format("{0}：{1}.{2:D2}%", Const::RarityNames.at(rarity), rate / 100, rate % 100));
        for (const auto& row : CostumesOf(lottery, rarity))
            contents->lotContentsCostumeList.push_back(DescribeCostume(row->id));
    }
    if (!lottery.featured.empty())
        contents->rarityText.push_back(
            Format("※ピックアップの戦衣は、同じレアリティのほかの戦衣の{0}倍の割合です", kFeaturedWeight));
    for (const auto& option : lottery.options) {
        if (option->firstCostume == 0) continue;
        const auto costume = DescribeCostume(option->firstCostume);
        contents->rarityText.push_back(Format("※はじめての{0}回ガチャは、最後の1回が【{1}】{2}に確定します",
                                              option->draws, costume->name, costume->charaName));
    }
    return contents;
}

Ref<R::BoxLotReward> DescribePrize(const RewardRow& reward) {
    const auto prize = MakeRef<R::BoxLotReward>();
    if (reward.type == RewardType::Costume)
        prize->costume = DescribeCostume(reward.id);
    else if (reward.type == RewardType::Gem)
        prize->gem = reward.count;
    else if (reward.type == RewardType::Gold)
        prize->gold = reward.count;
    else
        prize->item = DescribeItem(ItemIdOf(reward), reward.count);
    return prize;
}

// The data may hold fewer boxes than when the progress was saved, so the index is held to the last
// one. The lottery needs at least one box.
PrizeBox::PrizeBox(const LotteryRow& lottery, BoxProgress& saved)
    : lottery_(lottery), saved_(saved), progress_{std::min(saved.index, lottery.boxes.size() - 1), saved.drawn} {
    // Each entry of `drawn` is the position of one prize taken. The bound comes first, as
    // Remaining indexes the prizes. A prize of stock 2 drawn three times has -1 left, and one such
    // misfit empties the whole list.
    const auto fits = [this](int position) { return position < Row().prizes.size() && Remaining(position) >= 0; };
    if (!std::ranges::all_of(progress_.drawn, fits)) progress_.drawn = kEmptyList;
}

int PrizeBox::Size() const {
    int size = 0;
    for (const auto& prize : Row().prizes) size += prize->stock;
    return size;
}

int PrizeBox::Remaining(int position) const {
    return Row().prizes[position]->stock - static_cast<int>(std::ranges::count(progress_.drawn, position));
}

// Weighs each prize by the pieces left, so the pieces are equally likely and a prize that has run
// out can't come. The box must not be empty.
const PrizeRow& PrizeBox::Draw(Call& call) {
    std::vector<int> remaining;
    for (int i = 0; i < Row().prizes.size(); ++i) remaining.push_back(Remaining(i));
    progress_.drawn.push_back(PickWeighted(remaining, call));
    Save(progress_);
    return *Row().prizes[progress_.drawn.back()];
}

// Tests for equality, so it has to be asked after each single draw: a milestone passed between two
// calls isn't returned.
RefList<RewardRow> PrizeBox::ReachedMilestones() const {
    RefList<RewardRow> rewards;
    for (const auto& milestone : Row().milestones)
        if (milestone->draws == Drawn()) *rewards.AddNew() = milestone->reward;
    return rewards;
}

int PrizeBox::ReplaceIfEmpty() {
    enum { kNotEmpty, kNextBox, kRefilled, kFinished };
    if (Drawn() < Size()) return kNotEmpty;
    if (IsLast() && !lottery_.refills) return kFinished;
    const bool movesOn = !IsLast();
    // Just the index is given, so the old draws are dropped. `movesOn` adds 1 or 0: index 1 of
    // three boxes becomes 2, while the last box keeps its index and is refilled.
    Save({progress_.index + movesOn});
    return movesOn ? kNextBox : kRefilled;
}

// Ordinary prizes may still be inside; just the featured ones have to be gone.
bool PrizeBox::CanMoveOn() const {
    for (int i = 0; i < Row().prizes.size(); ++i)
        if (Row().prizes[i]->featured && Remaining(i) > 0) return false;
    return !IsLast();
}

Ref<R::BoxLotContents> PrizeBox::Describe() const {
    const auto single = lottery_.options.Find([](const auto& row) { return row->draws <= 1; });
    const DrawOptionRow& option = single ? *single : *lottery_.options.front();
    const std::string ticket = option.ticket != 0 ? DescribeItem(option.ticket, 1)->name : "";
    const auto contents = MakeRef<R::BoxLotContents>();
    *contents = {.boxNo = progress_.index + 1,
                 .maxBoxNo = lottery_.boxes.size(),
                 .useItemCount = option.cost.back(),
                 .useItemName = GachaUtil::ConvertGachaTypeToText(int(option.use), ticket),
                 .nextBoxFlag = CanMoveOn()};
    for (int i = 0; const auto& row : Row().prizes) {
        const auto prize = DescribePrize(row->reward);
        prize->maxCount = row->stock;
        prize->remainCount = Remaining(i++);
        (row->featured ? contents->specialRewards : contents->rewards).push_back(prize);
    }
    for (const auto& milestone : Row().milestones) {
        const auto prize = DescribePrize(milestone->reward);
        prize->requireCount = milestone->draws;
        prize->isAchived = Drawn() >= milestone->draws;
        contents->achievementRewards.push_back(prize);
    }
    return contents;
}

}  // namespace sandbox
