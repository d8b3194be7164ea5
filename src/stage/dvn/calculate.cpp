/*
 * Evaluates the small formulas and conditions of scripts. CalculateString tries its operands as
 * numbers first and as vectors second. DecisionString cuts a line at "||" and passes each group to
 * AllHold, which checks its comparisons in threes through Compare.
 */
#include "stage/dvn/calculate.h"

#include "stage/dvn/utility.h"

namespace dvn::Calculate {
namespace {

float Arithmetic(float left, std::string_view op, float right) {
    if (op == "+") return left + right;
    if (op == "-") return left - right;
    if (op == "*") return left * right;
    if (op == "/") return left / right;
    if (op == "%") return std::fmod(left, right);
    return 0;
}

// Vectors can just be added and subtracted; another operator or an unreadable operand gives the
// zero vector.
Vec3 VectorArithmetic(std::string_view left, std::string_view op, std::string_view right) {
    if (op != "+" && op != "-") return Vec3(0);
    try {
        const Vec3 a = Utility::Convert(Vec3(0), left), b = Utility::Convert(Vec3(0), right);
        return op == "+" ? a + b : a - b;
    } catch (const ScriptError&) {
        return Vec3(0);
    }
}

bool Compare(std::string_view left, std::string_view op, std::string_view right) {
    const auto a = engine::ParseFloat(left), b = engine::ParseFloat(right);
    // Two numbers compare by value, so "1.0" equals "1"; otherwise equality compares the text and
    // the ordering operators give false.
    const bool numbers = a && b;
    if (op == "==") return numbers ? *a == *b : left == right;
    if (op == "!=") return numbers ? *a != *b : left != right;
    if (!numbers) return false;
    return (op == "<" && *a < *b) || (op == "<=" && *a <= *b) || (op == ">" && *a > *b) || (op == ">=" && *a >= *b);
}

// Field 0 is the line's word, or the empty field that follows "||".
bool AllHold(const Words& group) {
    // A group without a single comparison counts as false, so a bare "#if" does not hold.
    bool seen = false;
    for (int at = 1; at + 1 < group.size();) {
        if (group[at] == "&&") {
            ++at;
            continue;
        }
        if (at + 2 >= group.size() || !Compare(group[at], group[at + 1], group[at + 2])) return false;
        seen = true;
        at += 3;
    }
    return seen;
}

}  // namespace

std::string CalculateString(const Words& fields) {
    // There is no chaining: "1 + 2" is calculated, but "1 + 2 + 3" has five fields and gives 1.
    if (fields.size() != 3) return fields.TextOrEmpty(0);
    const auto left = engine::ParseFloat(fields[0]), right = engine::ParseFloat(fields[2]);
    if (left && right) return engine::ToString(Arithmetic(*left, fields[1], *right));
    return Utility::VectorText(VectorArithmetic(fields[0], fields[1], fields[2]));
}

bool DecisionString(std::string_view line) {
    for (;;) {
        const auto end = line.find("||");
        if (AllHold(Words::Split(line.substr(0, end)))) return true;
        if (end == std::string_view::npos) return false;
        // What remains starts just after the bars, so in "#if a == 1 || b == 2" the second group
        // opens with an empty field where the first has "#if".
        line.remove_prefix(end + 2);
    }
}

}  // namespace dvn::Calculate
