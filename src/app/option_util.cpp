/*
 * Keeps the options in force as static values and copies them from and to the save record. One
 * list of pairs serves the reset, `Load` and `Save`, so the three cannot drift apart. `Load` has
 * to come before the first `Save`, which would otherwise write false and 0 over the stored
 * options.
 */
#include "app/option_util.h"

#include "app/local_save_data.h"
#include "app/ports.h"
#include "data/game_data.h"
#include "kp/push_manager.h"
#include "kp/sound_manager.h"

namespace {

/// Calls `visit(option, field)` for each option and the record's field that it mirrors.
template <class Visit>
void ForEachOption(Visit visit) {
    // An option missing from this list is neither loaded nor saved nor reset.
    visit(OptionUtil::SoundFlag, &LocalSaveData::SoundFlag);
    visit(OptionUtil::BgmVolume, &LocalSaveData::BgmVolume);
    visit(OptionUtil::SeVolume, &LocalSaveData::SeVolume);
    visit(OptionUtil::VoiceVolume, &LocalSaveData::VoiceVolume);
    visit(OptionUtil::EffectsFlag, &LocalSaveData::EffectsFlag);
    visit(OptionUtil::BattleEffectsFlag, &LocalSaveData::BattleEffectsFlag);
    visit(OptionUtil::GachaEffectsFlag, &LocalSaveData::GachaEffectsFlag);
    visit(OptionUtil::LightType, &LocalSaveData::LightType);
    visit(OptionUtil::SSType, &LocalSaveData::SSType);
    visit(OptionUtil::NotifyFlag, &LocalSaveData::NotifyFlag);
    visit(OptionUtil::SelectedDeckId, &LocalSaveData::SelectedDeckId);
}

// Resets to false and 0, not to the record's defaults, so `Load` is needed again afterwards.
const engine::OnReset reset{[] { ForEachOption([](auto& option, auto) { option = {}; }); }};

}  // namespace

void OptionUtil::Load() {
    auto& record = *LocalDataManager::Load<LocalSaveData>();
    // Set before the copy, so these effects are on after each load, whatever was stored.
    record.EffectsFlag = true;
    ForEachOption([&](auto& option, auto field) { option = record.*field; });
}

void OptionUtil::Save() {
    auto& record = *LocalDataManager::Load<LocalSaveData>();
    // Overwrites the mirrored fields, so a change made directly in the record is lost here unless
    // the option has it too.
    ForEachOption([&](const auto& option, auto field) { record.*field = option; });
    record.Write();

    PushManager::IsEnableLocalNotification = NotifyFlag;
    if (!NotifyFlag)
        PushManager::CancelAllNotification();
    else
        PushManager::SetStaminaRecoveryNotification(GameData::userData->apRecoveryTime);
}

bool OptionUtil::ToggleSound() {
    SoundFlag = !SoundFlag;
    Kp::SoundManager::Instance()->Mute(!SoundFlag);
    Save();
    return SoundFlag;
}

void OptionUtil::ShowSaveCompletedDialog() { Notices::Show("設定保存", "設定を保存しました"); }
