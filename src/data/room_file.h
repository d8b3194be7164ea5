#pragma once

#include "data/stares_list_type.h"
#include "engine/engine.h"
#include "kp/json.h"
#include "kp/settings.h"

/// A room as it is kept in a slot, posted and downloaded; docs/room_editor.md describes the bytes.
namespace Diorama {

ENGINE_ENUM(ViewerMode, Edit, View)

/// What a room's file says about the room as a whole.
struct RoomHeader {
    static constexpr int VERSION = 2, kMaxTitleLength = 15;

    std::string InvitationId;
    int Ver = 0;
    /// 0 for a room that is not posted.
    int ProductId = 0;
    std::string Title;
    /// Unix seconds.
    std::int64_t Time = 0;
    std::string Name;
    Vec3 CameraPos{0};
    Vec3 CameraTargetPos{0};
    float CameraFov = 0;

    Kp::Json ToJson() const;
    /// Brings every value within what a scene can show. Throws `Kp::DataError` for one of the wrong kind.
    static RoomHeader FromJson(const Kp::Json& json);
    bool operator==(const RoomHeader&) const = default;
};

/// One placed item. Positions and angles are in the world.
struct StageData {
    /// The `MotionNo` of a costume's special pose, which is in no catalogue.
    static constexpr int kSpecialPose = -1;

    int No = 0;
    StaresListType type{};
    /// As it was written; a load takes a free one.
    int Bank = 0;
    /// Whether the head and the eyes are held, and on which points.
    std::array<bool, 2> Holds{};
    std::array<Vec3, 2> HoldPos{Vec3(0), Vec3(0)};
    int CostumeId = 0;
    bool Accessory = false;
    /// The chosen entries; with 0, or one that the catalogue lacks, the names count.
    int FacialNo = 0, MotionNo = 0;
    std::string FacialName, MotionName;
    /// At any speed but 1, the motion starts at `MotionNormalize`.
    float MotionNormalize = 0, MotionSpeed = 0;
    Vec3 Pos{0}, Rotation{0};
    float Scale = 0;
    bool Lock = false;

    /// A newly added item. A member stands as the player's record of her says, or else in the first idle motion.
    static StageData Create(int loadIndex, StaresListType type, int staresNo);
    /// New items fan out to the right and the left on a circle of radius 1.
    static Vec3 GetLoadPos(int loadIndex);

    Kp::Json ToJson() const;
    /// As for the header. A name that could change a pack's path or address reads as none.
    static StageData FromJson(const Kp::Json& json);
    bool operator==(const StageData&) const = default;
};

struct RoomFile {
    /// Bytes shorter than this stand for "no room saved".
    static constexpr std::size_t kLeastSize = 10;
    static constexpr int kMaxItems = 512;

    RoomHeader header;
    std::vector<StageData> items;

    /// With a JPEG in front, the file is that picture too.
    Bytes Write(std::string_view picture = "", const Kp::Settings& keys = Kp::Settings::Current()) const;
    /// Takes any bytes, for other players supply them. Throws `Kp::DataError` when they are no room.
    static RoomFile Read(std::string_view bytes, const Kp::Settings& keys = Kp::Settings::Current());
    static bool IsReadable(std::string_view bytes, const Kp::Settings& keys = Kp::Settings::Current());

    /// The envelope alone, around any two texts.
    static Bytes Seal(std::string_view headerJson, std::string_view itemsJson,
                      const Kp::Settings& keys = Kp::Settings::Current());
};

}  // namespace Diorama
