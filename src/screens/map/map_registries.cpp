/*
 * Ties the entries of the scene's layout to the fields of the three registries. The strings are
 * the keys of the layout, so a field and its key have to be changed together.
 */
#include "screens/map/map_registries.h"

namespace Orsol::Map {

ENGINE_COMPONENT(MapTemplates);
ENGINE_COMPONENT(MapResources);
ENGINE_COMPONENT(MapContainers);

void MapTemplates::Bind(Fields& f) {
    f("mapCell", mapCell_);
    f("goalEffect", goalEffect_);
    f("rewardEffect", rewardEffect_);
    f("goldEffect", goldEffect_);
    f("bossBattleEffect", bossBattleEffect_);
    f("fixedBattleEffect", fixedBattleEffect_);
    f("randomBattleEffect", randomBattleEffect_);
    f("highHealingEffect", highHealingEffect_);
    f("healingEffect", healingEffect_);
    f("damagingEffect", damagingEffect_);
    f("retireEffect", retireEffect_);
    f("resultEffect", resultEffect_);
    f("pauseDialog", pauseDialog_);
    f("mapInfoDialog", mapInfoDialog_);
    f("mapInfoNode", mapInfoNode_);
}

void MapResources::Bind(Fields& f) {
    f("openMapCell", openMapCell_);
    // The passage lists are read at the passage value less one, so their order in the layout
    // matters: the first picture belongs to passage 1, the last to passage 3.
    f("openMapRootH", openMapRootH_);
    f("openMapRootV", openMapRootV_);
    f("closeMapCell", closeMapCell_);
    f("closeMapRootH", closeMapRootH_);
    f("closeMapRootV", closeMapRootV_);
    f("closeAchievement", closeAchievement_);
    f("openAchievement", openAchievement_);
    f("dropItemIcons", dropItemIcons_);
}

void MapContainers::Bind(Fields& f) {
    f("field", field_);
    f("effect", effect_);
}

}  // namespace Orsol::Map
