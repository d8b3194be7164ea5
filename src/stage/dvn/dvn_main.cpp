/*
 * Runs one script block by block. Init turns the text into lines, and each Update calls Cycle
 * until something has to wait. Cycle starts a block if none is open, updates the running commands,
 * and closes the block once all its commands allow it; unfinished ones stay in running_ beside
 * later blocks. Commands may stop or restart the script in mid-step, which the loops notice by
 * run_ and by emptied lists. An exception in a step becomes the script's error and ends the
 * stepping.
 */
#include "stage/dvn/dvn_main.h"

#include "stage/dvn/adv_info.h"
#include "stage/dvn/command.h"

namespace dvn {
namespace {

// A step may read or update this much before it counts as endless.
constexpr std::size_t kWorkPerStep = 100'000, kWorkPerLine = 20;
/// Of the files that a step opens inside one another.
constexpr int kMaxIncludeDepth = 32;

}  // namespace

DvnMain::DvnMain(DvnObjectController& controller, Ref<dvn::VariableData> variables)
    : variables_(variables ? std::move(variables) : MakeRef<dvn::VariableData>(controller)) {}

DvnMain::~DvnMain() = default;

void DvnMain::Init(const std::string& scriptPath, Arguments args) {
    const std::string fullPath = variables_->FullPath(scriptPath);
    Init(fullPath, AdvInfo::LoadScript(*variables_, fullPath).value_or(""), std::move(args));
}

void DvnMain::Init(const std::string& scriptName, std::string_view script, Arguments args) {
    DeleteCommands();
    // A step that is still under way holds the old number and gives up at its next comparison.
    ++run_;
    pause_ = scriptEnd_ = false;
    // Must come before args is moved into the variables below.
    DvnsList = AdvInfo::ConvertScript(script, args, scriptName);
    Index = 0;
    includedBytes_ = 0;
    variables_->Args = std::move(args);
    // "Gacha/detail" gives "Gacha"; a name without a slash is kept whole.
    variables_->ScriptPath = scriptName.substr(0, scriptName.rfind('/'));
    fullPath_ = scriptName;
}

void DvnMain::Update() {
    spent_ = 0;
    variables_->BeginStep();
    // The include limit counts from here, so a long chain of includes spread over several steps
    // does not run into it.
    depthBefore_ = Index < std::ssize(DvnsList) ? DvnsList[Index].depth : 0;
    try {
        while (!pause_ && !IsFailed() && Cycle()) {
        }
    } catch (const std::exception& failure) {
        variables_->SetError(dvn::VariableData::kMalformedScript, failure.what());
    }
}

// Returns whether a block was both started and completed, so that the next one follows in the same frame.
// Commands call out to screens, which may stop or restart this script: hence the copies and the checks.
bool DvnMain::Cycle() {
    const int run = run_;
    const bool started = block_.empty() && !scriptEnd_ && StartNextBlock();

    Spend(running_.size());
    for (const auto& command : std::vector(running_)) {
        if (running_.empty() || run != run_) break;
        variables_->BeginLine(command->Line());
        // A finished command stays in running_ until its block closes, and must not be updated
        // again in that time.
        if (!command->Finish()) command->Update(engine::Time::Delta());
    }
    if (run != run_) return false;
    if (scriptEnd_ && pause_) {
        // The script stopped itself while its last block was being read.
        DeleteCommands();
        return false;
    }

    // Also true for an empty block. After the last line, this is how finished commands still get
    // dropped, and so how IsFinish comes true.
    if (!std::ranges::all_of(block_, [](const auto& command) { return command->Next(); })) return false;
    block_.clear();
    DropFinished();
    return started;
}

bool DvnMain::StartNextBlock() {
    const int run = run_;
    std::vector<Ref<Command>> block;
    // Reading may yield no command, so it goes on until there is a block or the lines run out.
    while (block.empty()) {
        if (scriptEnd_ || IsFailed()) return false;
        if (Index >= std::ssize(DvnsList))
            scriptEnd_ = true;
        else
            block = AdvInfo::AnalysisType(*this);
        if (run != run_) return false;
    }

    block_ = block;
    running_.insert(running_.end(), block.begin(), block.end());
    for (const auto& command : block) {
        // An empty block_ means that a command just started has stopped or restarted the script.
        // The local copy keeps the commands alive until then.
        if (block_.empty()) break;
        variables_->BeginLine(command->Line());
        command->Start();
    }
    return true;
}

// Delete is called only after the erasing, so that a command that changes running_ from its Delete
// cannot disturb the loop.
void DvnMain::DropFinished() {
    std::vector<Ref<Command>> finished;
    std::erase_if(running_, [&](const auto& command) {
        if (!command->Finish()) return false;
        finished.push_back(command);
        return true;
    });
    for (const auto& command : finished) command->Delete();
}

void DvnMain::DeleteCommands() {
    block_.clear();
    // running_ is emptied before the first Delete, so a nested call finds nothing to delete a
    // second time.
    for (const auto& command : std::exchange(running_, {})) command->Delete();
}

void DvnMain::RemoveAll() {
    // Cycle takes the two flags together as the sign of a stop while a block was being read.
    scriptEnd_ = pause_ = true;
    DeleteCommands();
    variables_->Destroy();
}

void DvnMain::ReplaceLine(ScriptLines lines) {
    const int depth = DvnsList.at(static_cast<std::size_t>(Index)).depth + 1;
    for (auto& line : lines) {
        line.depth = depth;
        includedBytes_ += line.text.size();
    }
    // Checked before the list is touched, so a throw leaves the lines as they were. In a step that
    // began at depth 2, lines of depth 34 still pass and those of depth 35 throw.
    if (depth - depthBefore_ > kMaxIncludeDepth || DvnsList.size() + lines.size() > AdvInfo::kMaxLines ||
        includedBytes_ > AdvInfo::kMaxBytes)
        throw ScriptError("the script includes files without end");
    // The first new line overwrites the old one and the rest go in behind it, so Index stays valid
    // and next reads the first new line.
    const auto place = DvnsList.begin() + Index;
    *place = std::move(lines.front());
    DvnsList.insert(place + 1, std::make_move_iterator(lines.begin() + 1), std::make_move_iterator(lines.end()));
}

void DvnMain::Spend(std::size_t work) {
    spent_ += work;
    // The allowance grows with the script: 1,000 lines allow 100,000 + 20 * 1,000 = 120,000.
    if (spent_ > kWorkPerStep + kWorkPerLine * DvnsList.size()) throw ScriptError("the script loops without waiting");
}

}  // namespace dvn
