/*
 * Lists, edits, renames and adds a player's teams, and shows rival teams as the clears of a stage.
 * Whether a team is in use is not stored: DescribeDecks works it out from the running battles on
 * each call, and both lists as well as the lock in SetDeck rest on it. A new line-up passes
 * CheckSlots as a whole before it replaces the saved one. The clears are built from a rival's
 * first team, with its slots split into groups.
 */
#include <set>

#include "data/deck_util.h"
#include "sandbox/server/battle.h"
#include "sandbox/server/deeds.h"
#include "sandbox/server/endpoint.h"

/// The player's teams, and those with which others cleared a stage.
namespace sandbox {
namespace {

using DeckUtil::IsMainSlot;
using DeckUtil::kSupporterDeckId;
using DeckUtil::MainGroupCostumeCount;

/// Copies of the saved teams, each with the running battles that use it.
RefList<R::UserDeck> DescribeDecks(Player& player) {
    // The marks below are written into copies; on the saved decks they would outlast the battles.
    const auto decks = record::DeepCopy(player.decks);
    for (const auto& battle : BattlesOf(player))
        for (const auto& deck : decks) {
            // One team may be in several running battles. It then collects an id and a name for
            // each, in the same order in both lists.
            if (battle->outcome != Outcome::Running || battle->deckId != deck->deckId) continue;
            deck->inBattleFlag = 1;
            deck->battleIds.push_back(battle->id);
            deck->battleNames.push_back(StageOf(*battle).name);
        }
    return decks;
}
const Endpoint getDeckList{"/getDeckList", [](Call& call) { call.reply.userDeckList = DescribeDecks(call.player); }};

RefList<R::UserDeck> UsedDecks(Player& player) {
    return DescribeDecks(player).Where([](const auto& deck) { return deck->inBattleFlag == 1; });
}
const Endpoint getUsedDecks{"/getUsedDecks", [](Call& call) { call.reply.userDeckList = UsedDecks(call.player); }};

// Assist slots need one common rank in all teams, the supporter team included. For main slots the
// division gives the group's index, and the supporter team needs no rank.
int UnlockRank(int deckId, int slot) {
    if (!IsMainSlot(slot)) return Const::UnlockRankDeckAssist;
    return deckId == kSupporterDeckId ? 0 : DeckUtil::GroupUnlockRank(slot / MainGroupCostumeCount);
}

// Takes the whole line-up, with 0 for an empty slot, and throws at the first broken rule. It
// changes nothing itself.
void CheckSlots(const Player& player, const R::UserDeck& saved, const std::vector<int>& slots) {
    Require(std::ssize(slots) == Player::kDeckSlots, "チームの枠の数が違います。");
    const bool isSupporter = saved.deckId == kSupporterDeckId;
    // The first slot can be exchanged but not emptied once it is filled, except in the supporter
    // team.
    Require(isSupporter || slots.front() != 0 || saved.deck.front() == 0, "1枠目の戦衣は外せません。");
    std::set<int> costumes, mainMembers;
    for (int slot = 0; slot < Player::kDeckSlots; ++slot) {
        // A supporter may stand in several groups.
        if (isSupporter && IsMainSlot(slot)) costumes.clear();
        if (slots[slot] == 0) continue;
        const auto costume = player.Costume(slots[slot]);
        Require(costume, "その戦衣は持っていません。");
        // The subtraction gives the first slot of the group. If groups had 3 slots, slot 4 would
        // look at 4 - 1 = 3.
        Require(slots[slot - slot % MainGroupCostumeCount] != 0, "メイン戦衣が設定されていません。");
        // The rank is asked only for a slot that was empty so far; a filled one may be changed at
        // any rank.
        Require(saved.deck.at(slot) != 0 || player.Rank() >= UnlockRank(saved.deckId, slot),
                "その枠はまだ解放されていません。");
        Require(costumes.insert(slots[slot]).second, "同じ戦衣が重複しています。");
        // Two different costumes of one member pass the check above, so the members of the main
        // slots are compared separately.
        if (!isSupporter && IsMainSlot(slot))
            Require(mainMembers.insert(costume->charaId).second, "メイン戦衣のメンバーが重複しています。");
    }
}

void SetDeck(Call& call) {
    const auto deck = call.player.Deck(call.Int("deck_id"));
    Require(!UsedDecks(call.player).Find([&](const auto& used) { return used->deckId == deck->deckId; }),
            "進行中のミッションで使用しているチームです。");
    std::vector<int> slots;
    for (const auto& id : call.params["deck"].AsArray()) slots.push_back(id.AsInt());
    // This has to come before the assignment, so that a refused line-up leaves the saved team as
    // it was.
    CheckSlots(call.player, *deck, slots);
    deck->deck = slots;
    CountDeed(call.player, Deed::EditTeam);
}
const Endpoint setDeck{"/setDeck", SetDeck};

void SetDeckName(Call& call) {
    constexpr int kLongestName = 6;
    const auto deck = call.player.Deck(call.Int("deck_id"));
    const auto name = call.Text("deck_name");
    Require(deck->deckId != kSupporterDeckId, "このチームの名前は変更できません。");
    Require(FitsLine(name, kLongestName), "チーム名は1～6文字で入力してください。");
    deck->deckName = name;
}
const Endpoint setDeckName{"/setDeckName", SetDeckName};

void BuyDeck(Call& call) {
    // The first deck is the supporter team.
    const int owned = call.player.decks.size() - 1;
    // The client must name the number it knows. With 5 teams it sends 5; the same request sent
    // again meets 6 and is refused before a second gem is paid.
    Require(owned < Const::MaxDeckCount && call.Int("deck_count") == owned, "チーム枠を拡張できません。");
    // Paying comes first, so a payment that throws adds no team.
    call.player.PayGems(1);
    const auto deck = call.player.AddDeck();
    call.reply.buyDeck = MakeRef<R::BuyDeck>(R::BuyDeck{deck->deckId, deck->deckName, deck->deck});
}
const Endpoint buyDeck{"/buyDeck", BuyDeck};

R::StageClearInfo DescribeClear(const Player& rival) {
    R::StageClearInfo clear{.userName = rival.name};
    const auto& slots = rival.Deck(1)->deck;
    for (int slot = 0; slot < slots.size(); ++slot) {
        const auto costume = rival.Costume(slots[slot]);
        if (!costume) continue;
        costume->lockFlag = 0;
        // A main slot opens a new group and the assist slots after it join the group opened last.
        // A filled assist slot therefore needs a filled main slot before it.
        if (IsMainSlot(slot)) clear.data.push_back(kEmptyList);
        *clear.data.Edit().back().AddNew() = {costume, rival.Member(costume->charaId)};
    }
    return clear;
}

void GetStageClearInfo(Call& call) {
    constexpr int kRecords = 3;
    const StageRow& stage = FindStage(call.Int("quest_id"), call.Int("stage_id"));
    // A stage without waves has no battle to show a team for, so the list stays unfilled.
    if (stage.waves.empty()) return;
    // Neighbouring ids overlap: stage 100 asks for rivals 100 to 102, stage 101 for 101 to 103.
    for (int i = 0; i < kRecords; ++i) *call.reply.stageClearInfoList.AddNew() = DescribeClear(Rival(stage.id + i));
}
const Endpoint getStageClearInfo{"/getStageClearInfo", GetStageClearInfo};

}  // namespace
}  // namespace sandbox
