#pragma once

#include "app/local_data.h"

namespace Diorama {

struct MainData;

/// One of the player's room slots, or the automatic backup of the room being edited.
class DioramaSettingData : public LocalData {
public:
    /// Where earlier versions kept one backup for all accounts of the device.
    static constexpr const char* AUTO_SAVE_NAME = "velnariumdata_auto";

    explicit DioramaSettingData(std::string name) { dataName = std::move(name); }
    /// Each account has slots of its own.
    static std::string GetSaveDataName(int slot);
    /// The player's record of that slot, registered if need be and read from the store.
    static Ref<DioramaSettingData> LoadSlot(int slot);

    int Slot = 0;
    std::string Title;
    /// Unix seconds; every write sets it.
    std::int64_t Time = 0;
    /// The room's save blob: absent for an empty slot, and empty once such a slot is written and read back.
    std::optional<Bytes> Json;

    /// Empties all but `Slot`.
    void Init();
    void SaveMainData(const MainData& mainData);
    void Restore(const DioramaSettingData& other);
    /// Writes a room into the record. When the store refuses it, the record stays as it was and this gives false.
    [[nodiscard]] bool Store(std::string title, Bytes json);

    /// What an editor that ended without saving has left of the player's work. Absent when there is nothing; damaged
    /// when it cannot be read. Another account's backup is never given.
    static Ref<DioramaSettingData> LoadBackup();
    /// Replaces the player's backup. False when it could not be written.
    static bool WriteBackup(const MainData& mainData, Bytes json);
    /// Gives the player's backup up.
    static void ClearBackup();

protected:
    std::optional<Kp::Json::Object> Serialize() override;
    void Deserialize(const Kp::Json& dic) override;
    void OnDeleted() override { Init(); }
};

}  // namespace Diorama
