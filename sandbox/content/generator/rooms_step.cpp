// The room that a new slot starts from, and those that the made-up players have posted. In data/sample_rooms.json a
// thing is [number, x, z, yaw] and perhaps its height, and a member stands `at` [x, z, yaw].

#include <nlohmann/json.hpp>

#include "data/room_file.h"
#include "sandbox/content/generator/drawing.h"
#include "sandbox/content/generator/furniture.h"
#include "sandbox/content/generator/monster.h"
#include "sandbox/content/generator/motion.h"
#include "sandbox/content/generator/sitting.h"
#include "sandbox/content/generator/steps.h"

namespace content {
namespace {

using Diorama::StageData;
using Json = nlohmann::json;

// Serves both as the camera stored in the room's header and as the one that takes its picture, so
// the two show the same view.
constexpr Shot kShot{{0, 2.4f, 6.2f}, {0, 0.9f, 0.3f}, 40, 320, 180};
constexpr int kFreeBackground = 10001;

/// Builds a room's records and its picture side by side.
class Arrangement {
public:
    // Keeps references to the catalog and the workshop, which must outlive it. The background goes
    // in first and so becomes the first record.
    Arrangement(const Catalog& catalog, const Workshop& workshop, int background)
        : catalog_(catalog), workshop_(workshop) {
        room_.header = {.Ver = Diorama::RoomHeader::VERSION,
                        .CameraPos = kShot.eye,
                        .CameraTargetPos = kShot.target,
                        .CameraFov = kShot.fieldOfView};
        AddThing(background, Vec3(0), 0);
    }

    // The number is looked up and the model built before anything is recorded, so an unknown
    // number throws and leaves the room as it was.
    void AddThing(int no, Vec3 position, float yaw) {
        const auto item = std::ranges::find(catalog_.roomItems, no, &RoomItem::no);
        if (item == catalog_.roomItems.end()) throw std::runtime_error(fmt::format("There is no room item {}", no));
        // The order of the tests matters: a scene makes the item a background whatever its other
        // fields say.
        const auto type = !item->scene.empty() ? StaresListType::Bg
                          : item->monster != 0 ? StaresListType::Unique
                                               : StaresListType::Object;
        Model model = item->monster != 0 ? BuildMonster(catalog_, *item) : workshop_.Build(item->scene + item->model);
        const Mat4 place = Record(type, no, position, yaw);
        studio_.Add(model, SkinMatrices(model, {}, place));
    }

    void AddMember(const Sitting& sitting, const std::map<std::string, Clip>& motions, Vec3 position, float yaw) {
        const Mat4 place = Record(StaresListType::Chara, catalog_.OutfitOf(sitting.outfit).member, position, yaw);
        // Record has just appended this entry and filled in its place; only the fields particular
        // to a member remain.
        StageData& record = room_.items.back();
        record.CostumeId = sitting.outfit;
        record.MotionName = sitting.motion;
        record.FacialName = sitting.face;
        AddSitter(studio_, catalog_, motions, sitting, place);
    }

    // Called last, because the picture and the records hold only what has been added by then.
    engine::Bytes Write(std::string title) {
        room_.header.Title = std::move(title);
        return room_.Write(engine::EncodeJpeg(studio_.Take(kShot), 88),
                           Kp::Settings::Load(catalog_.source / "../../config/sandbox.json"));
    }

private:
    // Appends the record and returns the matrix for the same place, so that picture and file
    // agree.
    Mat4 Record(StaresListType type, int no, Vec3 position, float yaw) {
        StageData& record = room_.items.emplace_back(StageData::Create(0, type, no));
        record.Pos = position;
        // A negative yaw is stored as its positive equal, -90 as 270. One turn is added at most,
        // so yaws should not lie below -360.
        record.Rotation = {0, yaw < 0 ? yaw + 360 : yaw, 0};
        return engine::Compose(position, engine::Euler(record.Rotation), Vec3(1));
    }

    const Catalog& catalog_;
    const Workshop& workshop_;
    Diorama::RoomFile room_;
    Studio studio_;
};

}  // namespace

void MakeRooms(const Catalog& catalog, const Output& output) {
    const Workshop workshop(catalog.source);
    const auto motions = ReadMotions(catalog);
    output.File("thumbnails/default1.jpeg", Arrangement(catalog, workshop, kFreeBackground).Write(""));

    // Pictures are numbered by row, starting at sample1, so inserting a row renames those after
    // it.
    int id = 0;
    for (const Json& row : ReadJson(catalog.source / "data/sample_rooms.json")) {
        Arrangement room(catalog, workshop, row.at("background"));
        for (const Json& member : row.at("members")) {
            const std::vector<float> at = member.at("at");
            room.AddMember({member.at("outfit"), member.at("motion"), member.at("face")}, motions,
                           {at.at(0), 0, at.at(1)}, at.at(2));
        }
        // The item number passes through a float, which holds whole numbers exactly up to
        // 16,777,216. A thing without a fifth value stands at height 0.
        for (const std::vector<float> thing : row.at("things"))
            room.AddThing(static_cast<int>(thing.at(0)), {thing.at(1), thing.size() > 4 ? thing[4] : 0, thing.at(2)},
                          thing.at(3));
        output.File(fmt::format("thumbnails/sample{}.jpeg", ++id), room.Write(row.at("name")));
    }
}

}  // namespace content
