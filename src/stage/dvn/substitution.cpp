/*
 * Fills the $ names of script lines with current values and carries out the lines that assign
 * variables. ReplaceScriptVariable handles the plain names and leaves function tokens such as
 * "$state(...)" to CalculateReplaceScriptVariable. VariableCalculation joins the two: it
 * substitutes the right-hand side, splits it at spaces, resolves the function tokens, calculates
 * and stores the result. The answers to $state come from one table, which StateQuery objects fill
 * as they are constructed, so they must exist before a script asks.
 */
#include "app/scene_control_helper.h"
#include "data/game_data.h"
#include "data/local_date_time.h"
#include "engine/ui/canvas.h"
#include "kp/device.h"
#include "stage/controller/camera_controller.h"
#include "stage/controller/performer.h"
#include "stage/dvn/adv_info.h"
#include "stage/dvn/calculate.h"
#include "stage/dvn/dvn.h"
#include "stage/dvn/state_query.h"

namespace dvn {
namespace {

using engine::ToString;
using orsol::controller::BaseController;

constexpr std::string_view kAssign = " = ";
// A variable that is doubled in a loop would otherwise eat the memory.
constexpr std::size_t kMaxLineBytes = 8192;

// A static inside a function is built on first use, so StateQuery constants in other source files
// can register in whatever order they are initialized.
auto& StateQueries() {
    static std::map<std::string, StateQuery::Answer> queries;
    return queries;
}

const StateQuery id("Id", [](BaseController& object, const Words&) { return object.GetId(); });
const StateQuery active("Active", [](BaseController& object, const Words&) { return object.IsActive; });
const StateQuery visible("Visible", [](BaseController& object, const Words&) { return object.Visible; });
const StateQuery scale("Scale", [](orsol::controller::Performer& model, const Words&) { return model.Scale(); });

/// Asks for the value only when the name is there.
template <class Value>
void Substitute(std::string& text, std::string_view name, Value value) {
    if (text.find(name) == std::string::npos) return;
    text = AdvInfo::ReplaceName(text, name, ToString(value()), kMaxLineBytes);
}

// Downward, or "$value1" would take the beginning of "$value10".
template <class Values>
void SubstituteNumbered(std::string& text, std::string_view prefix, const Values& values) {
    if (text.find(prefix) == std::string::npos) return;
    std::string name(prefix);
    // A value that itself holds a lower name is filled in on a later pass: "$value2" inside value
    // 5 is replaced when the index reaches 2.
    for (auto index = values.size(); index-- > 0;) {
        name.resize(prefix.size());
        name += std::to_string(index);
        Substitute(text, name, [&] { return values[index]; });
    }
}

template <class Values>
auto& Numbered(Values& values, std::string_view target, std::string_view prefix) {
    // "$value3" with the prefix "$value" gives index 3. Assignment does not lengthen the list, so
    // an index past its end fails the script.
    const auto index = target.starts_with(prefix) ? engine::ParseInt(target.substr(prefix.size())) : std::nullopt;
    if (!index || *index < 0 || *index >= std::ssize(values)) throw ScriptError("there is no variable {0}", target);
    return values[*index];
}

// The first letter picks the operation. From 10, "a2" gives 12, "s2" 8, "m2" 20 and "d2" 5, while
// "@" keeps 10. A bare number replaces the value, so "-2" sets -2 and does not subtract.
float Operate(float current, std::string_view text) {
    switch (text.empty() ? ' ' : text[0]) {
        case '@':
            return current;
        case 'a':
            return current + ToFloat(text.substr(1));
        case 's':
            return current - ToFloat(text.substr(1));
        case 'm':
            return current * ToFloat(text.substr(1));
        case 'd':
            return current / ToFloat(text.substr(1));
        default:
            return ToFloat(text);
    }
}

template <class T>
T& ObjectAt(const DvnObjectController& stage, const Words& fields, int first) {
    const auto object = stage.GetController(fields.Int(first + 1), fields.ObjectType(first)).As<T>();
    if (!object) throw ScriptError("{0} {1} holds no such object", fields[first], fields[first + 1]);
    return *object;
}

std::string ConvertToCanvas(const DvnObjectController& stage, const std::string& arguments) {
    // A bar parts the halves because the position may hold commas itself. After it come the type
    // and bank of the world camera, then those of the camera that owns the canvas.
    const auto halves = Words::Split(arguments, "|"), cameras = Words::Split(halves[1], ",");
    const Vec3 world = Utility::ConvertTargetToVector3(stage, Vec3(0), OptionType::POSITION, halves[0]);
    const Vec3 screen =
        ObjectAt<orsol::controller::CameraController>(stage, cameras, 0).Camera()->WorldToScreenPoint(world);
    auto& canvas = *ObjectAt<orsol::controller::Camera2DController>(stage, cameras, 2).Canvas();
    canvas.FitToView();
    return Utility::VectorText({engine::ScreenToLocal(canvas.GetNode(), screen).value_or(Vec2(0)), 0});
}

std::string State(const DvnObjectController& stage, const Words& arguments) {
    // These two skip the object lookup and the query table. The number they need is the third
    // field for Name but the second for EquipCostume.
    if (arguments[0] == "Name") return stage.GetCharaName(arguments.Int(2));
    if (arguments[0] == "EquipCostume") return stage.GetCharaEquipCostume(arguments.Int(1));
    return StateQuery::Ask(ObjectAt<BaseController>(stage, arguments, 1), arguments);
}

std::string Pick(const Words& arguments) {
    const int index = arguments.Int(0);
    // Field 0 is the index itself: "1,red,green" has size 3, allows the indices 0 and 1, and gives
    // "green".
    if (index < 0 || index >= arguments.size() - 1) throw ScriptError("$split has no entry {0}", index);
    return arguments[index + 1];
}

/// Leaves a token that is no function call as it is.
std::string CalculateReplaceScriptVariable(const DvnObjectController& stage, const std::string& token) {
    std::string inside;
    const auto calls = [&](std::string_view name) {
        if (!token.starts_with(name)) return false;
        if (token.size() < name.size() + 2) throw ScriptError("{0} lacks its arguments", name);
        // For "$split(1,a,b)" this takes 5 characters from position 7, "1,a,b". The brackets are
        // dropped by position, whatever characters they are.
        inside = token.substr(name.size() + 1, token.size() - name.size() - 2);
        return true;
    };
    if (calls("$convert")) return ConvertToCanvas(stage, inside);
    if (calls("$date")) return LocalDateTime::Now().ToString(inside);
    if (calls("$split")) return Pick(Words::Split(inside, ","));
    if (calls("$state")) return State(stage, Words::Split(inside, ","));
    if (calls("$random")) {
        const auto range = Words::Split(inside, ",");
        return ToString(engine::Random::Range(range.Int(0), range.Int(1)));
    }
    // This also matches "$targetL". The whole token is passed on, since ConvertTargetToTransform
    // strips the name itself.
    if (!calls("$target")) return token;
    const bool local = token.starts_with("$targetL");
    return Utility::VectorText(Utility::ConvertTargetToVector3(stage, Vec3(0), OptionType::POSITION, token, local));
}

}  // namespace

// A second registration under the same name replaces the first, and the order across source files
// is not fixed, so names must be unique.
void StateQuery::Register(std::string name, Answer answer) { StateQueries()[std::move(name)] = std::move(answer); }

std::string StateQuery::Ask(Object& object, const Words& arguments) {
    const auto query = StateQueries().find(arguments[0]);
    if (query == StateQueries().end()) throw ScriptError("$state knows no \"{0}\"", arguments[0]);
    return query->second(object, arguments);
}

std::string AdvInfo::ReplaceName(std::string_view text, std::string_view name, std::string_view value,
                                 std::size_t most) {
    // The size is worked out first, so an oversized result is not built. With a shorter value the
    // unsigned difference wraps, yet the sum comes out right: 20 bytes with one 5-byte name and a
    // 2-byte value give 17.
    std::size_t size = text.size();
    for (auto at = text.find(name); at != std::string::npos && size <= most; at = text.find(name, at + name.size()))
        size += value.size() - name.size();
    if (size > most) throw ScriptError("{0} makes the text too long", name);
    return engine::Replace(text, name, value);
}

void AdvInfo::ReplaceScriptVariable(const VariableData& variables, std::string& text) {
    if (text.size() > kMaxLineBytes) throw ScriptError("the line is too long");
    if (text.find('$') == std::string::npos) return;
    Substitute(text, "$adult", [] { return "false"; });
    Substitute(text, "$platform", Kp::Utility::Platform::GetName);
    Substitute(text, "$environment", [] { return GameData::VersionPrefix; });
    Substitute(text, "$review", [] { return GameData::IsReview; });
    Substitute(text, "$auto", [] { return SharedData().Auto; });
    Substitute(text, "$common", [] { return SharedData().Counter; });
    Substitute(text, "$oldScene", SceneControlHelper::GetOldSceneID);
    Substitute(text, "$CurrentScene", SceneControlHelper::GetCurrentSceneID);
    SubstituteNumbered(text, "$num", variables.ValueFloat);
    // A value that holds "$return" or "$branch" is still filled in by the lines below; one that
    // holds "$num0" is not, as those names have had their turn.
    SubstituteNumbered(text, "$value", variables.Value);
    Substitute(text, "$return", [&] { return variables.ValueReturn; });
    Substitute(text, "$branch", [&] { return variables.Branch; });
}

float AdvInfo::ReplaceCurrentStatus(std::string_view status, float value) {
    const float result = Operate(value, status);
    // Dividing by zero, as "d0" does, ends here and not in a position or colour.
    if (!std::isfinite(result)) throw ScriptError("\"{0}\" gives no number", status);
    return result;
}

bool AdvInfo::IsArgDefault(std::string_view line, ScriptLines& lines) {
    constexpr std::string_view kWord = "$defArg";
    const auto assign = line.find(kAssign);
    if (!line.starts_with(kWord) || assign == std::string_view::npos) return false;
    const auto name = Format("$arg{0}", ToInt(line.substr(kWord.size(), assign - kWord.size())));
    std::size_t bytes = 0;
    for (auto& other : lines) {
        // "$defArg2 = red" puts "red" wherever "$arg2" is left. After ReplaceScriptArgs that means
        // the argument was not passed, since given ones are already filled in.
        Substitute(other.text, name, [&] { return line.substr(assign + kAssign.size()); });
        if ((bytes += other.text.size()) > kMaxBytes) throw ScriptError("the script grows without end");
    }
    return true;
}

bool AdvInfo::VariableCalculation(VariableData& variables, std::string_view source) {
    std::string line(source);
    std::ranges::replace(line, '\t', ' ');
    const auto assign = line.find(kAssign);
    // Finding the assignment guarantees that a second character exists. The letters are those of
    // $common, $num, $return and $value; false tells the caller that nothing was assigned.
    if (assign == std::string::npos || std::string_view("cnrv").find(line[1]) == std::string_view::npos) return false;

    // The target stays out of the substitution, or "$num0 = 5" would lose the name it assigns to.
    auto expression = line.substr(assign + kAssign.size());
    ReplaceScriptVariable(variables, expression);
    auto tokens = Words::Split(expression, " ");
    // Results of functions go in after the split and stay one token even with spaces in them. The
    // arguments of a call may not contain spaces, because the split would cut the call apart.
    for (auto& token : tokens)
        if (token.starts_with('$')) token = CalculateReplaceScriptVariable(variables.Controller(), token);
    // With "3" in $value0, "$num1 = $value0 + 2" arrives here as the tokens "3", "+" and "2", and
    // the result goes to ValueFloat[1].
    auto result = Calculate::CalculateString(tokens);

    const auto target = std::string_view(line).substr(0, assign);
    switch (line[1]) {
        case 'c':
            SharedData().Counter = ToInt(result);
            break;
        case 'n':
            Numbered(variables.ValueFloat, target, "$num") = ToFloat(result);
            break;
        case 'r':
            variables.ValueReturn = std::move(result);
            break;
        default:
            Numbered(variables.Value, target, "$value") = std::move(result);
    }
    return true;
}

}  // namespace dvn
