/*
 * Keeps the player's rooms as local records, one for each slot and one for the backup, with the
 * account's id in their names. Records are fetched by name from `LocalDataManager`, so repeated
 * requests share one object, and are then refreshed from the store. `GameData::userData` must be
 * set before any of the names is built.
 */
#include "app/diorama_setting_data.h"

#include "app/diorama_main_data.h"
#include "data/game_data.h"
#include "kp/time_utility.h"

namespace Diorama {
namespace {

using Record = Ref<DioramaSettingData>;

// With the id "abc", slot 2 is "abc_velnariumdata_2" and the backup "abc_velnariumdata_auto".
std::string SaveDataName(std::string_view which) {
    return Format("{0}_velnariumdata_{1}", GameData::userData->invitationId, which);
}

/// As it stands in memory; registered if need be.
Record GetRecord(const std::string& name) {
    // Checked first because the manager finds only the first record of a name; a second one would
    // never be reached.
    if (!LocalDataManager::IsLocalData(name)) LocalDataManager::AddLocalData(MakeRef<DioramaSettingData>(name));
    return LocalDataManager::Get<DioramaSettingData>(name);
}

// The size test also rules out the empty blob that a written empty slot reads back as.
bool HoldsRoom(const DioramaSettingData& record) { return record.Json && record.Json->size() > RoomFile::kLeastSize; }

Record OwnBackup() { return GetRecord(SaveDataName("auto")); }

/// The backup from the time when the device had only one, if its room names the player as the owner.
Record FindSharedBackup() {
    const auto backup = LocalDataManager::Load<DioramaSettingData>(DioramaSettingData::AUTO_SAVE_NAME);
    if (!HoldsRoom(*backup)) return nullptr;
    try {
        const auto owner = RoomFile::Read(*backup->Json).header.InvitationId;
        return owner == GameData::userData->invitationId ? backup : nullptr;
    } catch (const Kp::DataError&) {
        // A blob that cannot be parsed names no owner, so it counts as not the player's.
        return nullptr;
    }
}

// Serves both `MainData` and another record. The target keeps its name and its damaged state, for
// only the room's fields are copied.
template <class Room>
void CopyRoom(DioramaSettingData& record, const Room& room) {
    record.Slot = room.Slot;
    record.Title = room.Title;
    record.Time = room.Time;
    record.Json = room.Json;
}

}  // namespace

std::string DioramaSettingData::GetSaveDataName(int slot) { return SaveDataName(engine::ToString(slot)); }

Ref<DioramaSettingData> DioramaSettingData::LoadSlot(int slot) {
    const auto record = GetRecord(GetSaveDataName(slot));
    record->Read();
    // Set after `Read`, which may bring a stored number or, with nothing stored, leave the old
    // one.
    record->Slot = slot;
    return record;
}

void DioramaSettingData::Init() {
    Time = 0;
    Json.reset();
    Title.clear();
}

void DioramaSettingData::SaveMainData(const MainData& mainData) { CopyRoom(*this, mainData); }

void DioramaSettingData::Restore(const DioramaSettingData& other) { CopyRoom(*this, other); }

bool DioramaSettingData::Store(std::string title, Bytes json) {
    // Copied before the write because `Serialize` also changes `Time`, which a refused write must
    // undo.
    const DioramaSettingData before = *this;
    Title = std::move(title);
    Json = std::move(json);
    if (Write()) return true;
    Restore(before);
    return false;
}

Record DioramaSettingData::LoadBackup() {
    const auto backup = OwnBackup();
    backup->Read();
    // A damaged backup is returned even without a room, so that the caller can tell it from none.
    // The shared one is tried only when the player's own was readable but holds no room.
    return HoldsRoom(*backup) || backup->IsDamaged() ? backup : FindSharedBackup();
}

bool DioramaSettingData::WriteBackup(const MainData& mainData, Bytes json) {
    const auto backup = OwnBackup();
    backup->SaveMainData(mainData);
    // Replaces the blob just copied from `mainData`, which may be older than the one given.
    backup->Json = std::move(json);
    return backup->Write();
}

void DioramaSettingData::ClearBackup() {
    const auto backup = OwnBackup();
    // The own record is emptied and written, not deleted; the shared one is deleted only if it
    // belongs to this player.
    backup->Init();
    backup->Write();
    if (const auto shared = FindSharedBackup()) shared->Delete();
}

std::optional<Kp::Json::Object> DioramaSettingData::Serialize() {
    Time = Kp::UnixTime::Now();
    return Kp::Json::Object{{"title_data", Title},
                            {"slot_data", Slot},
                            {"update_data", Time},
                            {"main_data", Kp::ToBase64(Json.value_or(""))}};
}

void DioramaSettingData::Deserialize(const Kp::Json& dic) {
    // Parsed into a temporary record, so a throw on the way leaves this one untouched.
    DioramaSettingData read(dataName);
    read.Title = GetString(dic, "title_data");
    read.Time = dic["update_data"].AsInt64();
    read.Slot = dic["slot_data"].AsInt();
    read.Json = Kp::FromBase64(GetString(dic, "main_data"));
    Restore(read);
}

}  // namespace Diorama
