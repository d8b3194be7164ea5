#include "screens/title/boot.h"

#include "data/scene_id.h"

ENGINE_COMPONENT(Boot);

void Boot::OnCreate() { Log::Info("Boot: created"); }

void Boot::OnStart() {
    Log::Info("Boot: started");
    StartRoutine(ToTitle());
}

Routine Boot::ToTitle() {
    co_await engine::NextFrame();
    engine::Scene::Load(static_cast<int>(Kp::SceneID::TITLE));
}
