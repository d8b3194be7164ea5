#pragma once

#include "engine/engine.h"

/// Unloads the stage and uncovers the screen. It needs no script, for none is downloaded yet.
class TitleSceneModelEvent : public Component {
protected:
    void OnStart() override;
};
