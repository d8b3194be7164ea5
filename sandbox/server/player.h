#pragma once

#include <any>

#include "data/records/deck.h"
#include "sandbox/server/master.h"

namespace sandbox {

// clang-format off

struct OwnedCostume {
    RECORD_FIELDS(
        (int, id, "id")  // the possession id
        (int, costumeId, "costume_id")
        (int, exp, "exp")
        (bool, locked, "locked")
        (int, limitBreaks, "limit_breaks")  // each raises the level cap
        (int, awakenings, "awakenings")  // each raises the skills' level
        (int, warehouse, "warehouse")  // 0 in the box; see `Player::MoveCostume`
    )
};

struct OwnedMember {
    RECORD_FIELDS(
        (int, id, "id")
        (int, exp, "exp")
        (int, limitBreaks, "limit_breaks")  // each raises the level cap
        (int, outfit, "outfit")  // the one she wears; 0 for her first
        (bool, wearsAccessory, "wears_accessory", true)
    )
};

/// A pool that refills by one point each period.
struct Stamina {
    RECORD_FIELDS(
        (int, stored, "stored")  // as of the latest change
        (std::int64_t, fullAt, "full_at")
    )
};

/// All that is saved of one account. Functions that pay throw `Refusal` when the player has too little.
class Player {
public:
    static constexpr int kDeckSlots = 24, kGroupSlots = 4;
    /// The item that stands for `medals`, as others do for gems, gold and friend points.
    static constexpr int kMedalItem = 1003;
    enum class Pool { Ap, Bp };

    RECORD_FIELDS(
        (std::string, userId, "user_id")
        (std::string, guid, "guid")
        (std::string, sessionId, "session_id")
        (std::string, invitationId, "invitation_id")
        (std::string, passwordSalt, "password_salt")
        (std::string, passwordHash, "password_hash")
        (std::string, name, "name")
        (int, partner, "partner")  // the favourite member; 0 until the tutorial has ended
        (int, rankExp, "rank_exp")
        (int, maxQuestId, "max_quest_id")  // the last chapter cleared
        (int, gold, "gold")
        (int, gems, "gems")  // the free ones
        (int, paidGems, "paid_gems")
        (int, medals, "medals")  // of the room shop; those for sold costumes are an item
        (int, friendPoints, "friend_points")
        (int, autoLock, "auto_lock")
        (Stamina, ap, "ap")
        (Stamina, bp, "bp")
        (int, lastPossessionId, "last_possession_id")
        (int, boughtBoxSlots, "bought_box_slots")
        (RefList<OwnedCostume>, costumes, "costumes")  // the box, by id
        (RefList<OwnedCostume>, storedCostumes, "stored_costumes")  // all warehouses, by id
        (RefList<OwnedMember>, members, "members")
        (List<int>, outfits, "outfits")  // those given, also for members who have not joined yet
        (List<int>, roomItems, "room_items")  // those given; see `OwnedRoomItems`
        (RefList<R::UserItem>, items, "items")
        (RefList<R::UserDeck>, decks, "decks")
        (TextMap<std::string>, savedTopics, "topics")
    )

    // clang-format on

    /// The time of the request, in Unix seconds.
    std::int64_t now = 0;
    /// Sets `now`. If the machine's clock was set back, both pools refill from what was stored.
    void ComeBackAt(std::int64_t time);
    /// The number of the game's day, which begins at midnight in Japan.
    std::int64_t Day() const { return (now + kUtcOffset) / kDaySeconds; }
    /// The first second of today, or of the day so many days later.
    std::int64_t Midnight(int days = 0) const { return (Day() + days) * kDaySeconds - kUtcOffset; }

    /// A topic's own saved state: a record with `static constexpr const char* kTopic`, saved along with the player.
    template <class T>
    T& State() {
        auto& topic = openTopics_[T::kTopic];
        if (!topic.state.has_value()) {
            const std::string* saved = savedTopics.Find(T::kTopic);
            topic = {saved ? record::FromJson<T>(*saved) : T{},
                     [](const std::any& state) { return record::ToJson(std::any_cast<const T&>(state)); }};
        }
        return std::any_cast<T&>(topic.state);
    }
    std::string Save();

    int Rank() const;
    /// A new rank refills both pools.
    void GainRankExp(int exp);
    /// Experience beyond her cap is lost.
    void GainMemberExp(int charaId, int exp);

    int AllGems() const { return gems + paidGems; }
    /// Takes the free ones first.
    void PayGems(int count);
    /// A negative count pays, with paid gems only.
    void AddPaidGems(int count);

    int Max(Pool pool) const;
    int Current(Pool pool) const;
    /// A negative amount pays; a positive one may go beyond the maximum.
    void Change(Pool pool, int amount);

    /// Both also take the ids that stand for gems, gold, friend points and medals. A negative count pays.
    int ItemCount(int itemId) const;
    void AddItem(int itemId, int count);

    /// Into the box, even when that is full. Its member joins, if she is new.
    Ref<OwnedCostume> AddCostume(int costumeId);
    /// Of the box (0) or of a warehouse.
    RefList<OwnedCostume> CostumesIn(int warehouse) const;
    int Capacity(int warehouse = 0) const;
    /// The box's free places; never below 0.
    int BoxRoom() const { return std::max(Capacity() - costumes.size(), 0); }
    /// Those in the warehouses, then those in the box.
    RefList<OwnedCostume> CopiesOf(int costumeId) const;
    /// The supporter team counts too.
    bool IsInTeam(int possessionId) const;
    /// To the box (0) or a warehouse, which the caller must know to exist. Refuses a costume that is not owned, is in
    /// a team or is there already, and a destination that is full.
    void MoveCostume(int possessionId, int warehouse);
    /// Her first outfit and those that the player has been given.
    List<int> OutfitsOf(int charaId) const;

    /// Refuses an id that names none.
    Ref<R::UserDeck> Deck(int deckId) const;
    Ref<R::UserDeck> AddDeck();
    /// Gives each member's strongest costume a group of the deck, as far as the rank allows.
    void FillDeck(R::UserDeck& deck) const;

    Ref<R::UserData> Describe() const;
    /// Absent when it is not in the box, so a stored costume can join no team.
    Ref<R::UserCostume> Costume(int possessionId) const;
    /// Also for a member who has not joined yet.
    Ref<R::UserChara> Member(int charaId) const;

private:
    static constexpr int kUtcOffset = 9 * 3600;

    struct OpenTopic {
        std::any state;
        std::string (*write)(const std::any&) = nullptr;
    };
    std::map<std::string, OpenTopic> openTopics_;
};

/// The client's record of a costume, wherever it is kept.
Ref<R::UserCostume> DescribeOwned(const OwnedCostume& owned);

Player NewPlayer(std::string name, std::int64_t now);
/// Raises a new player to a high rank, with every costume and full teams.
void MakeVeteran(Player& player);

/// The made-up other players: supporters, raid companions, ranking entries. The same index gives the same one.
Player Rival(int index);
std::string RivalName(int index);
/// The index of the rival with that user id.
std::optional<int> RivalIndex(std::string_view userId);
/// The main of the first team that stands for a player in a list. Rivals build their teams alike, so they take turns
/// with the first four groups to show different faces.
int FaceOf(const Player& player);
std::optional<int> RivalWithInvitationId(std::string_view invitationId);

/// Declared at namespace scope by a topic that has something to give to a veteran, such as cleared stages.
struct OnVeteran {
    explicit OnVeteran(void (*outfit)(Player&));
};

}  // namespace sandbox
