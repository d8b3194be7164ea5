#include "app/diorama_main_data.h"

#include "app/diorama_setting_data.h"
#include "kp/time_utility.h"

namespace Diorama {
namespace {

constexpr float kLeastFov = 3;
constexpr float kDefaultFov = 30;

template <class T>
void TakeUnlessEmpty(T& field, T value) {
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

Kp::Json MainData::ToJson() const {
    return Kp::Json::Object{{"InvitationId", InvitationId},
                            {"Ver", Ver},
                            {"ProductId", ProductId},
                            {"Title", Title},
                            {"Time", Time},
                            {"Name", Name},
                            {"CameraPos", CameraPos},
                            {"CameraTargetPos", CameraTargetPos},
                            {"CameraFov", CameraFov}};
}

void MainData::GetJsonToData(std::string_view jsonMain) {
    const auto header = Kp::Json::Parse(jsonMain);
    auto merged = *this;
    TakeUnlessEmpty(merged.InvitationId, header["InvitationId"].AsString());
    TakeUnlessEmpty(merged.Ver, header["Ver"].AsInt());
    TakeUnlessEmpty(merged.ProductId, header["ProductId"].AsInt());
    TakeUnlessEmpty(merged.Name, header["Name"].AsString());
    TakeUnlessEmpty(merged.CameraPos, header["CameraPos"].AsVector3());
    merged.Title = header["Title"].AsString();
    merged.Time = header["Time"].AsInt64();
    merged.CameraTargetPos = header["CameraTargetPos"].AsVector3();
    const float fov = header["CameraFov"].AsFloat();
    merged.CameraFov = fov < kLeastFov ? kDefaultFov : fov;
    *this = std::move(merged);
}

}  // namespace Diorama
