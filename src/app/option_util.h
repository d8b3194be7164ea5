#pragma once

/// The options in force. All are false or 0 until `Load`.
class OptionUtil {
public:
    static inline bool SoundFlag = false;
    static inline float BgmVolume = 0, SeVolume = 0, VoiceVolume = 0;
    static inline bool EffectsFlag = false, BattleEffectsFlag = false, GachaEffectsFlag = false;
    static inline int LightType = 0;
    static inline int SSType = 0;
    static inline bool NotifyFlag = false;
    static inline int SelectedDeckId = 0;

    static void Load();
    /// Also sets or cancels the stamina notification.
    static void Save();
    /// Flips the sound, which is heard and stored at once. Returns whether it is on now.
    static bool ToggleSound();
    static bool IsLight() { return LightType == 0; }
    static void ShowSaveCompletedDialog();
};
