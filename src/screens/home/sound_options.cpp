#include "screens/home/sound_options.h"

#include "app/option_util.h"
#include "app/scene_control_helper.h"
#include "stage/dvn/dvn.h"
#include "ui/navigation/scene_links.h"

using Kp::SceneID;

ENGINE_COMPONENT(MenuOptionSound);
ENGINE_COMPONENT(OptionMenuButtons);

void MenuOptionSound::OnDestroy() {
    options_->Save();
    if (const auto stage = dvn::DvnManager::Existing(); stage && OptionUtil::IsLight()) stage->RemoveAll();
}

void OptionMenuButtons::Bind(Fields& f) {
    f("tabs", tabs_);
    f.Handler("OnTabPressed", this, &OptionMenuButtons::OnTabPressed);
}

void OptionMenuButtons::OnCreate() {
    tabs_->Select(SceneControlHelper::GetCurrentSceneID() == SceneID::MENUOPTIONSOUND ? 0 : 1);
}

void OptionMenuButtons::OnTabPressed(int index) {
    PlayOk();
    PushFromHome(index == 0 ? SceneID::MENUOPTIONSOUND : SceneID::MENUOPTIONOTHER);
}
