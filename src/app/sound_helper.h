#pragma once

#include "engine/core/enum.h"

namespace orsol {

/// Plays the game's sounds by the number of their file.
class SoundHelper {
public:
    /// Some files have no name here. 67 to 69 are reserved.
    ENGINE_MEMBER_ENUM(SeID, Ok = 1, Cancel, OpenWindow, CloseWindow, LoginBonus, LoginBonusSP, Back, GaugeUp, GoBattle,
                       RushGaugeFull = 38, SendBattleRescue, BattleWin = 46, BattleLose, RecieveReward = 49,
                       PlayerRankUp, MemberLevelUp, MemberLimitbreak, GiveItem, CostumePowerupSuccess,
                       CostumePowerupGreatSuccess, CostumeLevelup, CostumeLimitbreak, CostumeSell, PlayFriendGacha,
                       PlayNormalGacha, PlaySpGacha, GachaResultCostumeN, GachaResultCostumeR, GachaResultCostumeSR,
                       GachaResultCostumeSSR, GachaResultCostumeUR, BattleTurn = 92, BattleBossArrival = 98,
                       BattleTargetSelect = 113)
    ENGINE_MEMBER_ENUM(BgmID, ThemeSong, TitleSpring, TitleSummer, TitleAutumn, TitleWinter, Costume, Member, Gacha,
                       Quest)

    static void PlaySe(SeID id);
    static void PlayBgm(BgmID id);
};

}  // namespace orsol

/// The sound of most buttons.
inline void PlayOk() { orsol::SoundHelper::PlaySe(orsol::SoundHelper::SeID::Ok); }
