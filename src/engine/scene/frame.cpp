/*
 * Drives one engine frame by alternating the component callbacks that World runs with the systems
 * registered for each phase through OnPhase. Fixed updates catch up with elapsed time before the
 * ordinary update, and destroyed nodes are freed as the last step. ResetAll clears the time owed
 * and the quit request but keeps the registered systems.
 */
#include "engine/core/frame.h"

#include <map>

#include "engine/core/reset.h"
#include "engine/core/time.h"
#include "engine/scene/scene.h"
#include "engine/scene/world.h"

namespace engine {
namespace {

double fixedTimeOwed = 0;
bool quitRequested = false;

// The table is a local static, so an OnPhase object built during static initialisation finds it
// ready.
std::multimap<int, void (*)()>& SystemsOf(Phase phase) {
    static std::array<std::multimap<int, void (*)()>, static_cast<int>(Phase::EndOfFrame) + 1> systems;
    return systems[static_cast<int>(phase)];
}

void RunSystems(Phase phase) {
    for (const auto& [order, work] : SystemsOf(phase)) Guarded("an engine system", work);
}

}  // namespace

OnPhase::OnPhase(Phase phase, void (*work)(), int order) { SystemsOf(phase).emplace(order, work); }

void StepFrame(float seconds, bool draw) {
    World& world = World::Get();
    Time::BeginFrame(seconds);
    RunSystems(Phase::Input);

    world.RunStarts();
    RunSystems(Phase::Start);
    // With a step of 0.02 and 0.05 owed, two steps run and 0.01 waits for the next frame.
    for (fixedTimeOwed += Time::Delta(); fixedTimeOwed >= Time::kFixedDelta; fixedTimeOwed -= Time::kFixedDelta) {
        world.RunFixedUpdates();
        RunSystems(Phase::FixedUpdate);
    }
    world.RunUpdates();
    RunSystems(Phase::Update);
    RoutineRunner::Pass(false);
    RunSystems(Phase::Routines);
    RunSystems(Phase::Animation);
    world.RunLateUpdates();
    RunSystems(Phase::LateUpdate);

    RunSystems(Phase::Layout);
    if (draw) RunSystems(Phase::Draw);

    RoutineRunner::Pass(true);
    RunSystems(Phase::EndOfFrame);
    world.RunDeferredDestruction();
    Scene::AdvanceLoads();
    world.FreeDestroyed();
}

void DrawFrame() {
    RunSystems(Phase::Layout);
    RunSystems(Phase::Draw);
}

void RequestQuit() { quitRequested = true; }
bool IsQuitRequested() { return quitRequested; }

void Shutdown() {
    World::Get().RunQuits();
    ResetAll();
}

void ResetAll() {
    SetFailureHandler(nullptr);
    RoutineRunner::StopAll();
    World::Get().DestroyEverything();
    // Stops routines started while the world was being destroyed.
    RoutineRunner::StopAll();
    detail::RunResetHooks();
    fixedTimeOwed = 0;
    quitRequested = false;
}

}  // namespace engine
