/*
 * Evaluates bracketed prefix formulas and measures text in lines and in single or double columns.
 * `CalculateString` gives the text to a `FormulaReader`, which consumes it from the front:
 * `ReadBracket` gathers operands, calls itself for inner brackets and folds the values with the
 * function from `GetOperationMethod`. A failure travels up as an empty optional and becomes 0 at
 * the top.
 */
#include "kp/text_utility.h"

namespace {

/// Reads "(op operand ...)" from left to right, so that an inner result is an operand whatever its sign.
class FormulaReader {
public:
    explicit FormulaReader(std::string_view text) : rest_(engine::Trim(text)) {}

    // Text without a bracket is read as a plain number. Anything left after the outer bracket is a
    // failure, as in "(+ 1 2) 3".
    std::optional<float> ReadAll() {
        if (!rest_.starts_with('(')) return engine::ParseFloat(rest_);
        const auto value = ReadBracket(0);
        return rest_.empty() ? value : std::nullopt;
    }

private:
    // Bounds the recursion, so that deeply nested text fails instead of exhausting the stack.
    static constexpr int kMaxDepth = 256;
    static constexpr std::string_view kOperators = "+-*/";

    bool AtOperator() const { return !rest_.empty() && kOperators.find(rest_.front()) != std::string_view::npos; }

    // Takes what is left if `count` is larger, so `npos` from a search means the whole rest.
    std::string_view Take(std::size_t count) {
        const auto taken = rest_.substr(0, count);
        rest_.remove_prefix(taken.size());
        return taken;
    }

    // Expects `rest_` to start with '(' and consumes up to the matching ')'. "(- 10 (* 2 3) 1)"
    // collects 10, 6 and 1, and folds them to 3.
    std::optional<float> ReadBracket(int depth) {
        Take(1);
        if (depth > kMaxDepth || !AtOperator()) return std::nullopt;
        const auto operation = StringFormula::GetOperationMethod(Take(1));
        std::vector<float> operands;
        // Only the operands up to the next operator count.
        bool counting = true;
        while (!rest_.starts_with(')')) {
            std::optional<float> operand;
            if (rest_.starts_with('(')) {
                operand = ReadBracket(depth + 1);
                if (!operand) return std::nullopt;
            } else if (AtOperator() || rest_.starts_with(' ')) {
                // A sign is an operator here too: "(+ 5 -2)" stops counting at '-' and gives 5.
                // Later operands are still read, to find the closing bracket.
                if (Take(1) != " ") counting = false;
            } else {
                const auto digits = Take(rest_.find_first_not_of("0123456789."));
                // Reached by an unexpected character and by the end of the text, which is how a
                // missing ')' ends the loop.
                if (digits.empty()) return std::nullopt;
                operand = engine::ParseFloat(digits);
            }
            if (operand && counting) operands.push_back(*operand);
        }
        Take(1);
        // `Calculate` needs a first item, so "(+)" is answered here.
        if (operands.empty()) return 0.f;
        // Every result is rounded to the digits that its text has; one that is not finite does not read back.
        return engine::ParseFloat(engine::ToString(Kp::ListUtility::Calculate(operands, operation)));
    }

    std::string_view rest_;
};

}  // namespace

float StringFormula::CalculateString(std::string_view formula) { return FormulaReader(formula).ReadAll().value_or(0); }

std::function<float(float, float)> StringFormula::GetOperationMethod(std::string_view operation) {
    if (operation == "+") return std::plus<float>();
    if (operation == "-") return std::minus<float>();
    if (operation == "*") return std::multiplies<float>();
    if (operation == "/") return std::divides<float>();
    return [](float, float) { return 0.f; };
}

namespace Kp {

// An empty text is one line, and a final line break opens another: "a\n" gives 2.
int StringUtility::LineCount(std::string_view text) { return static_cast<int>(std::ranges::count(text, '\n')) + 1; }

bool StringUtility::IsChar2Byte(char32_t character) {
    const bool halfWidthKana = character >= 0xFF61 && character <= 0xFF9F;
    return character > 0x80 && !halfWidthKana && !(character >= 0xF8F0 && character <= 0xF8F3);
}

// Goes by code points, not UTF-8 bytes: "a" followed by one kanji gives 1 + 2 = 3.
int StringUtility::GetByteCount(std::string_view text) {
    int count = 0;
    for (const char32_t character : engine::ToUtf32(text)) count += IsChar2Byte(character) ? 2 : 1;
    return count;
}

}  // namespace Kp
