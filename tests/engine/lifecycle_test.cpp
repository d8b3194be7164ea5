/*
 * Checks the order of component hooks, the lifetime of nodes, and the events, routines, timers and
 * background jobs that depend on them. Tracer writes its hooks into the shared `trace`, which the
 * fixture clears before each test and Taken() empties on reading, so a later check sees only newer
 * entries. Most tests set something up, step frames and compare that log or a counter. Frame
 * counts stand for time, with 30 frames to a second.
 */
#include "engine/core/background.h"
#include "tests/support/engine_test.h"

using namespace engine;
using testing::ElementsAre;

namespace {

std::vector<std::string> trace;

/// Records its hooks, and runs `act` inside the one named by `actIn`.
class Tracer : public Component {
public:
    std::string actIn;
    std::function<void(Tracer&)> act;

private:
    void Note(const std::string& hook) {
        trace.push_back(GetNode().Name() + "." + hook);
        // The hook is logged before `act` runs, so whatever `act` sets off comes after it in the
        // trace.
        if (hook == actIn) act(*this);
    }
    void OnCreate() override { Note("create"); }
    void OnEnable() override { Note("enable"); }
    void OnStart() override { Note("start"); }
    void OnUpdate() override { Note("update"); }
    void OnLateUpdate() override { Note("late"); }
    void OnDisable() override { Note("disable"); }
    // The child count shows whether children still exist when their parent's hook runs.
    void OnDestroy() override { Note(Format("destroy{0}", GetNode().ChildCount())); }
};
ENGINE_COMPONENT(Tracer);

class Lifecycle : public EngineTest {
protected:
    Lifecycle() { trace.clear(); }
    static std::vector<std::string> Taken() { return std::exchange(trace, {}); }
    static Handle<Tracer> Make(std::string name, Handle<Node> parent = nullptr) {
        return Node::Create(std::move(name), parent)->Add<Tracer>();
    }
};

Routine Count(int* steps) {
    // The increment comes after the wait, so the count equals the number of times the routine was
    // resumed; starting it adds nothing.
    for (;; ++*steps) co_await NextFrame();
}

TEST_F(Lifecycle, HooksRunInTheirOrder) {
    auto parent = Build(R"(<Tracer name="a"><Tracer name="b"/><Tracer name="off" active="false"/></Tracer>)");
    // Children come before their parent. An inactive node is created but neither enabled nor
    // started.
    EXPECT_THAT(Taken(), ElementsAre("b.create", "off.create", "a.create", "b.enable", "a.enable"));
    Frames();
    EXPECT_THAT(Taken(), ElementsAre("b.start", "a.start", "b.update", "a.update", "b.late", "a.late"));

    parent->Find("b")->SetActive(false);
    parent->Find("off")->SetActive(true);
    // Destroy waits for the end of the frame, so "a" still gets its update, whereas SetActive
    // calls its hooks at once.
    parent->Destroy();
    EXPECT_THAT(Taken(), ElementsAre("b.disable", "off.enable"));
    Frames();
    // Teardown goes from the parent down: "a" still has both children in destroy2. "b" was already
    // off and gets no second disable.
    EXPECT_THAT(Taken(), ElementsAre("off.start", "a.update", "off.update", "a.late", "off.late", "a.disable",
                                     "a.destroy2", "b.destroy0", "off.disable", "off.destroy0"));
    EXPECT_FALSE(parent);
    EXPECT_THROW(parent->Name(), UsageError);
}

TEST_F(Lifecycle, StartRunsOnceAcrossSwitchingOffAndOn) {
    auto tracer = Make("a");
    Frames();
    tracer->SetEnabled(false);
    Frames();
    Taken();
    tracer->SetEnabled(true);
    tracer->SetActive(false);
    tracer->SetActive(true);
    Frames();
    EXPECT_THAT(Taken(), ElementsAre("a.enable", "a.disable", "a.enable", "a.update", "a.late"));
}

TEST_F(Lifecycle, AHookMayDestroyItsOwnNodeOrItsParent) {
    for (const char* hook : {"start", "update", "late", "disable", "destroy0"})
        for (const bool wholeTree : {false, true}) {
            SCOPED_TRACE(hook);
            auto parent = Node::Create("parent");
            auto tracer = Make("a", parent);
            auto sibling = Make("b", parent);
            tracer->actIn = hook;
            tracer->act = [=](Tracer& self) { (wholeTree ? *parent : self.GetNode()).DestroyNow(); };
            Frames();
            // Nothing in a plain frame disables or destroys the node, so those two hooks need this
            // push from outside. After the others the node is already gone.
            if (tracer) tracer->GetNode().DestroyNow();
            Frames();
            EXPECT_FALSE(tracer);
            EXPECT_EQ(!sibling, wholeTree);
            // The count must be one even if the hook destroys the node that is already being
            // destroyed. Taken() also empties the trace for the next round.
            EXPECT_EQ(std::ranges::count(Taken(), "a.destroy0"), 1);
        }
}

TEST_F(Lifecycle, ObjectsMadeDuringAnUpdateStartBeforeTheirFirstUpdate) {
    auto maker = Make("maker");
    maker->actIn = "update";
    maker->act = [](Tracer& self) {
        for (int i = 0; i < 100; ++i) Make("made");
        // Removing the maker keeps it from making another hundred in the next frame, and it alters
        // the set of components in the middle of an update.
        self.RemoveComponentNow();
    };
    Frames();
    EXPECT_EQ(std::ranges::count(Taken(), "made.update"), 0);
    Frames();
    EXPECT_EQ(trace.front(), "made.start");
    EXPECT_EQ(std::ranges::count(trace, "made.update"), 100);
}

TEST_F(Lifecycle, AFailingHookIsReportedAndTheFrameGoesOn) {
    // Static, so that the handler can count without capturing anything.
    static int failures;
    failures = 0;
    SetFailureHandler([] { ++failures; });
    auto broken = Make("broken");
    Make("next");
    broken->actIn = "update";
    broken->act = [](Tracer&) { Handle<Node>()->Name(); };
    ExpectError("Tracer on broken: empty handle to engine::Node");
    Frames();
    EXPECT_EQ(failures, 1);
    EXPECT_THAT(trace, testing::Contains("next.update"));
}

TEST_F(Lifecycle, AnEventSurvivesListenersThatChangeOrDestroyIt) {
    auto event = std::make_unique<Event<int>>();
    auto second = Node::Create();
    std::string calls;
    // The first listener removes the second's owner, adds another and destroys the event during
    // the call. The second must then be skipped, the third still gets its 3, and the new one does
    // not join the running call.
    event->Add({Owner::Forever(), [&] {
                    calls += "1";
                    second->DestroyNow();
                    event->Add({Owner::Forever(), [&] { calls += "late"; }});
                    event.reset();
                }});
    event->Add({second, [&] { calls += "2"; }});
    event->Add({Owner::Forever(), [&](int value) { calls += ToString(value); }});
    (*event)(3);
    EXPECT_EQ(calls, "13");
}

TEST_F(Lifecycle, ASceneChangeKeepsOnlyWhatWasAskedAndDropsTheRestsWork) {
    Scene::Register(4, "Engine/DropdownList");
    auto kept = Make("kept"), gone = Make("gone");
    kept->GetNode().KeepAcrossScenes();
    int keptSteps = 0, goneSteps = 0;
    kept->StartRoutine(Count(&keptSteps));
    RoutineRunner::Start(gone, Count(&goneSteps));
    // Due after 30 frames, well within the 60 that follow the switch, so it would fire if it
    // outlived its owner.
    After(1, {gone, [] { FAIL() << "a timer outlived its owner"; }});

    const auto load = Scene::Load(4, false);
    Frames(5);
    // While activation is held back, loading stops at 0.9 and the old scene lives on.
    EXPECT_FLOAT_EQ(load->Progress(), 0.9f);
    EXPECT_TRUE(gone);
    load->allowActivation = true;
    Frames(60);
    EXPECT_TRUE(load->IsDone());
    EXPECT_EQ(Scene::ActiveIndex(), 4);
    EXPECT_FALSE(gone);
    // The old scene's routine gets no further step once activation is allowed, while the kept one
    // runs through all 5 + 60 frames.
    EXPECT_EQ(goneSteps, 5);
    EXPECT_EQ(keptSteps, 65);
}

TEST_F(Lifecycle, AnUnknownSceneLeavesTheCurrentOneStanding) {
    auto node = Node::Create();
    ExpectError("scene 99 cannot be loaded");
    const auto load = Scene::Load(99);
    Frames(2);
    EXPECT_TRUE(load->IsDone());
    EXPECT_TRUE(node);
}

Task<int> Doubled(int value) {
    co_await NextFrame();
    if (value < 0) throw std::runtime_error("negative");
    co_return value * 2;
}

Routine NoteWaits() {
    const auto note = [](const char* what) { trace.push_back(Format("{0}@{1}", what, Time::FrameCount())); };
    note("begin");
    co_await EndOfFrame();
    note("end");
    co_await Seconds(0);
    note("zero");
    co_await Seconds(1);
    note("scaled");
    co_await RealSeconds(1);
    note("real");
    co_await Until([] { return true; });
    note(co_await Doubled(2) == 4 ? "nested" : "wrong");
    // The exception passes through the wait into this routine and ends it, so the last note is
    // never written.
    co_await Doubled(-1);
    note("unreached");
}

TEST_F(Lifecycle, RoutinesWaitForWhatTheySay) {
    Time::SetScale(2);
    RoutineRunner::StartNow(Owner::Forever(), NoteWaits());
    ExpectError("negative");
    Frames(60);
    // Seconds(0) still takes a frame. At scale 2, Seconds(1) lasts 15 frames and RealSeconds(1)
    // lasts 30. Until costs no frame when its condition already holds, so the step from 47 to 48
    // is the wait inside Doubled.
    EXPECT_THAT(trace, ElementsAre("begin@0", "end@1", "zero@2", "scaled@17", "real@47", "nested@48"));
}

Routine EndItself(std::function<void()> end, std::shared_ptr<int> progress) {
    // Waiting first lets the caller store the handle before `end` uses it.
    co_await NextFrame();
    end();
    ++*progress;
    co_await NextFrame();
    ++*progress;
}

TEST_F(Lifecycle, ARoutineMayStopItselfOrDestroyItsOwner) {
    Handle<Tracer> owner;
    RoutineHandle handle;
    const std::function<void()> ways[] = {[&] { handle.Stop(); }, [&] { owner->StopAllRoutines(); },
                                          [&] { owner->GetNode().DestroyNow(); }};
    for (const auto& way : ways) {
        const auto progress = std::make_shared<int>();
        owner = Make("a");
        handle = owner->StartRoutine(EndItself(way, progress));
        Frames(3);
        // The step in progress runs on to its next wait, giving 1, and is never resumed after
        // that.
        EXPECT_EQ(*progress, 1);
        EXPECT_FALSE(handle.IsRunning());
        EXPECT_EQ(progress.use_count(), 1) << "the routine's locals are freed";
    }
}

// Switching the node back on is not enough for a routine started through the component; it needs
// Resume. One started through RoutineRunner keeps running, so it counts all 8 frames.
TEST_F(Lifecycle, SwitchingANodeOffHaltsItsRoutinesUntilTheyAreResumed) {
    auto owner = Make("a");
    int own = 0, global = 0;
    auto handle = owner->StartRoutine(Count(&own));
    RoutineRunner::StartNow(owner, Count(&global));
    Frames(2);
    owner->SetActive(false);
    Frames(2);
    owner->SetActive(true);
    Frames(2);
    EXPECT_EQ(own, 2);
    handle.Resume();
    Frames(2);
    EXPECT_EQ(own, 4);
    EXPECT_EQ(global, 8);
}

TEST_F(Lifecycle, TimersAndWatchersKeepTime) {
    Scope scope;
    int ticks = 0;
    std::vector<int> seen;
    Every(0.25f, {scope, [&] { ++ticks; }});
    Watch(
        scope, [&] { return ticks / 20; }, [&](int value) { seen.push_back(value); });
    // 10 s at 0.25 s each make 40 ticks, with one frame to spare for rounding. An interval is 7.5
    // frames, so the remainder has to carry over: waiting 8 whole frames each time would give only
    // 37.
    Frames(301);
    // Renewing the scope drops the timer and the watcher, so the next 300 frames add nothing.
    scope.Renew();
    Frames(300);
    EXPECT_EQ(ticks, 40);
    EXPECT_THAT(seen, ElementsAre(0, 1, 2));
}

Routine Keep(std::future<bool> job, std::optional<bool>* result) { *result = co_await ResultAfter(1, std::move(job)); }

TEST_F(Lifecycle, PlayersNeverWaitForAThread) {
    Clock::Inject(nullptr);
    std::promise<void> gameWentOn;
    auto job = InBackground([wentOn = gameWentOn.get_future()] {
        // The job succeeds only if frames go on while it waits. Were a frame to block on it, the
        // wait would run out after 5 s and return false, failing the test instead of hanging it.
        return wentOn.wait_for(std::chrono::seconds(5)) == std::future_status::ready;
    });
    std::optional<bool> result;
    RoutineRunner::StartNow(Owner::Forever(), Keep(std::move(job), &result));
    Frames(10);
    gameWentOn.set_value();
    while (!result) Frames();
    EXPECT_TRUE(*result);
}

}  // namespace
