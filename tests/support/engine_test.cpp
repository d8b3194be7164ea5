/*
 * Starts each test from a reset engine and judges its error log at the end. The constructor sets
 * folder, random seed and clock, then collects every error message; the destructor compares these
 * with the announced ones. Frames run only when a test steps them, and the injected clock follows
 * them.
 */
#include "tests/support/engine_test.h"

#include "engine/assets/pack.h"
#include "engine/platform/files.h"
#include "engine/platform/http.h"

using namespace engine;

EngineTest::EngineTest() {
    ResetAll();
    Folders::UseRoot(folder);
    Random::Seed(1);
    Clock::Inject([] { return 1'800'000'000 + Time::UnscaledNow(); });
    Log::Listen({listening_, [this](LogLevel level, const std::string& message) {
                     if (level == LogLevel::Error) errors_.push_back(message);
                 }});
}

EngineTest::~EngineTest() {
    ResetAll();

    // Announced errors are matched as substrings, and they must have appeared even when any other
    // error is allowed.
    for (const auto& expected : expectedErrors_) EXPECT_THAT(errors_, testing::Contains(testing::HasSubstr(expected)));
    if (anyErrors_) return;
    for (const auto& error : errors_)
        if (std::ranges::none_of(expectedErrors_, [&](const auto& expected) { return Contains(error, expected); }))
            ADD_FAILURE() << "Unexpected error log: " << error;
}

void EngineTest::Frames(int count) {
    while (count-- > 0) StepFrame();
}

bool EngineTest::StepUntil(const std::function<bool()>& condition, int maxFrames) {
    for (int frame = 0; frame < maxFrames && !condition(); ++frame) {
        Http::Settle(std::chrono::seconds(3));
        StepFrame();
    }
    // Asked once more, because the last step may have fulfilled it.
    return condition();
}

Handle<Node> EngineTest::Build(std::string_view xml, Handle<Node> parent) {
    return Template::Parse("<Layout>" + std::string(xml) + "</Layout>", "test.xml")->Instantiate(parent);
}

Ref<AssetSource> MakePack(const std::map<std::string, Bytes>& files) { return OpenPack("test", BuildPack(files)); }
