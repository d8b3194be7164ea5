/*
 * Registers the FlagToggle instantiations as components, one for each enumeration, while the
 * template in the header holds their shared behaviour.
 */
#include "ui/widgets/flag_toggles.h"

namespace Orsol::UI {

ENGINE_COMPONENT(PriorityToggle);
ENGINE_COMPONENT(ElementToggle);
ENGINE_COMPONENT(RarityToggle);
ENGINE_COMPONENT(PowerupToggle);
ENGINE_COMPONENT(LimitbreakToggle);
ENGINE_COMPONENT(ElementConditionToggle);
ENGINE_COMPONENT(LevelConditionToggle);
ENGINE_COMPONENT(RarityConditionToggle);
ENGINE_COMPONENT(TargetToggle);
ENGINE_COMPONENT(DisplayParamToggle);

}  // namespace Orsol::UI
