/*
 * Turns a script's lines into the commands of one block, which ends at an empty line outside
 * braces. Each call makes a parser that works on the script's own line list and index, so the next
 * call goes on where this one stopped. A line is stripped of its variables, split into words and
 * matched first against the control words, then the command words, and otherwise passed as an
 * option to the last command of the block. Control words act while the block is being read: they
 * move the index, replace lines or reach other scripts. Work is charged to the script along the
 * way, which bounds loops that never end a block.
 */
#include "stage/dvn/adv_info.h"
#include "stage/dvn/calculate.h"
#include "stage/dvn/command.h"
#include "stage/dvn/commands/all.h"
#include "stage/dvn/commands/script_download.h"
#include "stage/dvn/dvn.h"

namespace dvn::AdvInfo {
namespace {

// A jump is charged dearly, so that an endless loop is found out soon even when its few lines are costly ones.
constexpr std::size_t kJumpWork = 20;

/// Reads one block. `Index` has already moved past a line when its handler runs.
class BlockParser {
public:
    explicit BlockParser(DvnMain& script)
        : script_(script), variables_(*script.VariableData()), lines_(script.DvnsList), index_(script.Index) {}

    std::vector<Ref<Command>> Parse() {
        // Compared before each line, so that the loop stops when a handler has caused the script
        // to begin another run, and the old run reads no further.
        const int run = script_.Run();
        while (!done_ && index_ < LineCount() && run == script_.Run()) {
            script_.Spend(1);
            variables_.BeginLine(lines_[index_].position);
            // The line is copied, because it is changed while being read and a handler may replace
            // the list it came from. The index moves on first, so a handler that needs its own
            // line goes back by one.
            ReadLine(std::string(TextAt(index_++)));
        }
        return std::move(block_);
    }

private:
    using Handler = void (BlockParser::*)(const Words&);

    int LineCount() const { return static_cast<int>(lines_.size()); }
    std::string_view TextAt(int index) const { return lines_[index].Content(); }

    void ReadLine(std::string line) {
        if (line.empty()) {
            // An empty line ends the block even if no command has been read yet, so an empty block
            // is a possible result.
            done_ = !retain_;
        } else if (line[0] == '{' || line[0] == '}') {
            // Only the first character counts; the rest of such a line is dropped. Braces do not
            // nest: the first "}" ends the hold.
            retain_ = line[0] == '{';
        } else if (!line.starts_with("//") &&
                   !(line[0] == '$' && (IsArgDefault(line, lines_) || VariableCalculation(variables_, line)))) {
            // "@door" becomes an include of "Common/door", with a tab as the separator, and then
            // goes the way of any other line.
            if (line[0] == '@') line.replace(0, 1, "#include\tCommon/");
            // Done before the split, so a variable can supply the command word too. A line that
            // opens with "$" gets here only if it was neither a default for an argument nor a
            // calculation.
            ReplaceScriptVariable(variables_, line);
            Dispatch(Words::Split(line));
        }
    }

    void Dispatch(const Words& fields) {
        static const std::unordered_map<std::string, Handler> controls{
            {"-", &BlockParser::SubOption},         {"wait", &BlockParser::WaitAll},
            {"lwait", &BlockParser::WaitLast},      {"all", &BlockParser::AddAll},
            {"event", &BlockParser::RaiseEvent},    {"log", &BlockParser::Ignore},
            {"#label", &BlockParser::SetLabel},     {"#next", &BlockParser::Jump},
            {"#include", &BlockParser::Include},    {"#parsonal", &BlockParser::IncludePersonal},
            {"#start", &BlockParser::StartScript},  {"#end", &BlockParser::EndScripts},
            {"#storage", &BlockParser::Storage},    {"#script", &BlockParser::Download},
            {"#if", &BlockParser::ChooseBranch},    {"#elif", &BlockParser::SkipBranches},
            {"#else", &BlockParser::SkipBranches},  {"#endif", &BlockParser::Ignore},
            {"#finish", &BlockParser::FinishScript}};

        // The control words are asked first and so hide a command of the same name. "wait" is
        // both, which is why WaitAll makes the command itself.
        if (const auto control = controls.find(fields[0]); control != controls.end())
            (this->*control->second)(fields);
        else if (const auto* word = CommandWord::Find(fields[0]))
            Add(word->make(word->objectType ? fields.Int(1) : 0), fields);
        else
            Last(fields).AddOption(fields);
    }

    void Add(Ref<Command> command, const Words& fields) {
        // Boot may need the variables, so they are set before it. The command joins the block only
        // after Boot, and one that throws there leaves the block as it was.
        command->SetVariableData(variables_);
        command->Boot(fields);
        block_.push_back(std::move(command));
    }

    Command& Last(const Words& fields) const {
        if (block_.empty()) throw ScriptError("\"{0}\" is no command, and follows none in its block", fields[0]);
        return *block_.back();
    }

    void Ignore(const Words&) {}

    void SubOption(const Words& fields) { Last(fields).AddSubOption(fields); }

    void WaitAll(const Words& fields) {
        // "wait" with a value is a command of its own. The bare word marks the commands read so
        // far in this block, and those that come after it are not marked.
        if (fields.size() > 1) return Add(CommandWord::Find("wait")->make(0), fields);
        script_.Spend(block_.size());
        for (const auto& command : block_) command->MarkWait();
    }

    void WaitLast(const Words& fields) {
        auto& last = Last(fields);
        last.MarkWait();
        // The commands that an All brought in stand before it in the block, so marking the last
        // one alone would miss them.
        if (const auto* all = dynamic_cast<All*>(&last))
            for (const auto& command : all->Commands()) command->MarkWait();
    }

