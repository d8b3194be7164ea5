/*
 * Keeps a player's account by its rules and describes it for replies. Ranks and levels are not
 * stored but worked out from experience, and AP and BP from the time at which they will be full,
 * so `now` has to be set before they are read. Changes that the rules forbid throw a Refusal, with
 * the checks ahead of the change. New players, veterans and rivals go through the same steps: an
 * outfit, costumes, then decks filled with the strongest. A rival follows from an index alone, so
 * the same index gives the same one again.
 */
#include "sandbox/server/player.h"

#include "data/const.h"
#include "data/deck_util.h"
#include "sandbox/server/endpoint.h"

namespace sandbox {
namespace {

const Rules& TheRules() { return Master::Get().rules; }
int PeriodOf(Player::Pool pool) { return pool == Player::Pool::Ap ? Const::ApRecoveryTime : Const::BpRecoveryTime; }

// Built on first use, because OnVeteran objects in other files may register before the globals of
// this file are set up.
std::vector<void (*)(Player&)>& VeteranHooks() {
    static std::vector<void (*)(Player&)> hooks;
    return hooks;
}

void Add(int& amount, int change, const char* shortage) {
    // Compared in 64 bits, so that negating the change cannot overflow. Taking 80 from 50 throws
    // and leaves the amount as it was; a gain beyond the cap is lost.
    if (amount < -std::int64_t{change}) throw Refusal(kRefused, shortage);
    amount = static_cast<int>(std::min<std::int64_t>(std::int64_t{amount} + change, 999'999'999));
}

void Outfit(Player& player, const Outfitting& outfitting) {
    // Gains just what is missing to the start of that rank. Going through GainRankExp also fills
    // AP and BP if the rank rises.
    player.GainRankExp(ExpForLevel(outfitting.rank, TheRules().rankExpStep) - player.rankExp);
    // The balances and outfits are replaced, while costumes and items are added to what the player
    // has.
    player.gold = outfitting.gold;
    player.gems = outfitting.gems;
    player.friendPoints = outfitting.friendPoints;
    player.medals = outfitting.medals;
    // A copy of the player's own, so that later outfits do not end up in the shared rules.
    player.outfits = outfitting.outfits.Copy();
    for (const int costumeId : outfitting.costumes) player.AddCostume(costumeId);
    for (const auto& item : outfitting.items) player.AddItem(item->itemId, item->count);
}

std::string RivalUserId(int index) { return Format("rival-{0}", index); }
std::string RivalInvitationId(int index) { return Format("9{0:D8}", index); }

/// Takes only the very id, for any number of blanks and zeros may stand before an index.
std::optional<int> IndexIn(std::string_view id, std::string_view prefix, std::string (*idOf)(int)) {
    constexpr int kMostRivals = 10'000;
    // The id is built again from the number and compared. "rival-07" parses as 7, whose id is
    // "rival-7", so it is refused. Indices run from 0 to 9999.
    const auto index = id.starts_with(prefix) ? engine::ParseInt(id.substr(prefix.size())) : std::nullopt;
    return index && *index >= 0 && *index < kMostRivals && id == idOf(*index) ? index : std::nullopt;
}

// Attack counts four times: 700 HP with 300 attack (1900) comes before 1000 HP with 200 (1800).
// Equal ones keep the order of the box, and costumes in the warehouses are left out.
std::vector<Ref<R::UserCostume>> StrongestFirst(const Player& player) {
    std::vector<Ref<R::UserCostume>> costumes;
    for (const auto& owned : player.costumes) costumes.push_back(DescribeOwned(*owned));
    std::ranges::stable_sort(costumes, std::greater(),
                             [](const auto& costume) { return costume->hp + 4 * costume->atk; });
    return costumes;
}

/// The supporter deck has one group for each element.
void FillSupporterDeck(Player& player) {
    // With the strongest first, the first costume of an element to find its group's main slot
    // empty is the best one. Zero can mean empty because possession ids start at 1. Element 3 goes
    // to slot 2 * kGroupSlots.
    auto& slots = player.Deck(0)->deck;
    std::ranges::fill(slots, 0);
    for (const auto& costume : StrongestFirst(player))
        if (int& main = slots.at((costume->elementId - 1) * Player::kGroupSlots); main == 0)
            main = costume->possessionId;
}

void FillDecks(Player& player) {
    FillSupporterDeck(player);
    for (const auto& deck : player.decks)
        if (deck->deckId != 0) player.FillDeck(*deck);
}

/// Every costume for which `wanted` holds, each at some level.
void Collect(Player& player, int variation, const std::function<bool(const CostumeRow&)>& wanted) {
    // Levels lie 0 to 15 below the maximum: id 10 with variation 0 gives 70 % 16 = 6, so 54 of 60.
    // A costume already owned gets a second copy.
    for (const auto& row : Master::Get().costumes)
        if (wanted(*row))
            player.AddCostume(row->id)->exp =
                ExpForLevel(row->maxLevel - (row->id + variation) * 7 % 16, TheRules().costumeExpStep);
    // After the costumes, since AddCostume brings in members who have not joined yet. They get
    // levels from 8 to 19; id 3 gives 8 + 15 % 12 = 11.
    for (const auto& member : player.members)
        member->exp = ExpForLevel(8 + (member->id + variation) * 5 % 12, TheRules().memberExpStep);
    // Last, because the order of strength depends on the levels just set.
    FillDecks(player);
}

}  // namespace

std::string Player::Save() {
    // Open topics live outside the record, so their state must be written into it first, or the
    // old text would be saved.
    for (const auto& [key, topic] : openTopics_) savedTopics[key] = topic.write(topic.state);
    return record::ToJson(*this);
}

// Also limits the refill time to what the stored points can need from now on, so a clock that was
// set back cannot stretch the wait. With 2 of 5 BP stored, that is three periods. A time of 0, for
// a full pool, stays 0.
void Player::ComeBackAt(std::int64_t time) {
    now = time;
    for (const Pool pool : {Pool::Ap, Pool::Bp}) {
        Stamina& stamina = pool == Pool::Ap ? ap : bp;
        const std::int64_t longest = std::int64_t{Max(pool) - stamina.stored} * PeriodOf(pool);
        stamina.fullAt = std::min(stamina.fullAt, now + std::max<std::int64_t>(longest, 0));
    }
}

int Player::Rank() const { return LevelForExp(rankExp, TheRules().rankExpStep, TheRules().maxRank); }

void Player::GainRankExp(int exp) {
    // Read before the experience changes, because the points are counted back from a maximum that
    // depends on the rank.
    const int before = Rank(), apBefore = Current(Pool::Ap), bpBefore = Current(Pool::Bp);
    GainUpTo(ExpForLevel(TheRules().maxRank, TheRules().rankExpStep), rankExp, exp);
    if (Rank() == before) return;
    // A new rank fills both pools and stops their refill. Points above the new maximum are kept:
    // at a maximum of 60, 20 AP become 60 and 70 stay 70.
    ap = {std::max(apBefore, Max(Pool::Ap))};
    bp = {std::max(bpBefore, Max(Pool::Bp))};
}

void Player::GainMemberExp(int charaId, int exp) {
    const auto member = ById(members, charaId);
    // Experience for a member who has not joined is dropped without an error.
    if (!member) return;
    const int cap = TheRules().MemberLevelCap(member->limitBreaks);
    GainUpTo(ExpForLevel(cap, TheRules().memberExpStep), member->exp, exp);
}

// Free gems go first: a price of 100 with 30 free ones takes 70 paid. The paid part is taken
// first, because only it can fall short, and a refusal then leaves both as they were. A negative
// count adds that many free gems, which AddItem relies on.
void Player::PayGems(int count) {
    const int free = std::min(count, gems);
    Add(paidGems, free - count, "ジェムが足りません。");
    Add(gems, -free, "ジェムが足りません。");
}

void Player::AddPaidGems(int count) { Add(paidGems, count, "有償ジェムが足りません。"); }

int Player::Max(Pool pool) const { return pool == Pool::Ap ? TheRules().baseAp + Rank() : Const::MaxBp; }

int Player::Current(Pool pool) const {
    const Stamina& stamina = pool == Pool::Ap ? ap : bp;
    // No refill is running, and the stored points may lie above the maximum.
    if (stamina.fullAt == 0) return stamina.stored;
    const std::int64_t wait = std::max<std::int64_t>(stamina.fullAt - now, 0);
    // The points still missing are the wait in periods, rounded up, so a point counts once its
    // whole period is over. With a maximum of 5, a period of 600 and 1500 to wait, 3 are missing
    // and 2 are there.
    return Max(pool) - static_cast<int>((wait + PeriodOf(pool) - 1) / PeriodOf(pool));
}

void Player::Change(Pool pool, int amount) {
    Stamina& stamina = pool == Pool::Ap ? ap : bp;
    // A local copy, so that a refusal leaves the pool unchanged.
    int points = Current(pool);
    Add(points, amount, pool == Pool::Ap ? "スタミナが足りません。" : "RPが足りません。");
    const std::int64_t period = PeriodOf(pool);
    // A full pool needs no refill time, and points above the maximum are kept up to the limit.
    if (points >= Max(pool))
        stamina = {std::min(points, pool == Pool::Ap ? Const::LimitAp : Const::LimitBp)};
    else
        stamina = {points,
                   stamina.fullAt > now ? stamina.fullAt - amount * period : now + (Max(pool) - points) * period};
}

// The currencies and medals have item ids but are kept in fields of their own, so the ids here
// must match those in AddItem. An item never held counts as 0.
int Player::ItemCount(int itemId) const {
    if (itemId == int(Const::ItemID::Gem)) return AllGems();
    if (itemId == int(Const::ItemID::Gold)) return gold;
    if (itemId == int(Const::ItemID::FriendPoint)) return friendPoints;
    if (itemId == kMedalItem) return medals;
    const auto item = items.Find([=](const auto& held) { return held->itemId == itemId; });
    return item ? item->count : 0;
}

// A negative count takes items away and is refused if there are too few.
void Player::AddItem(int itemId, int count) {
    if (itemId == kMedalItem) return Add(medals, count, "メダルが足りません。");
    switch (static_cast<Const::ItemID>(itemId)) {
        case Const::ItemID::Gem:
            // The sign is turned round: a gift becomes a negative price and ends up among the free
            // gems.
            return PayGems(-count);
        case Const::ItemID::Gold:
            return Add(gold, count, "ゴールドが足りません。");
        case Const::ItemID::FriendPoint:
            return Add(friendPoints, count, "トモダチメダルが足りません。");
        default:
            auto item = items.Find([=](const auto& held) { return held->itemId == itemId; });
            // The right side of the assignment runs first, so if the lookup of the id throws, no
            // blank entry is left behind.
            if (!item) (item = items.AddNew())->itemId = Master::Get().Item(itemId).id;
            Add(item->count, count, "アイテムが足りません。");
    }
}

// Does not look at Capacity. Possession ids rise with each costume, which keeps the box sorted by
// id.
Ref<OwnedCostume> Player::AddCostume(int costumeId) {
    const CostumeRow& row = Master::Get().Costume(costumeId);
    if (!ById(members, row.charaId)) members.AddNew()->id = row.charaId;
    const auto lock = static_cast<Const::CostumeAutoLock>(autoLock);
    // Any setting but SR_AND_OVER gives SSR here, and NONE is ruled out in the condition below.
    const auto lockFrom = lock == Const::CostumeAutoLock::SR_AND_OVER ? Const::Rarity::SR : Const::Rarity::SSR;
    const auto costume = costumes.AddNew();
    *costume = {++lastPossessionId, costumeId, 0, lock != Const::CostumeAutoLock::NONE && row.rarity >= int(lockFrom)};
    return costume;
}

// Place 0 is the box, with a list of its own. All other places share `storedCostumes` and differ
// by their number.
RefList<OwnedCostume> Player::CostumesIn(int warehouse) const {
    const auto& kept = warehouse == 0 ? costumes : storedCostumes;
    return kept.Where([=](const auto& owned) { return owned->warehouse == warehouse; });
}

int Player::Capacity(int warehouse) const {
    return warehouse == 0 ? TheRules().costumeBox + boughtBoxSlots : TheRules().warehouseCapacity;
}

RefList<OwnedCostume> Player::CopiesOf(int costumeId) const {
    const auto isCopy = [=](const auto& owned) { return owned->costumeId == costumeId; };
    RefList<OwnedCostume> copies = storedCostumes.Where(isCopy);
    copies.Append(costumes.Where(isCopy));
    return copies;
}

bool Player::IsInTeam(int possessionId) const {
    return std::ranges::any_of(decks, [=](const auto& deck) { return deck->deck.contains(possessionId); });
}

void Player::MoveCostume(int possessionId, int warehouse) {
    // An id that is in neither list ends up with the stored ones and is refused as null. All
    // conditions are tested before anything moves.
    auto& from = ById(costumes, possessionId) ? costumes : storedCostumes;
    const auto costume = ById(from, possessionId);
    Require(costume, "その戦衣は持っていません。");
    // Costume() finds just what is in the box, so a deck must not name a stored costume.
    Require(!IsInTeam(possessionId), "チームに編成中の戦衣は移動できません。");
    Require(warehouse >= 0 && warehouse != costume->warehouse, "その場所には移動できません。");
    Require(CostumesIn(warehouse).size() < Capacity(warehouse), "移動先に空きがありません。");

    // The Ref taken above keeps the costume alive after it leaves the list.
    std::erase(from.Edit(), costume);
    costume->warehouse = warehouse;
    auto& to = (warehouse == 0 ? costumes : storedCostumes).Edit();
    // Goes in before the first greater id, so the list stays sorted: 5 lands between 3 and 8. This
    // also holds between two warehouses, where both lists are the same one.
    to.insert(std::ranges::find_if(to, [=](const auto& other) { return other->id > possessionId; }), costume);
}

List<int> Player::OutfitsOf(int charaId) const {
    const int first = Master::Get().Member(charaId).defaultModelCostume;
    List<int> hers;
    // In the order of the data, not of buying. Her default outfit is there without being owned.
    for (const auto& row : Master::Get().outfits)
        if (row->charaId == charaId && (row->id == first || outfits.contains(row->id))) hers.push_back(row->id);
    return hers;
}

// Throws rather than giving null, so callers use the result untested.
Ref<R::UserDeck> Player::Deck(int deckId) const {
    const auto deck = decks.Find([=](const auto& candidate) { return candidate->deckId == deckId; });
    if (!deck) throw Refusal(kRefused, "そのチームはありません。");
    return deck;
}

Ref<R::UserDeck> Player::AddDeck() {
    // Taken before the deck is added, so ids count up from 0 and the first deck is the
    // supporters'.
    const int id = decks.size();
    const auto deck = decks.AddNew();
    deck->deckId = id;
    deck->deckName = id == 0 ? "サポーターチーム" : Format("チーム{0}", id);
    deck->deck = std::vector<int>(kDeckSlots);
    return deck;
}

// The strongest costume of each different character leads a group, up to the number of groups open
// at this rank. With A1, A2, B1 in order of strength and two groups, A1 and B1 lead and A2 is
// spare.
void Player::FillDeck(R::UserDeck& deck) const {
    const std::size_t groups = DeckUtil::GetAciveMainCount(Rank());
    std::ranges::fill(deck.deck, 0);
    std::set<int> placed;
    std::vector<int> spare;
    for (const auto& costume : StrongestFirst(*this)) {
        // Once all groups have a leader the insertion is skipped, so `placed` still has the number
        // of leaders for the loop below.
        if (placed.size() < groups && placed.insert(costume->charaId).second)
            deck.deck.at((placed.size() - 1) * kGroupSlots) = costume->possessionId;
        else
            spare.push_back(costume->possessionId);
    }
    // Below this rank the second slot of each group stays empty.
    if (Rank() < Const::UnlockRankDeckAssist) return;
    for (std::size_t group = 0; group < std::min(placed.size(), spare.size()); ++group)
        deck.deck.at(group * kGroupSlots + 1) = spare[group];
}

Ref<R::UserData> Player::Describe() const {
    // Zero tells the client that nothing is refilling, also when the time has already passed.
    const auto refillEnd = [this](const Stamina& pool) {
        return pool.fullAt > now ? static_cast<int>(pool.fullAt) : 0;
    };
    // The experience is sent as the part earned since this rank began, and the amount to the next
    // is 0 at the highest rank.
    const int rank = Rank(), step = TheRules().rankExpStep;
    return MakeRef<R::UserData>(R::UserData{.userId = userId,
                                            .guid = guid,
                                            .invitationId = invitationId,
                                            .name = name,
                                            .rank = rank,
                                            .rankExp = rankExp - ExpForLevel(rank, step),
                                            .nextRankExp = rank < TheRules().maxRank ? rank * step : 0,
                                            .rankupExp = rank * step,
                                            .maxQuestId = maxQuestId,
                                            .ap = Current(Pool::Ap),
                                            .maxAp = Max(Pool::Ap),
                                            .apRecoveryTime = refillEnd(ap),
                                            .bp = Current(Pool::Bp),
                                            .maxBp = Max(Pool::Bp),
                                            .bpRecoveryTime = refillEnd(bp),
                                            .gold = gold,
                                            .freeGem = gems,
                                            .paidGem = paidGems,
                                            .friendPoint = friendPoints,
                                            .costumeAutoLock = autoLock});
}

// Null for a costume in a warehouse as well as for one not owned.
Ref<R::UserCostume> Player::Costume(int possessionId) const {
    const auto owned = ById(costumes, possessionId);
    return owned ? DescribeOwned(*owned) : nullptr;
}

Ref<R::UserChara> Player::Member(int charaId) const {
    const auto joined = ById(members, charaId);
    // One who has not joined is described from a blank record, with the possession flag off.
    const OwnedMember owned = joined ? *joined : OwnedMember{};
    const int level = LevelForExp(owned.exp, TheRules().memberExpStep, TheRules().MemberLevelCap(owned.limitBreaks));
    const auto member = DescribeMember(charaId, level, owned.limitBreaks);
    member->exp = owned.exp;
    member->possessionFlag = static_cast<bool>(joined);
    member->favoriteFlag = charaId == partner;
    member->costumeHistory = OutfitsOf(charaId);
    // An outfit that is not among hers is ignored, and the described default stays.
    if (member->costumeHistory.contains(owned.outfit)) member->equippedCostumeId = owned.outfit;
    member->equipedAccessoryFlag = owned.wearsAccessory;
    return member;
}

Ref<R::UserCostume> DescribeOwned(const OwnedCostume& owned) {
    // Limit breaks raise the cap, so experience beyond the present cap shows as a higher level
    // after the next one.
    const int cap = Master::Get().Costume(owned.costumeId).LevelCap(owned.limitBreaks);
    const int level = LevelForExp(owned.exp, TheRules().costumeExpStep, cap);
    const auto costume = DescribeCostume(owned.costumeId, level, owned.limitBreaks, owned.awakenings);
    costume->exp = owned.exp;
    costume->possessionId = owned.id;
    costume->lockFlag = owned.locked;
    return costume;
}

Player NewPlayer(std::string name, std::int64_t now) {
    Player player;
    player.name = std::move(name);
    // The time and full pools come before the outfit, which may raise the rank and then reads
    // both.
    player.now = now;
    player.ap = {player.Max(Player::Pool::Ap)};
    player.bp = {player.Max(Player::Pool::Bp)};
    // Costumes must be there before the decks are filled. There is one deck more than the rules
    // have teams, because deck 0 is for the supporters.
    Outfit(player, TheRules().start);
    while (player.decks.size() <= TheRules().teams) player.AddDeck();
    FillDecks(player);
    return player;
}

void MakeVeteran(Player& player) {
    Outfit(player, TheRules().veteran);
    Collect(player, 0, [](const CostumeRow&) { return true; });
    // Last, so that the hooks find the costumes, members and decks in place.
    for (const auto outfit : VeteranHooks()) outfit(player);
}

std::string RivalName(int index) {
    const auto& names = TheRules().rivals;
    // Past the end of the list the names start again with a number: with 10 names, index 23 takes
    // the fourth and adds 3.
    const int round = index / names.size();
    return names.at(index % names.size()) + (round > 0 ? std::to_string(round + 1) : "");
}

Player Rival(int index) {
    Player rival = NewPlayer(RivalName(index), 0);
    rival.userId = RivalUserId(index);
    rival.invitationId = RivalInvitationId(index);
    rival.partner = TheRules().partners.at(index % TheRules().partners.size());
    // Ahead of Collect, as the rank decides how many groups its decks may fill. Index 2 adds the
    // experience of rank 15 + 74 % 70 = 19 to that of the start.
    rival.GainRankExp(ExpForLevel(15 + index * 37 % 70, TheRules().rankExpStep));
    // Leaves out about a third of the costumes, others for the next index: id 25 gives 177 for
    // index 0, which divides by 3 and is skipped, and 178 for index 1, which is kept.
    Collect(rival, index, [=](const CostumeRow& row) { return (row.id * 7 + row.id / 10 + index) % 3 != 0; });
    return rival;
}

std::optional<int> RivalIndex(std::string_view userId) { return IndexIn(userId, "rival-", RivalUserId); }

int FaceOf(const Player& player) {
    const auto& slots = player.Deck(1)->deck;
    // Rivals show the leader of one of the first four groups of their first team, by index, so
    // that they do not all look alike. Other players show the first group's.
    const int main = slots.at(RivalIndex(player.userId).value_or(0) % 4 * Player::kGroupSlots);
    // A small cast leaves groups empty.
    return main != 0 ? main : slots.front();
}

std::optional<int> RivalWithInvitationId(std::string_view invitationId) {
    return IndexIn(invitationId, "9", RivalInvitationId);
}

OnVeteran::OnVeteran(void (*outfit)(Player&)) { VeteranHooks().push_back(outfit); }

}  // namespace sandbox
