/*
 * Saves the sound options as the screen is destroyed, then clears an existing stage if
 * `OptionUtil::IsLight()` holds.
 */
#include "screens/home/sound_options.h"

#include "app/option_util.h"
#include "stage/dvn/dvn.h"

ENGINE_COMPONENT(MenuOptionSound);
ENGINE_COMPONENT(OptionMenuButtons);

void MenuOptionSound::OnDestroy() {
    options_->Save();
    if (const auto stage = dvn::DvnManager::Existing(); stage && OptionUtil::IsLight()) stage->RemoveAll();
}
