#pragma once

#include "ui/staging/script_driver.h"

// The drivers of the screens whose staging is one script at a time. A layout adds one to any node of its scene.

/// Empties the stage, once the common scripts are there.
class CommonSceneModelEvent : public ScriptDriver {
protected:
    void OnStart() override;
};

/// Empties the stage and opens out of black.
class FadeSceneModelEvent : public ScriptDriver {
protected:
    void OnStart() override;
};

/// Does the title's start-up, for a scene that is opened without passing it.
class Talk : public Component {
protected:
    void OnCreate() override;
};
