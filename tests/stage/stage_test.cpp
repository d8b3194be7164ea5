/*
 * Gives the stage tests a stage that runs with no server behind it. The constructor swaps in
 * sandbox settings and a dialog recorder before it first asks for the stage manager. A test then
 * stores packs or shared scripts, runs a script with Start or Play, and reads what came of it in
 * the recorded events and dialogs.
 */
#include "tests/stage/stage_test.h"

#include "engine/assets/pack.h"
#include "engine/platform/input.h"
#include "kp/crypt.h"
#include "kp/settings.h"

namespace {

// Writes into the fixture's own list, so the fixture has to outlive its use. The callback is
// dropped: whoever opened the dialog never hears of a button.
struct RecordedDialogs : ErrorDialogHost {
    explicit RecordedDialogs(std::vector<std::string>& list) : shown(list) {}
    void Show(const std::string& title, const std::string& message, const std::vector<Button>&,
              Callback<ButtonType>) override {
        shown.push_back(title + " " + message);
    }
    void ClearStage() override {}
    void PushTitleScene() override {}

    std::vector<std::string>& shown;
};

}  // namespace

StageTest::StageTest() {
    Kp::Settings::Use(Kp::Settings::Sandbox("http://127.0.0.1:1"));
    ErrorDialogHost::Connect(std::make_shared<RecordedDialogs>(dialogs));
    dvn::DvnManager::Instance();
    Frames();
}

void StageTest::AddPack(const std::string& path, const Files& files) {
    using Packs = Kp::AssetPackManager;
    engine::PackCache::Store(Packs::GetFileName(engine::ToLower(path)), Packs::kDefaultVersion,
                             engine::BuildPack(files));
}

StageTest::Files StageTest::Encrypted(const Files& scripts) {
    const auto& settings = Kp::Settings::Current();
    Files files;
    for (const auto& [name, text] : scripts)
        files[name + ".txt"] =
            Kp::Crypt::EnCryptText(text, Kp::PaddingMode::PKCS7, settings.scriptKey, settings.scriptIv);
    return files;
}

void StageTest::SetCommonScripts(const Files& scripts) {
    const auto pack = MakeRef<Kp::AssetPackManager::Result>("DvnScript/WebCommon");
    pack->SetAsset(MakePack(Encrypted(scripts)));
    // No download runs for this pack, so it is marked as finished by hand.
    pack->IsDone = true;
    dvn::Stage().SetCommonData(pack);
}

Ref<dvn::DvnMain> StageTest::Start(std::string_view text, dvn::Arguments args) {
    events.clear();
    script = dvn::Scripts().AddStartScript("Test/main", text, std::move(args), nullptr);
    const auto record = [this](const dvn::Words& fields, dvn::VariableData&) {
        // From(1) skips the command word: the lines "event a b" and "event c" give "a b|c".
        events += (events.empty() ? "" : "|") + engine::Join(fields.From(1).All(), " ");
    };
    script->VariableData()->EventAction.Add({script.Get(), record});
    return script;
}

int StageTest::Play(std::string_view text, dvn::Arguments args) {
    const auto started = Start(text, std::move(args));
    const auto first = engine::Time::FrameCount();
    // The condition is tested before the first step, so a script that is over at once counts as 0
    // frames.
    if (!StepUntil([&] { return started->IsFinish() || started->IsFailed(); }, 300)) return -1;
    return static_cast<int>(engine::Time::FrameCount() - first);
}

void StageTest::Tap(Vec2 position) {
    engine::Input::PostPointerMove(position);
    // Press and release are both queued before the next frame runs.
    engine::Input::PostButton(engine::MouseButton::Left, true);
    engine::Input::PostButton(engine::MouseButton::Left, false);
    Frames(3);
}
