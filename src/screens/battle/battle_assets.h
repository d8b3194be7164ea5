#pragma once

#include "data/records/battle.h"
#include "engine/ui/ui.h"

namespace orsol::battle2 {

using Battle = OrsolResponse::Battle;

inline constexpr int MAX_ACTION_GAUGE = 100;
inline constexpr int MAX_ORDER_COUNT = 5;
/// Members have the indices below this one.
inline constexpr int kFirstEnemyIndex = 10;
/// Ordinals from this one on belong to the fallen.
inline constexpr int kFallenOrdinal = 10;

/// The templates and icons that one battle has loaded.
class BattleCache {
public:
    static bool TryGet(const std::string& key, Ref<engine::Asset>& value);
    static void Set(const std::string& key, Ref<engine::Asset> value);
    static void Clear();

    /// Throws `LoadError` when there is no such built-in template.
    static const engine::Template& GetTemplate(const std::string& path);
    template <class T>
    static Handle<T> Instantiate(const std::string& path, const Handle<Node>& parent) {
        return GetTemplate(path).Instantiate(parent)->Get<T>();
    }
    /// Blanks the image until the icon is there. An earlier request for the same image is void.
    static void ShowSkillIcon(int iconId, const Handle<Image>& image);
};

/// Where the camera and the combatants stand. A JSON file whose vectors are texts, as in layouts.
class BattlePosition : public engine::Asset {
public:
    struct Position {
        Vec3 position{0}, rotation{0};
    };
    /// Out of sight, below the field.
    static constexpr Position kReserve{{0, -10, 0}, {0, 0, 0}};
    static constexpr int kMemberPlaces = 4, kEnemyPlaces = 5;

    static Ref<BattlePosition> Load(engine::AssetSource& source, std::string_view name);

    /// A place that the field lacks is the reserve's.
    Position Place(bool isEnemy, int place) const;

    Position camera;
    int fieldOfView = 30;
    std::array<Position, kMemberPlaces> members;
    std::array<Position, kEnemyPlaces> enemies;
    /// Where a whole-field effect on that side is shown.
    Vec3 membersEffect{0}, enemiesEffect{0};
    Vec3 winCamera{0};
};

}  // namespace orsol::battle2
