/*
 * Wires the client and loads the boot scene; the viewer registers BOOT afterwards because the
 * wiring registers that id too.
 */
#include "client/client.h"

#include "client/wiring.h"
#include "data/scene_id.h"
#include "engine/engine.h"

void StartClient() {
    WireClient();
    engine::Scene::Load(static_cast<int>(Kp::SceneID::BOOT));
}

void StartViewer(const std::string& name) {
    StartClient();
    engine::Scene::Register(static_cast<int>(Kp::SceneID::BOOT), "Viewer/" + name);
}
