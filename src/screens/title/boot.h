#pragma once

#include "engine/engine.h"

/// The first scene. It brings the lasting objects and goes on to the title, past the back stack.
class Boot : public Component {
protected:
    void OnCreate() override;
    void OnStart() override;

private:
    Routine ToTitle();
};
