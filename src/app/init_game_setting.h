#pragma once

#include "kp/singleton.h"

/// The root object that lasts the whole run. It carries the scene loader and the web view overlay.
class InitGameSetting : public SingletonSceneObject<InitGameSetting> {
public:
    static constexpr const char* kTemplate = "System/InitGameSetting";

    /// The border around the screen, which the member viewer hides.
    Handle<Node> Block;

    void Bind(Fields& f) override { f("Block", Block); }

protected:
    void OnStart() override;
};
