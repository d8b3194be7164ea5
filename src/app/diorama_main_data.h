#pragma once

#include "data/room_file.h"

namespace Diorama {

class DioramaSettingData;

/// The header of the room that is open, with what is held in memory only.
struct MainData : RoomHeader {
    static constexpr Vec3 kStartCameraPos{0.014f, 2.98f, 2.65f};
    static constexpr float kLeastFov = 3, kDefaultFov = 30;

    ViewerMode Mode = ViewerMode::Edit;
    int Slot = 0;
    /// The room's save blob.
    std::optional<Bytes> Json;
    int Iine = 0;
    /// Posts left today.
    int UploadNum = 0;

    void Init(ViewerMode viewerMode, int slotNo);
    void LoadSaveData(const DioramaSettingData& settingData, int uploadNum, std::string invitationId, int productId,
                      std::string name);
    void LoadViewerData(std::optional<Bytes> json, std::string title, std::int64_t time, int iine, int uploadNum,
                        std::string invitationId, int productId, std::string name);
    /// Takes a new blob, as of now.
    void Save(Bytes json);
    void SetUploadNum(int uploadNum) { UploadNum = uploadNum; }

    /// Merges a file's header into this one: an owner, id or camera place that it lacks stays as it is. A visited room
    /// also keeps the id and the owner that the server gave, for likes and follows go to them.
    void GetJsonToData(const RoomHeader& stored);
};

}  // namespace Diorama
