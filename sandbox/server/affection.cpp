// A member's affection: gifts, what her levels bring, and her limit breaks.

#include "sandbox/server/affection.h"

#include "data/records/gift.h"
#include "data/records/lottery.h"
#include "sandbox/server/deeds.h"
#include "sandbox/server/endpoint.h"
#include "sandbox/server/stages.h"
#include "sandbox/server/stories.h"

namespace sandbox {
namespace {

using Const::RewardType;

// clang-format off

/// All members have the same rewards, so the id of a costume or an outfit counts through her own, from 1.
struct LevelRewardRow {
    // Several rows may name the same level; `RewardsAt` then gives them all.
    RECORD_FIELDS(
        (int, level, "level")
        (RewardRow, reward, "reward")
    )
};

// The price of one limit break. Its place in the list is the number of breaks that the member
// already has.
struct LimitBreakRow {
    RECORD_FIELDS(
        (int, gold, "gold")
        (RefList<R::ResponseItem>, items, "items")
    )
};

struct AffectionRows {
    RECORD_FIELDS(
        (int, gemsPerLevel, "gems_per_level")
        (RefList<LevelRewardRow>, levelRewards, "level_rewards")
        (RefList<R::Favorites>, favorites, "favorites")
        (RefList<LimitBreakRow>, limitBreaks, "limit_breaks")  // from the first
        (RefList<R::ResponseItem>, veteranItems, "veteran_items")
    )
};

// clang-format on

/// As the script "Member/Details/giveitem" knows them.
enum Reaction { kPleased = 1, kDelighted = 2 };

// Declared ahead because `Rows` takes it as its check, while the check itself reads `Rows`.
void CheckLevels();
const DataFile<AffectionRows> Rows{"affection", CheckLevels};

const OnVeteran hasGiftsAndTokens{[](Player& player) {
    for (const auto& item : Rows().veteranItems) player.AddItem(item->itemId, item->count);
}};

/// With the id of her own costume or outfit. Nothing when she has fewer.
std::optional<RewardRow> RewardFor(int charaId, RewardRow reward) {
    // Turns a number that counts from 1 into a real id, in the order of the data rows. If her own
    // costumes are 105, 110 and 120, number 2 becomes 110, while 0 and 4 give false. It changes
    // only the copy in `reward`, never the loaded row. Reordering the data rows therefore changes
    // what a level brings.
    const auto nameHers = [&](const auto& rows) {
        const auto own = rows.Where([=](const auto& row) { return row->charaId == charaId; });
        const bool exists = reward.id >= 1 && reward.id <= std::ssize(own);
        if (exists) reward.id = own[reward.id - 1]->id;
        return exists;
    };
    // Only these two types count through her own things; the id of any other reward is passed on
    // as it stands.
    if (reward.type == RewardType::Costume && !nameHers(Master::Get().costumes)) return std::nullopt;
    if (reward.type == RewardType::Model && !nameHers(Master::Get().outfits)) return std::nullopt;
    return reward;
}

// The gems come with every level, whether or not a row names it. A reward of which she has too few
// is left out without an error. `GetDetails` and `RaiseAffection` both ask here, so what is
// announced is also what is given.
std::vector<RewardRow> RewardsAt(int charaId, int level) {
    std::vector<RewardRow> rewards{{.type = RewardType::Gem, .count = Rows().gemsPerLevel}};
    for (const auto& row : Rows().levelRewards) {
        if (row->level != level) continue;
        if (const auto reward = RewardFor(charaId, row->reward)) rewards.push_back(*reward);
    }
    return rewards;
}

void CheckLevels() {
    const Master& master = Master::Get();
    // `NextLimitBreak` uses the number of breaks as an index. With at most 4 breaks it reads rows
    // 0 to 3, so there must be 4 of them; more do no harm.
    if (Rows().limitBreaks.size() < master.rules.memberMaxBreaks)
        throw engine::LoadError("limit_breaks has fewer rows than member_max_breaks in rules.json");
    for (const auto& row : Rows().levelRewards) {
        const auto has = [&](const auto& member) { return RewardFor(member->id, row->reward).has_value(); };
        // Members may have different numbers of costumes, so it is enough that one of them can get
        // the reward. If none can, the row would never give anything, and loading fails.
        if (std::ranges::none_of(master.members, has))
            throw engine::LoadError(
                Format("the reward of level {0} is number {1} of each member's own, from 1, which none has", row->level,
                       row->reward.id));
    }
}

// Compares for the exact level, so a caller that passes over several levels has to ask for each of
// them.
std::vector<std::string> QuestsOpenedAt(int charaId, int level) {
    std::vector<std::string> names;
    for (const auto& quest : Quests())
        if (quest->charaId == charaId && quest->charaLevel == level) names.push_back(quest->name);
    return names;
}

// `Give` does the handing over, and this must be its only call for a reward. The lines after it
// merely describe the reward to the client, each type in a list of its own; costumes are taken
// from what `Give` returns.
void GiveInto(R::MemberLevelupBonus& bonus, Player& player, const RewardRow& reward) {
    bonus.costumes.Append(Give(player, reward).costumes);
    if (reward.type == RewardType::Gem) bonus.gem.push_back(reward.count);
    if (reward.type == RewardType::Gold) bonus.gold.push_back(reward.count);
    if (reward.type == RewardType::FriendPoint) bonus.friendPoint.push_back(reward.count);
    if (reward.type == RewardType::Item) bonus.items.push_back(DescribeGiftItem(reward.id, reward.count));
    if (reward.type == RewardType::Model) bonus.modelCostumes.push_back(DescribeOutfit(reward.id));
}

void GetDetails(Call& call) {
    const Rules& rules = Master::Get().rules;
    const int charaId = JoinedMember(call.player, call.Int("chara_id")).id;
    // The reply and `details` refer to the same object, so what is filled in below reaches the
    // client.
    const auto details = call.reply.memberDetails = MakeRef<R::MemberDetails>();
    details->limitbreakFlag = call.player.Member(charaId)->limitbreakFlag;
    // Runs up to the cap after all limit breaks, not her present one, so the list also shows
    // levels that she cannot reach yet. It starts at 2, as the first level is not gained.
    for (int level = 2; level <= rules.MemberLevelCap(rules.memberMaxBreaks); ++level) {
        auto& texts = details->levelBonusList[engine::ToString(level)];
        for (const auto& reward : RewardsAt(charaId, level)) {
            // Costumes and outfits are named without a number; the count is still passed to
            // `Format`, whose text then has no place for it.
            const char* form = reward.type == RewardType::Costume ? "戦衣「{0}」"
                               : reward.type == RewardType::Model ? "コスチューム「{0}」"
                                                                  : "{0}×{1}";
            texts.push_back(Format(form, NameOf(reward), reward.count));
        }
        for (const auto& name : QuestsOpenedAt(charaId, level)) texts.push_back(Format("ミッション「{0}」", name));
        for (const auto& name : StoriesOpenedAt(charaId, level)) texts.push_back(Format("ストーリー「{0}」", name));
    }
}
const Endpoint getMemberDetails{"/getMemberDetails", GetDetails};

void GiveGift(Call& call) {
    Player& player = call.player;
    const int charaId = JoinedMember(player, call.Int("chara_id")).id;
    const auto uses = call.params["use_items"].AsArray();
    Require(uses.size() == 1, "贈り物をひとつ選んでください。");
    // The count comes from the client. It has to be checked as positive before it is negated for
    // `AddItem`, or a negative one would add gifts instead of taking them.
    const int count = uses[0]["count"].AsInt();
    const auto item = ById(Master::Get().items, uses[0]["item_id"].AsInt());
    Require(item && item->type == int(Const::ItemType::Gift) && count > 0, "そのアイテムは贈れません。");
    player.AddItem(item->id, -count);
    CountDeed(player, Deed::GiveMemberGift, count);

    const auto liking =
        FavoriteGifts().Find([&](const auto& row) { return row->charaId == charaId && row->itemId == item->id; });
    // Three gifts of 100 with a rate of 1.5 give 450, and 300 without a liking. The product is a
    // `double` and is capped before the cast, since a large count could exceed an `int`.
    const double exp = double(count) * item->exp * (liking ? liking->rate : 1);
    const auto result = call.reply.memberGiftResult = MakeRef<R::MemberGiftResult>();
    result->levelupBonus = RaiseAffection(player, charaId, static_cast<int>(std::min<double>(exp, INT32_MAX)));
    // Read after the affection was raised, so that the client sees the new level.
    result->userChara = player.Member(charaId);
    result->favoriteFlag = bool(liking);
    result->reaction = liking ? kDelighted : kPleased;
}
const Endpoint giveItem{"/giveItem", GiveGift};

// A member without breaks gets row 0, the price of her first. The check comes first, because at
// the limit there need not be a further row.
const LimitBreakRow& NextLimitBreak(const OwnedMember& member) {
    Require(member.limitBreaks < Master::Get().rules.memberMaxBreaks, "これ以上は覚醒できません。");
    return *Rows().limitBreaks.at(member.limitBreaks);
}

// Takes nothing and changes nothing. It describes her at her present level with one more break,
// and beside each item of the price how many the player holds. Unlike `BreakLimit`, it does not
// ask for the full level.
void PreviewLimitBreak(Call& call) {
    Player& player = call.player;
    const OwnedMember& member = JoinedMember(player, call.Int("chara_id"));
    const LimitBreakRow& cost = NextLimitBreak(member);
    const auto preview = call.reply.limitbreakCharaResult = MakeRef<R::LimitbreakCharaResult>();
    preview->userChara = DescribeMember(member.id, player.Member(member.id)->level, member.limitBreaks + 1);
    preview->requireGold = cost.gold;
    for (const auto& item : cost.items)
        *preview->useItemList.AddNew() = {item->itemId, item->count, player.ItemCount(item->itemId),
                                          DescribeItem(item->itemId, 0)->icon};
}
const Endpoint confirmLimitbreakMember{"/confirmLimitbreakMember", PreviewLimitBreak};

void BreakLimit(Call& call) {
    Player& player = call.player;
    OwnedMember& member = JoinedMember(player, call.Int("chara_id"));
    // Fetched before `limitBreaks` rises, as afterwards the same call would name the next price,
    // or refuse.
    const LimitBreakRow& cost = NextLimitBreak(member);
    Require(player.Member(member.id)->limitbreakFlag == 1, "親愛度が上限に達していません。");
    // Gold is kept as an item too, so it is paid in the same way as the rest of the price.
    player.AddItem(int(Const::ItemID::Gold), -cost.gold);
    for (const auto& item : cost.items) player.AddItem(item->itemId, -item->count);
    ++member.limitBreaks;
    CountDeed(player, Deed::LimitBreakMember);
    // The sample's members have no skills of their own that could rise.
    call.reply.limitbreakMemberResult = MakeRef<R::LimitbreakMemberResult>();
}
const Endpoint limitbreakMember{"/limitbreakMember", BreakLimit};

}  // namespace

// Compares the level before and after, so one large gift can pass several levels: from 3 to 5 it
// gives the rewards of 4 and of 5, while the text names only 5. Without a new level the result is
// empty, but not null.
Ref<R::MemberLevelupBonus> RaiseAffection(Player& player, int charaId, int exp) {
    const int before = player.Member(charaId)->level;
    player.GainMemberExp(charaId, exp);
    const int after = player.Member(charaId)->level;
    const auto bonus = MakeRef<R::MemberLevelupBonus>();
    if (after > before) bonus->bonusText.push_back(Format("親愛度がLv.{0}になりました。", after));
    for (int level = before + 1; level <= after; ++level) {
        for (const auto& reward : RewardsAt(charaId, level)) GiveInto(*bonus, player, reward);
        bonus->charaQuests.Append(QuestsOpenedAt(charaId, level));
        bonus->charaScenarios.Append(StoriesOpenedAt(charaId, level));
    }
    return bonus;
}

const RefList<R::Favorites>& FavoriteGifts() { return Rows().favorites; }

// The reference leads into the player's own list, so a change such as the one in `BreakLimit` is a
// change to the account.
OwnedMember& JoinedMember(Player& player, int charaId) {
    const auto member = ById(player.members, charaId);
    Require(member, "そのメンバーはまだ仲間になっていません。");
    return *member;
}

}  // namespace sandbox
