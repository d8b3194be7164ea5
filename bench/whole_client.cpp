/*
 * Reads a wall clock and a thread's CPU clock for the whole-client benchmarks, and opens the
 * window before a game plays its steps. A hook in the input phase stores both readings in a shared
 * variable, from which FrameSoFar takes the difference.
 */
#include "bench/whole_client.h"

#include <GLES3/gl3.h>

#include <ctime>

#include "engine/platform/window.h"

namespace bench {
namespace {

double Milliseconds(clockid_t clock) {
    timespec time;
    clock_gettime(clock, &time);
    return time.tv_sec * 1e3 + time.tv_nsec / 1e6;
}

Cost Now() { return {Milliseconds(CLOCK_MONOTONIC), Milliseconds(CLOCK_THREAD_CPUTIME_ID)}; }

Cost frameStart;
const engine::OnPhase noteFrameStart{engine::Phase::Input, [] { frameStart = Now(); }, INT32_MIN};

}  // namespace

Game::Game(std::string_view steps) {
    engine::Window::EnsureOpen();
    driver.Play(steps);
}

Cost FrameSoFar() {
    const Cost now = Now();
    return {now.wall - frameStart.wall, now.cpu - frameStart.cpu};
}

void FinishDrawing() {
    std::array<std::uint8_t, 4> pixel;
    // The pixel itself is not used: reading it back makes GL complete the earlier drawing before
    // the call returns.
    glReadPixels(0, 0, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, pixel.data());
}

void Draw() {
    engine::DrawFrame();
    FinishDrawing();
}

Journeys AllJourneysAnd(const Journeys& further) {
    Journeys all;
    for (const Journeys& some : {kMainRoad, kAreas, kPhotographs, further})
        all.insert(all.end(), some.begin(), some.end());
    return all;
}

std::filesystem::path Journey(std::string_view name) { return Format("tests/journeys/{0}.journey", name); }

}  // namespace bench
