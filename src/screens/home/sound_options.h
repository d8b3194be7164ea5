#pragma once

#include "ui/navigation/scene_tabs.h"
#include "ui/popups/option_dialog.h"

/// The sound options screen, which saves however it is left.
class MenuOptionSound : public Component {
public:
    void Bind(Fields& f) override { f("options", options_); }

protected:
    void OnDestroy() override;

private:
    Handle<SoundOptions> options_;
};

/// The tabs of the two options screens.
class OptionMenuButtons : public SceneTabs {
public:
    OptionMenuButtons() : SceneTabs({Kp::SceneID::MENUOPTIONSOUND, Kp::SceneID::MENUOPTIONOTHER}) {}
};
