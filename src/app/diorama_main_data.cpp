/*
 * Fills the data of the open room in steps. `Init` comes first, since the mode it sets decides how
 * `GetJsonToData` merges later. A load then brings in the blob and the caller's values, and the
 * merge adds what the room file's own header holds.
 */
#include "app/diorama_main_data.h"

#include "app/diorama_setting_data.h"
#include "kp/time_utility.h"

namespace Diorama {
namespace {

template <class T>
void TakeUnlessEmpty(T& field, T value) {
    // A default value counts as missing: 0, an empty text, or a position exactly at the origin.
    if (value != T{}) field = std::move(value);
}

}  // namespace

void MainData::Init(ViewerMode viewerMode, int slotNo) {
    CameraPos = kStartCameraPos;
    Mode = viewerMode;
    Slot = slotNo;
}

void MainData::LoadSaveData(const DioramaSettingData& settingData, int uploadNum, std::string invitationId,
                            int productId, std::string name) {
    LoadViewerData(settingData.Json, settingData.Title, settingData.Time, 0, uploadNum, std::move(invitationId),
                   productId, std::move(name));
    // Provisional: `GetJsonToData` replaces it if the file names a version.
    Ver = VERSION;
}

void MainData::LoadViewerData(std::optional<Bytes> json, std::string title, std::int64_t time, int iine, int uploadNum,
                              std::string invitationId, int productId, std::string name) {
    Json = std::move(json);
    Title = std::move(title);
    Time = time;
    Iine = iine;
    UploadNum = uploadNum;
    InvitationId = std::move(invitationId);
    ProductId = productId;
    Name = std::move(name);
}

void MainData::Save(Bytes json) {
    Json = std::move(json);
    Time = Kp::UnixTime::Now();
}

void MainData::GetJsonToData(const RoomHeader& stored) {
    // With id 7 here and 12 in the file, a visited room keeps 7 and an edited one takes 12. A
    // visited room whose id is 0 takes 12 too.
    const bool visited = Mode == ViewerMode::View;
    if (!visited || InvitationId.empty()) TakeUnlessEmpty(InvitationId, stored.InvitationId);
    if (!visited || ProductId == 0) TakeUnlessEmpty(ProductId, stored.ProductId);
    TakeUnlessEmpty(Ver, stored.Ver);
    TakeUnlessEmpty(Name, stored.Name);
    TakeUnlessEmpty(CameraPos, stored.CameraPos);
    Title = stored.Title;
    Time = stored.Time;
    CameraTargetPos = stored.CameraTargetPos;
    // A missing or tiny angle becomes the default: 0 gives 30, while 3 stays 3.
    CameraFov = stored.CameraFov < kLeastFov ? kDefaultFov : stored.CameraFov;
}

}  // namespace Diorama
