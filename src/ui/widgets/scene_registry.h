#pragma once

#include "engine/engine.h"

/// Base of a component through which a scene's layout gives templates and sprites to static getters. It publishes the
/// latest `Self` from its creation on; without one, the getters throw.
template <class Self>
class SceneRegistry : public Component {
protected:
    void OnCreate() override { instance = static_cast<Self*>(this); }

    static inline Handle<Self> instance;
};
