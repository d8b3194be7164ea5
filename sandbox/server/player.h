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
    )
};

struct OwnedMember {
    RECORD_FIELDS(
        (int, id, "id")
        (int, exp, "exp")
    )
};

/// A pool that refills by one point each period.
struct Stamina {
    RECORD_FIELDS(
        (int, stored, "stored")  // counts while nothing is refilling
        (std::int64_t, fullAt, "full_at")
    )
};

/// All that is saved of one account. Functions that pay throw `Refusal` when the player has too little.
class Player {
public:
    static constexpr int kDeckSlots = 24, kGroupSlots = 4;
    enum class Pool { Ap, Bp };

    RECORD_FIELDS(
        (std::string, userId, "user_id")
        (std::string, guid, "guid")
        (std::string, sessionId, "session_id")
        (std::string, invitationId, "invitation_id")
        (std::string, passwordSalt, "password_salt")
        (std::string, passwordHash, "password_hash")
        (std::string, name, "name")
        (int, partner, "partner")  // 0 until the tutorial has ended
        (int, rankExp, "rank_exp")
        (int, maxQuestId, "max_quest_id", 1)
        (int, gold, "gold")
        (int, gems, "gems")
        (int, friendPoints, "friend_points")
        (int, autoLock, "auto_lock")
        (Stamina, ap, "ap")
        (Stamina, bp, "bp")
        (int, lastPossessionId, "last_possession_id")
        (RefList<OwnedCostume>, costumes, "costumes")
        (RefList<OwnedMember>, members, "members")
        (RefList<R::UserItem>, items, "items")
        (RefList<R::UserDeck>, decks, "decks")
        (TextMap<std::string>, savedTopics, "topics")
    )

    // clang-format on

    /// The time of the request, in Unix seconds.
    std::int64_t now = 0;
    /// The number of the game's day, which begins at midnight in Japan.
    std::int64_t Day() const { return (now + 9 * 3600) / (24 * 3600); }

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
    void GainMemberExp(int charaId, int exp);
    void PayGems(int count);

    int Max(Pool pool) const;
    int Current(Pool pool) const;
    /// A negative amount pays; a positive one may go beyond the maximum.
    void Change(Pool pool, int amount);

    int ItemCount(int itemId) const;
    /// A negative count pays. Also takes the ids that stand for gems, gold and friend points.
    void AddItem(int itemId, int count);
    /// Its member joins, if she is new.
    Ref<OwnedCostume> AddCostume(int costumeId);
    /// Refuses an id that names none.
    Ref<R::UserDeck> Deck(int deckId) const;
    Ref<R::UserDeck> AddDeck();
    /// Gives each member's strongest costume a group of the deck, as far as the rank allows.
    void FillDeck(R::UserDeck& deck) const;

    Ref<R::UserData> Describe() const;
    /// Absent when the player does not own it.
    Ref<R::UserCostume> Costume(int possessionId) const;
    /// Also for a member who has not joined yet.
    Ref<R::UserChara> Member(int charaId) const;

private:
    struct OpenTopic {
        std::any state;
        std::string (*write)(const std::any&) = nullptr;
    };
    std::map<std::string, OpenTopic> openTopics_;
};

Player NewPlayer(std::string name, std::int64_t now);
/// Raises a new player to a high rank, with every costume and full teams.
void MakeVeteran(Player& player);

/// The made-up other players: supporters, raid companions, ranking entries. The same index gives the same one.
Player Rival(int index);
/// The index of the rival with that user id.
std::optional<int> RivalIndex(std::string_view userId);
std::optional<int> RivalWithInvitationId(std::string_view invitationId);

/// Declared at namespace scope by a topic that has something to give to a veteran, such as cleared stages.
struct OnVeteran {
    explicit OnVeteran(void (*outfit)(Player&));
};

}  // namespace sandbox
