#include "app/diorama_setting_data.h"

#include "app/diorama_main_data.h"
#include "data/game_data.h"
#include "kp/time_utility.h"

namespace Diorama {
namespace {

template <class Room>
void CopyRoom(DioramaSettingData& record, const Room& room) {
    record.Slot = room.Slot;
    record.Title = room.Title;
    record.Time = room.Time;
    record.Json = room.Json;
}

}  // namespace

std::string DioramaSettingData::GetSaveDataName(int slot) {
    return Format("{0}_velnariumdata_{1}", GameData::userData->invitationId, slot);
}

Ref<DioramaSettingData> DioramaSettingData::LoadSlot(int slot) {
    const auto name = GetSaveDataName(slot);
    if (!LocalDataManager::IsLocalData(name)) LocalDataManager::AddLocalData(MakeRef<DioramaSettingData>(name));
    const auto record = LocalDataManager::Load<DioramaSettingData>(name);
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
    const DioramaSettingData before = *this;
    Title = std::move(title);
    Json = std::move(json);
    if (Write()) return true;
    Restore(before);
    return false;
}

void DioramaSettingData::ClearBackup() {
    const auto backup = LocalDataManager::Get<DioramaSettingData>(AUTO_SAVE_NAME);
    backup->Init();
    backup->Write();
}

std::optional<Kp::Json::Object> DioramaSettingData::Serialize() {
    Time = Kp::UnixTime::Now();
    return Kp::Json::Object{{"title_data", Title},
                            {"slot_data", Slot},
                            {"update_data", Time},
                            {"main_data", Kp::ToBase64(Json.value_or(""))}};
}

void DioramaSettingData::Deserialize(const Kp::Json& dic) {
    DioramaSettingData read(dataName);
    read.Title = GetString(dic, "title_data");
    read.Time = dic["update_data"].AsInt64();
    read.Slot = dic["slot_data"].AsInt();
    read.Json = Kp::FromBase64(GetString(dic, "main_data"));
    Restore(read);
}

}  // namespace Diorama
