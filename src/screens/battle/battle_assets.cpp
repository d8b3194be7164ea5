/*
 * Keeps loaded templates and skill icons in one map for the whole process and reads the layout of
 * a battlefield from JSON. GetTemplate and ShowSkillIcon look in the map first and add what they
 * had to load, so a repeated request is answered from memory until Clear or an engine reset
 * empties it. BattlePosition::Load fills a fixed number of places for each side, and Place then
 * answers by side and number, with the reserve for whatever is out of range.
 */
#include "screens/battle/battle_assets.h"

#include "app/asset_pack_resources.h"
#include "kp/json.h"

namespace orsol::battle2 {
namespace {

std::map<std::string, Ref<engine::Asset>> cache;
const engine::OnReset reset{BattleCache::Clear};

// Null gives the zero vector. Text that does not parse throws DataError, which Load turns into a
// LoadError naming the file.
Vec3 ReadVector(const Kp::Json& text) {
    Vec3 vector{0};
    if (!text.IsNull() && !engine::ParseField(text.AsString(), vector)) throw Kp::DataError("a vector is malformed");
    return vector;
}

BattlePosition::Position ReadPlace(const Kp::Json& place) {
    return {ReadVector(place["position"]), ReadVector(place["rotation"])};
}

// Surplus entries are ignored. If a file lists three enemies, places 3 and 4 become the reserve at
// height -10.
void ReadPlaces(const Kp::Json& list, std::span<BattlePosition::Position> places) {
    const auto& given = list.AsArray();
    for (std::size_t i = 0; i < places.size(); ++i)
        places[i] = i < given.size() ? ReadPlace(given[i]) : BattlePosition::kReserve;
}

}  // namespace

// On a miss the value is left untouched. A hit may still hold null, because GetTemplate stores its
// result before checking it.
bool BattleCache::TryGet(const std::string& key, Ref<engine::Asset>& value) {
    const auto found = cache.find(key);
    if (found != cache.end()) value = found->second;
    return found != cache.end();
}

void BattleCache::Set(const std::string& key, Ref<engine::Asset> value) { cache[key] = std::move(value); }
void BattleCache::Clear() { cache.clear(); }

// The reference is borrowed from the cached asset, so do not keep it across Clear.
const engine::Template& BattleCache::GetTemplate(const std::string& path) {
    Ref<engine::Asset> layout;
    if (!TryGet(path, layout)) Set(path, layout = engine::BuiltIn().Load<engine::Template>(path));
    if (!layout) throw engine::LoadError(Format("There is no template {0}", path));
    return *layout.As<engine::Template>();
}

void BattleCache::ShowSkillIcon(int iconId, const Handle<Image>& image) {
    const std::string key = Format("Resources/SkillIcon_{0}", iconId);
    if (Ref<engine::Asset> icon; TryGet(key, icon)) return PictureSlot::Set(image, icon.As<Sprite>());
    // The key is captured by copy because the callback can run after this function has returned.
    const PictureCallback keep{image, [key](const Ref<Sprite>& icon) { Set(key, icon); }};
    AssetPackResources::GetSkillIconLarge(iconId, PictureSlot::Request(image, keep));
}

Ref<BattlePosition> BattlePosition::Load(engine::AssetSource& source, std::string_view name) {
    const auto file = source.Find(name, {".json"});
    // A missing file gives null, while one that is present but malformed throws.
    if (!file) return nullptr;
    try {
        const auto json = Kp::Json::Parse(file->bytes);
        const auto field = MakeRef<BattlePosition>();
        field->camera = ReadPlace(json["camera"]);
        field->fieldOfView = json["field_of_view"].AsInt();
        ReadPlaces(json["members"], field->members);
        ReadPlaces(json["enemies"], field->enemies);
        field->membersEffect = ReadVector(json["members_effect"]);
        field->enemiesEffect = ReadVector(json["enemies_effect"]);
        field->winCamera = ReadVector(json["win_camera"]);
        return field;
    } catch (const Kp::DataError& failure) {
        throw engine::LoadError(Format("{0}: {1}", file->path, failure.what()));
    }
}

BattlePosition::Position BattlePosition::Place(bool isEnemy, int place) const {
    // The limits differ by side: place 4 is valid for an enemy but is the reserve for a member.
    if (place < 0 || place >= (isEnemy ? kEnemyPlaces : kMemberPlaces)) return kReserve;
    return isEnemy ? enemies[place] : members[place];
}

}  // namespace orsol::battle2
