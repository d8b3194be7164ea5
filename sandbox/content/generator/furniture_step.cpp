/*
 * Makes an icon for each room item of the catalog and, if the item is a piece of furniture or a
 * room, packs its model too. One Workshop builds those models, and each gets a range collider
 * before it is written. The icons are rendered from the same models, over a glowing tile for
 * single objects and without one for rooms.
 */
#include "sandbox/content/generator/drawing.h"
#include "sandbox/content/generator/furniture.h"
#include "sandbox/content/generator/gltf_writer.h"
#include "sandbox/content/generator/monster.h"
#include "sandbox/content/generator/steps.h"
#include "sandbox/content/generator/studio.h"

namespace content {
namespace {

constexpr int kIconSide = 128;

engine::Picture Photograph(const Model& model, Shot shot) {
    Studio studio;
    studio.Add(model, SkinMatrices(model, {}));
    shot.width = shot.height = kIconSide;
    return studio.Take(shot);
}

// A thing lower than 0.1 is viewed from steeply above, since little of it would show from the
// usual low angle. The camera stands 2.75 diagonals from the middle, so large and small things
// fill the tile alike.
engine::Picture OnTile(const Model& model, Rgb ground) {
    const auto bounds = BoundsOf(model);
    const bool flat = bounds.Size().y < 0.1f;
    const Vec3 toEye = glm::normalize(Vec3(0.5f, flat ? 1.4f : 0.42f, 1));
    auto icon = *Rasterize(kIconSide, kIconSide, Glow(Vec2(kIconSide), ground, 18));
    Overlay(icon, Photograph(model, {bounds.Center() + toEye * glm::length(bounds.Size()) * 2.75f, bounds.Center()}));
    return icon;
}

engine::Picture WriteFurniture(const Workshop& workshop, const std::string& name, const Output& output) {
    Model model = workshop.Build(name);
    const auto bounds = BoundsOf(model);
    const Vec3 half = bounds.Size() / 2.f, middle = bounds.Center();
    // Assigned, not appended, so it replaces whatever components Build made. The range counts from
    // the middle, hence half the size.
    model.components = fmt::format("    <Add.RangeCollider range=\"{} {} {}\" offset=\"{} {} {}\"/>\n", half.x, half.y,
                                   half.z, middle.x, middle.y, middle.z);
    WriteModel(output, "Room/Object", name, model);
    return OnTile(model, Hex("#8ca4d4"));
}

engine::Picture WriteRoom(const Workshop& workshop, const RoomItem& item, const Output& output) {
    Model model = workshop.Build(item.scene);
    // Appended, to keep the colliders of the walls.
    model.components += "    <Add.RangeCollider range=\"3.6 1.5 3.6\" offset=\"0 1.5 0\"/>\n";
    WriteModel(output, "Room", fmt::format("room{}", item.room), model);
    return Photograph(model, {{1.6f, 2.2f, 3}, {-1, 1.3f, -4}, 52});
}

engine::Picture PictureIcon() {
    return *Rasterize(
        kIconSide, kIconSide,
        Glow(Vec2(kIconSide), Hex("#5c84c8"), 18) +
            R"(<rect x="20" y="28" width="88" height="72" rx="6" fill="#a8dcff" stroke="#fff" stroke-width="6"/>)"
            R"(<path d="M23 97 52 58 70 80 82 68 105 97Z" fill="#58b068"/><circle cx="86" cy="48" r="8" fill="#ffe070"/>)");
}

}  // namespace

// The first field that is set decides: model, then monster, then room. For a monster only the icon
// is written here.
void MakeFurniture(const Catalog& catalog, const Output& output) {
    const Workshop workshop(catalog.source);
    for (const RoomItem& item : catalog.roomItems) {
        const auto icon = !item.model.empty() ? WriteFurniture(workshop, item.model, output)
                          : item.monster != 0 ? OnTile(BuildMonster(catalog, item), Hex("#9c8cc8"))
                          : item.room != 0    ? WriteRoom(workshop, item, output)
                                              : PictureIcon();
        output.Picture(fmt::format("ItemIcon/icon_item_{:03}", item.icon), icon);
    }
}

}  // namespace content
