#pragma once

#include "engine/engine.h"
#include "kp/json.h"

namespace Diorama {

class DioramaSettingData;

ENGINE_ENUM(ViewerMode, Edit, View)

/// A room's header.
struct MainData {
    static constexpr int VERSION = 2;
    static constexpr Vec3 kStartCameraPos{0.014f, 2.98f, 2.65f};

    // Held in memory only.
    ViewerMode Mode = ViewerMode::Edit;
    int Slot = 0;
    /// The room's save blob.
    std::optional<Bytes> Json;
    int Iine = 0;
    /// Posts left today.
    int UploadNum = 0;

    // Written into the blob.
    std::string InvitationId;
    int Ver = 0;
    /// 0 for a room that is not posted.
    int ProductId = 0;
    std::string Title;
    std::int64_t Time = 0;
    std::string Name;
    Vec3 CameraPos = kStartCameraPos;
    Vec3 CameraTargetPos{0};
    float CameraFov = 0;

    void Init(ViewerMode viewerMode, int slotNo);
    void LoadSaveData(const DioramaSettingData& settingData, int uploadNum, std::string invitationId, int productId,
                      std::string name);
    void LoadViewerData(std::optional<Bytes> json, std::string title, std::int64_t time, int iine, int uploadNum,
                        std::string invitationId, int productId, std::string name);
    /// Takes a new blob, as of now.
    void Save(Bytes json);
    void SetUploadNum(int uploadNum) { UploadNum = uploadNum; }

    Kp::Json ToJson() const;
    /// Merges a blob's header into this one: an owner, id or camera place that it lacks stays as it is.
    /// Throws `Kp::DataError`, and has then changed nothing.
    void GetJsonToData(std::string_view jsonMain);
};

}  // namespace Diorama
