#pragma once

#include "app/local_data.h"
#include "data/const.h"

/// The device's account, its options and a few things that screens remember. Options go through `OptionUtil`.
class LocalSaveData : public LocalData {
public:
    static constexpr const char* DATA_NAME = "userdata";

    LocalSaveData();
    /// Back to the defaults, but for the hidden lottery groups.
    void Init();
    /// A random version 4 GUID as 32 hexadecimal digits.
    static std::string GenGUID();

    /// Empty until the account is registered or taken over.
    std::string UserID;
    std::string GUID;
    std::string InivitationID;
    bool SoundFlag = true;
    float BgmVolume = 0.3f, SeVolume = 0.5f, VoiceVolume = 0.7f;
    bool EffectsFlag = true, BattleEffectsFlag = true, GachaEffectsFlag = true;
    int LightType = 0;
    int SSType = 0;
    bool NotifyFlag = true;
    int SelectedDeckId = 1;
    /// Not stored.
    Const::DeckTeamID SelectedSortieDeckId = Const::DeckTeamID::TeamA;
    std::vector<std::string> HiddenInfoBanners;
    std::vector<int> HiddenGachaGroupIds;
    int SelectedMissionTabId = 0;
    int SelectedMemberMissionCharaId = 0;
    int FollowListSortPriority = 0, ProfileListSortPriority = 0;

protected:
    std::optional<Kp::Json::Object> Serialize() override;
    void Deserialize(const Kp::Json& dic) override;
    void OnReadFailed(std::optional<engine::StoreError::Kind> storeFault) override;
    void OnWriteFailed(std::optional<engine::StoreError::Kind> storeFault) override;
};
