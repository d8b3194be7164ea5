#pragma once

#include "data/gacha_util.h"
#include "engine/engine.h"

/// Hands a play over to the draw animation and the result screen.
struct GachaResultArgments {
    static Ref<OrsolResponse::PlayLot> playGachaResultData;
    /// A `GachaCostType`.
    static int use;
    static int playGachaId;
    /// The key and the cap of the draw option, from which the result screen offers it again.
    static std::string variableCount;
    static int forcePlayCount;
    /// Its notices have been shown. They are not repeated when the player comes back to the result.
    static bool isPresented;

    static void Init();
    /// Leaves for the animation or, when there is none to show, for the result.
    static void ToAnimOrResult();
    /// Back from the result leads to the gacha top, and from there home.
    static void ToResult();
};

/// One press of a draw option: what it draws and what it costs.
struct GachaOffer {
    /// `forcePlayCount` caps the draws; 0 for no cap.
    static GachaOffer Of(int use, const OrsolResponse::LotCost& cost, const std::string& variableCount,
                         int forcePlayCount);
    /// The same option once more, always at its later price. Nothing when it is gone or used up.
    static std::optional<GachaOffer> Replay(const OrsolResponse::LotParamDictionaryValue& gacha);

    /// A `GachaCostType`.
    int use = 0;
    int ticketId = 0;
    std::string ticketName;
    /// The option's key: its number of draws, or "0" for as many as the player can pay for.
    std::string variableCount;
    int forcePlayCount = 0;
    /// At least 1.
    int playCount = 1;
    /// The price of all its draws.
    int useCount = 0;
    /// The draws made so far. The server refuses a play whose count, and so whose price, is out of date.
    int currentCount = 0;
    bool isReplay = false;

    bool IsVariable() const;
    bool IsPaidInGems() const;
    bool IsFree() const { return useCount == 0 && IsPaidInGems(); }
    bool IsAffordable() const { return GachaUtil::GetPossessionResourceCount(use, ticketId) >= useCount; }
    std::string Question(const std::string& gachaName) const;
};

/// Asks, draws, fetches what the draw has changed and leaves for its presentation. When the draw is refused, or the
/// fetching is given up, `reloadTop` runs instead, since what the screen offers no longer holds.
Routine PlayGacha(int gachaId, std::string gachaName, GachaOffer offer, Action reloadTop);

/// Fetches the costumes, members and items that the last play has changed, unless that has been done.
Task<bool> PlayGachaConnections();
