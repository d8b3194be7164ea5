#pragma once

#include "engine/core/work_limit.h"
#include "stage/dvn/label.h"
#include "stage/dvn/words.h"

namespace dvn {

class Command;
class DvnObjectController;
class DvnTransform;
class OptionCommand;

/// A script's variables, its error state and its callbacks to the screen that started it. Scripts and screens share it.
class VariableData : public engine::Tracked {
public:
    static constexpr int VARIABLE_VALUE_MAX = 30, VARIABLE_FLOAT_MAX = 5;
    /// The error code of a line that is malformed or can never end.
    static constexpr const char* kMalformedScript = "6800";
    /// What a script may take in one frame, whatever it does. After as long the others wait for the next frame. A
    /// single line counts for little, because a slow machine takes long over each model of a full stage.
    static constexpr double kMostSeconds = 0.5, kMostSecondsOfLine = 0.04;

    explicit VariableData(DvnObjectController& controller);
    DvnObjectController& Controller() const;

    /// $value0…, $num0…, $return and $branch.
    std::array<std::string, VARIABLE_VALUE_MAX> Value;
    std::array<float, VARIABLE_FLOAT_MAX> ValueFloat{};
    std::string ValueReturn;
    int Branch = 0;
    Arguments Args;
    dvn::Label Label;

    /// What "msg" commands keep from one to the next.
    struct {
        int TalkBank = 0;
        std::string Name;
    } MessageData;

    /// Raised by each "event" line with its fields, when the line is read.
    engine::Event<const Words&, VariableData&> EventAction;
    /// Makes the routine of a "func" line. It is stepped once a frame while the line waits and `owner` lives.
    struct Function {
        engine::Owner owner;
        std::function<Routine(Words fields, VariableData& variables)> make;
    } EventFunc;
    /// Set by "wait event", which holds the script until the screen clears it.
    bool EventWait = false;

    /// Stops every script that uses these variables for good, logs where, and shows the error dialog.
    void SetError(const std::string& errorCode, const std::string& errorStr);
    /// Fails like another script, without a second dialog.
    void AdoptError(const VariableData& failed);
    bool Error() const { return error_; }
    /// The text of the last error.
    const std::string& ErrorCode() const { return errorText_; }
    /// The line being read or carried out.
    SourcePosition Position;
    /// Allows the script its time for this frame.
    void BeginStep();
    /// Goes on to another line. Throws `ScriptError` when the step has taken too long.
    void BeginLine(const SourcePosition& line);

    /// The folder that paths starting with "/" are relative to.
    std::string ScriptPath;
    std::string FullPath(std::string_view path) const;
    /// Script packs by key; shared with the scripts that "#start" lines began.
    Ref<std::map<std::string, Ref<engine::AssetSource>>> DownloadScriptDic;

    /// The lasting command of a character, background or camera bank, through which its generic options act.
    DvnTransform& BankCommand(Type type, int bank);

    /// Commands that "#storage" lines can reach, for as long as they run.
    void AddStorageCommand(Command& command);
    /// Absent when no stored command of that object has such an option.
    Ref<OptionCommand> GetStorageOptionCommand(Type type, int bank, OptionType optionType) const;

    /// Releases the downloaded packs and the stored commands. The variables stay.
    void Destroy();

private:
    Handle<DvnObjectController> controller_;
    bool error_ = false;
    std::optional<engine::WorkLimit> step_;
    std::string errorText_;
    std::map<std::pair<Type, int>, Ref<DvnTransform>> bankCommands_;
    std::vector<Handle<Command>> storage_;
};

}  // namespace dvn
