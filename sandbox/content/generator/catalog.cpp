/*
 * Reads the JSON tables of the content source into typed rows and looks them up by id or name.
 * Catalog::Load passes each table's file name and row reader to ReadTable, which parses the file
 * and collects the rows in file order. Required fields are read with `at`, which throws when one
 * is missing, and optional ones with `value` and a default. The lookups throw too, so a bad
 * reference stops the run instead of giving an empty row.
 */
#include "sandbox/content/generator/catalog.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "sandbox/content/generator/output.h"

namespace content {
namespace {

using Json = nlohmann::json;

Rgb ColorAt(const Json& row, const char* key) { return Hex(row.at(key).get<std::string>()); }

Member ReadMember(const Json& row) {
    const Json& look = row.at("look");
    return {.id = row.at("id"),
            .heightId = row.at("height_id"),
            .element = row.at("element"),
            .defaultOutfit = row.at("default_model_costume"),
            .name = row.at("name"),
            .shortName = row.at("short_name"),
            .nickname = row.at("nickname"),
            .hair = look.at("hair"),
            .weapon = look.at("weapon"),
            .ornament = look.at("ornament"),
            .hairColor = ColorAt(look, "hair_color"),
            .eyeColor = ColorAt(look, "eye_color"),
            .skin = ColorAt(look, "skin"),
            .eyeTilt = look.at("eye_tilt"),
            .voicePitch = look.at("voice_pitch")};
}

Outfit ReadOutfit(const Json& row) {
    return {row.at("id"),
            row.at("chara_id"),
            row.at("style"),
            row.value("accessory", ""),
            ColorAt(row, "main_color"),
            ColorAt(row, "second_color")};
}

Card ReadCard(const Json& row) {
    return {row.at("id"), row.at("chara_id"), row.at("model_costume"), row.at("element"), row.at("rarity")};
}

Monster ReadMonster(const Json& row) {
    return {row.at("id"),   row.at("element"), row.at("name"),        row.at("shape"),
            row.at("boss"), row.at("size"),    ColorAt(row, "color"), ColorAt(row, "second_color")};
}

Background ReadBackground(const Json& row) { return {row.at("id"), row.at("scene")}; }

RoomItem ReadRoomItem(const Json& row) {
    return {row.at("no"),           row.at("icon_id"),    row.at("script_diorama"), row.value("model", ""),
            row.value("scene", ""), row.value("room", 0), row.value("monster", 0),  row.value("coloring", 0)};
}

Emblem ReadItem(const Json& row) {
    return {row.at("icon_id"), row.at("shape"), ColorAt(row, "color"), row.at("value")};
}

/// Without a symbol for a skill that shows the icon of its condition.
Emblem ReadSkill(const Json& row) {
    // The element's colour is looked up only when the row has none of its own.
    const Rgb color = row.contains("color") ? ColorAt(row, "color") : ElementColor(row.at("element"));
    // A skill is wide when it is aimed at a whole side, be it enemies or allies.
    return {.id = row.at("icon"),
            .symbol = row.value("symbol", ""),
            .color = color,
            .wide = row.at("target") == "enemies" || row.at("target") == "allies"};
}

Emblem ReadCondition(const Json& row) {
    return {.id = row.at("type"), .symbol = row.at("symbol"), .color = ColorAt(row, "color"), .arrow = row.at("arrow")};
}

Poster ReadPoster(const Json& row) {
    return {row.at("name"),
            row.at("title"),
            row.value("symbol", "star"),
            row.value("lines", std::vector<std::string>()),
            Hex(row.value("color", "#3d6fc8")),
            row.value("member", 0),
            row.value("background", 1)};
}

Expression ReadExpression(const Json& row) {
    return {row.at("name"), row.at("weights").get<std::map<std::string, int>>(), row.value("blinks", true)};
}

// With a `key` the rows are taken from that member of the document, otherwise from the document
// itself.
template <class T>
std::vector<T> ReadTable(const std::filesystem::path& source, const char* name, T (*read)(const Json&),
                         const char* key = nullptr) {
    const auto file = source / "data" / name;
    try {
        const Json document = Json::parse(ReadSource(file));
        std::vector<T> rows;
        for (const Json& row : key ? document.at(key) : document) rows.push_back(read(row));
        return rows;
    } catch (const Json::exception& error) {
        // Adds the file's path, which the JSON error lacks. This covers bad syntax as well as
        // missing or mistyped fields met by a row reader; exceptions of other types pass through
        // unchanged.
        throw std::runtime_error(fmt::format("{}: {}", file.string(), error.what()));
    }
}

template <class T, class Key, class Field>
const T& Find(const std::vector<T>& rows, const Key& key, Field field, const char* what) {
    // A linear search that returns the first match. The result refers into the vector, so it lasts
    // only as long as that is neither changed nor destroyed.
    const auto found = std::ranges::find(rows, key, field);
    if (found == rows.end()) throw std::runtime_error(fmt::format("There is no {} {}", what, key));
    return *found;
}

}  // namespace

Catalog Catalog::Load(const std::filesystem::path& source) {
    // The file pictures.json is read three times, once for each of its lists.
    return {.source = source,
            .members = ReadTable(source, "members.json", ReadMember),
            .outfits = ReadTable(source, "model_costumes.json", ReadOutfit),
            .cards = ReadTable(source, "costumes.json", ReadCard),
            .monsters = ReadTable(source, "monsters.json", ReadMonster),
            .backgrounds = ReadTable(source, "backgrounds.json", ReadBackground),
            .roomItems = ReadTable(source, "room_items.json", ReadRoomItem),
            .items = ReadTable(source, "items.json", ReadItem),
            .skills = ReadTable(source, "skills.json", ReadSkill),
            .conditions = ReadTable(source, "conditions.json", ReadCondition),
            .panelConditions = ReadTable(source, "panel_conditions.json", ReadCondition),
            .banners = ReadTable(source, "pictures.json", ReadPoster, "banners"),
            .notices = ReadTable(source, "pictures.json", ReadPoster, "notices"),
            .helpPages = ReadTable(source, "pictures.json", ReadPoster, "help"),
            .expressions = ReadTable(source, "faces.json", ReadExpression)};
}

const Member& Catalog::MemberOf(int id) const { return Find(members, id, &Member::id, "member"); }
const Outfit& Catalog::OutfitOf(int id) const { return Find(outfits, id, &Outfit::id, "model costume"); }
const Expression& Catalog::ExpressionOf(std::string_view name) const {
    return Find(expressions, name, &Expression::name, "face");
}

std::vector<int> GuestIds(const Catalog& catalog) {
    std::vector<int> ids;
    // Starts after the number of members, which fits ids that run from 1 without gaps. With five
    // members the result is 6 to 17 and then 50 to 55; with 17 or more, just the latter.
    for (int id = static_cast<int>(catalog.members.size()) + 1; id <= 17; ++id) ids.push_back(id);
    for (int id = 50; id <= 55; ++id) ids.push_back(id);
    return ids;
}

const Member& StandInFor(const Catalog& catalog, int id) {
    // Goes round the members by position, not by id: with five of them, 6 gives the first, 17 the
    // second and 50 the fifth. It needs at least one member, or the remainder would divide by
    // zero, and ids from 1 up.
    return catalog.members.at((id - 1) % catalog.members.size());
}

}  // namespace content
