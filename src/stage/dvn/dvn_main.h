#pragma once

#include "stage/dvn/variable_data.h"

namespace dvn {

/// One running script. It starts a block's commands together, and goes on when all of them allow it; those that have
/// not finished keep running behind the later blocks. The runner steps it; screens share it to watch or stop it.
class DvnMain : public engine::Tracked {
public:
    /// Without `variables` it gets fresh ones.
    explicit DvnMain(DvnObjectController& controller, Ref<dvn::VariableData> variables = nullptr);
    ~DvnMain() override;

    /// Starts afresh on a file or on a text; the variables stay. A file that cannot be read ends at the first step.
    void Init(const std::string& scriptPath, Arguments args = {});
    void Init(const std::string& scriptName, std::string_view script, Arguments args);
    void Update();
    /// Stops at once; `Init` makes it usable again.
    void RemoveAll();

    /// The last line has been passed. Commands may still be running.
    bool IsEnd() const { return scriptEnd_; }
    bool IsFinish() const { return scriptEnd_ && running_.empty(); }
    /// A failed script is never stepped again, so it never ends.
    bool IsFailed() const { return variables_->Error(); }
    bool Pause() const { return pause_; }
    void SetPause(bool pause) { pause_ = pause; }

    const Ref<dvn::VariableData>& VariableData() const { return variables_; }
    const std::string& ScriptFullPath() const { return fullPath_; }
    const std::vector<Ref<Command>>& GetStackCommand() const { return running_; }

    /// For the parser: the lines, and the index of the next one to read.
    ScriptLines DvnsList;
    int Index = 0;
    /// Replaces the line at `Index`. Throws `ScriptError` when includes go on without end.
    void ReplaceLine(ScriptLines lines);
    /// Counts work done in this step. Throws `ScriptError` when the step evidently cannot come to an end.
    void Spend(std::size_t work);
    /// Changes with every `Init`, which a screen may call from inside a step.
    int Run() const { return run_; }

private:
    bool Cycle();
    bool StartNextBlock();
    void DropFinished();
    void DeleteCommands();

    Ref<dvn::VariableData> variables_;
    std::vector<Ref<Command>> block_, running_;
    std::string fullPath_;
    bool scriptEnd_ = true, pause_ = false;
    int run_ = 0;
    std::size_t spent_ = 0;
    /// How deep in includes the step began.
    int depthBefore_ = 0;
    std::size_t includedBytes_ = 0;
};

}  // namespace dvn
