#pragma once

#include "engine/engine.h"
#include "kp/port.h"

namespace engine {
class Camera;
}

/// Message boxes that the shell shows. Unconnected, the message only goes to the log.
class Notices : public Kp::Port<Notices> {
public:
    /// An OK box with the message centred.
    static void Show(const std::string& title, const std::string& message);
    /// The one notice for a feature that this client does not have.
    static void ShowNotAvailable();

protected:
    virtual void ShowOkDialog(const std::string& title, const std::string& message) = 0;
};

/// What the shell needs of the script stage.
class ScriptStage : public Kp::Port<ScriptStage> {
public:
    /// Stops every script.
    virtual void SceneChangeInit() = 0;
    /// A scene lives on for a few frames after its change was asked for. Scripts that it starts between these two calls
    /// never run, so that none of them plays on in the next scene.
    virtual void BeginSceneChange() = 0;
    virtual void EndSceneChange() = 0;
    /// The camera and the background of bank 0.
    virtual Handle<engine::Camera> MainCamera() = 0;
    virtual void HideBackground() = 0;
    /// Tells the camera controller on this node, if there is one, which viewport a reset goes back to.
    virtual void SetOriginViewPort(Node& camera, engine::Rect viewport) = 0;
};