    void AddAll(const Words& fields) {
        const auto all = MakeRef<All>();
        // Boots the All, so its list of commands is there to be counted and copied below.
        Add(all, fields);
        script_.Spend(all->Commands().size());
        // Inserted before the All, which stays last: a block of a, All becomes a, x, y, All.
        // Options and "lwait" on the next lines therefore still reach the All.
        block_.insert(block_.end() - 1, all->Commands().begin(), all->Commands().end());
    }

    void RaiseEvent(const Words& fields) { variables_.EventAction(fields, variables_); }

    // The index is already on the next line, so the label's own line is one back.
    void SetLabel(const Words& fields) { variables_.Label.AddLabel(fields.TextOrEmpty(1), index_ - 1); }

    // Without such a label the script starts over.
    void Jump(const Words& fields) {
        script_.Spend(kJumpWork);
        index_ = Label::SerchLabel(lines_, fields[1]) + 1;
    }

    void Splice(const std::string& path, const Words& args) {
        variables_.Args = args.All();
        // Back to the including line, which the text then replaces, so reading goes on with the
        // first line of the file. A file that cannot be loaded counts as empty text, and the line
        // just vanishes.
        --index_;
        const auto text = LoadScript(variables_, path).value_or("");
        script_.ReplaceLine(ConvertScript(text, variables_.Args, variables_.FullPath(path)));
    }

    void Include(const Words& fields) { Splice(fields[1], fields.From(2)); }

    void IncludePersonal(const Words& fields) {
        const auto chara = variables_.Controller().GetController(fields.Int(2), Type::Chara);
        if (!chara) throw ScriptError("Chara has no bank {0}", fields[2]);
        // The file depends on who is in the bank: the name "greet" and the id "101" give
        // "/Parsonal/greet_101". The bank is in field 2, so the arguments begin at field 3.
        Splice("/Parsonal/" + fields[1] + "_" + chara->GetId(), fields.From(3));
    }

    void StartScript(const Words& fields) {
        const auto text = LoadScript(variables_, fields[1]).value_or("");
        // The text becomes a script of its own beside this one, so the index here does not change.
        variables_.Controller().AddScript(fields[1], text, fields.From(2).All(), variables_);
    }

    void EndScripts(const Words& fields) {
        auto& stage = variables_.Controller();
        if (fields[1] != "all") return stage.EndScript(fields[1], variables_);
        std::set<const DvnMain*> kept;
        // The names after "all" are the ones spared, with "/" for this script: "#end all / intro"
        // keeps this one and "intro".
        for (const auto& name : fields.From(2))
            kept.insert(name == "/" ? &script_ : stage.GetDvnMain(name, variables_).Get());
        // Loops over a copy, since removing a script may change the runner's list.
        for (const auto& script : std::vector(stage.Runner().GetAllDvnScript()))
            if (!kept.contains(script.Get())) script->RemoveAll();
    }

    void Storage(const Words& fields) {
        const auto type = ToOptionType(fields[3]);
        // Without a matching option the line has no effect and raises no error.
        if (const auto option = variables_.GetStorageOptionCommand(fields.ObjectType(1), fields.Int(2), type))
            option->RunningOperation(fields);
    }

    // The index stays on this line, which the download replaces with the file.
    void Download(const Words& fields) {
        --index_;
        Add(MakeRef<Script>(script_), fields);
        // Ends the block here, so the lines after this one are not read before the download has
        // run.
        done_ = true;
    }

    // The commands read so far are still returned as the last block.
    void FinishScript(const Words&) { index_ = LineCount(); }

    /// Moves past the next "#elif", "#else" or "#endif" of the conditional that the index is in, and returns that line
    /// with its variables replaced. Nothing when the script ends first.
    std::optional<std::string> NextClause() {
        for (int depth = 0; index_ < LineCount();) {
            script_.Spend(1);
            const auto text = TextAt(index_++);
            const auto word = text.substr(0, text.find_first_of("\t "));
            if (word == "#if") ++depth;
            // Clauses of a nested conditional are passed over. An inner "#if" raises the depth to
            // 1, its "#else" is ignored there, and its "#endif" brings the depth back to 0, after
            // which the next "#else" is ours.
            if (word == "#endif" ? depth-- == 0 : depth == 0 && (word == "#elif" || word == "#else")) {
                variables_.BeginLine(lines_[index_ - 1].position);
                // Variables are replaced in a copy, so the stored line keeps them and is worked
                // out afresh if a jump leads back to it.
                std::string clause(text);
                ReplaceScriptVariable(variables_, clause);
                return clause;
            }
        }
        return std::nullopt;
    }

    void ChooseBranch(const Words& fields) {
        // If the condition holds, reading simply goes on with the next line, and SkipBranches
        // steps in at the end of the branch.
        if (Calculate::DecisionString(engine::Join(fields.All(), " "))) return;
        while (const auto clause = NextClause())
            if (!clause->starts_with("#elif") || Calculate::DecisionString(*clause)) return;
    }

    void SkipBranches(const Words&) {
        // A clause reached by plain reading means that a branch has just been carried out, so the
        // rest is passed over without testing any condition.
        while (const auto clause = NextClause())
            if (clause->starts_with("#endif")) return;
        variables_.SetError("1500", "Get Not EndIf");
    }

    DvnMain& script_;
    VariableData& variables_;
    ScriptLines& lines_;
    int& index_;
    std::vector<Ref<Command>> block_;
    /// Between "{" and "}" an empty line does not end the block.
    bool retain_ = false;
    bool done_ = false;
};

}  // namespace

std::vector<Ref<Command>> AnalysisType(DvnMain& script) { return BlockParser(script).Parse(); }

}  // namespace dvn::AdvInfo
