/*
 * Expands a pattern by copying its plain text and replacing the braced items with printed
 * arguments. An item is split into index, column width and style, and the argument's stored type
 * then picks how the style is applied. Numbers with a style, other than hexadecimal integers,
 * become strings of decimal digits, so that rounding, padding and grouping work on characters.
 * Malformed items or styles end in a `UsageError`.
 */
#include "engine/core/format.h"

#include <fmt/core.h>

#include <algorithm>
#include <cmath>

#include "engine/core/error.h"
#include "engine/core/text.h"

namespace engine {
namespace {

// Limits that hide binary noise: 0.1f widens to about 0.100000001490 but prints as 0.1.
constexpr int kFloatDigits = 7, kDoubleDigits = 15;

[[noreturn]] void Malformed(std::string_view pattern) { throw UsageError(fmt::format("bad format \"{}\"", pattern)); }

/// A number as its decimal digits on both sides of the point.
struct Decimal {
    // Must stay declared before `whole`, whose initializer reads it.
    bool negative = false;
    std::string whole, fraction;

    // `negative` counts as 0 or 1 and so cuts off the minus sign. The value is never negated,
    // which would overflow for the smallest integer.
    explicit Decimal(std::int64_t value) : negative(value < 0), whole(std::to_string(value).substr(negative)) {}

    // Takes the digits from scientific notation and places the point by the exponent. With 7
    // digits 1234.5 is "1.234500e+03", so `before` is 4 and the halves are "1234" and "500". For
    // 0.05 `before` is -1, which puts one zero in front and leaves `whole` empty.
    Decimal(double value, int significant) : negative(value < 0) {
        const std::string scientific = fmt::format("{:.{}e}", std::abs(value), significant - 1);
        std::string digits = scientific[0] + scientific.substr(2, significant - 1);
        const int before = *ParseInt(scientific.substr(scientific.find('e') + 1)) + 1;
        if (before < 0) digits.insert(0, -before, '0');
        if (before > significant) digits.append(before - significant, '0');
        whole = digits.substr(0, std::max(before, 0));
        fraction = digits.substr(whole.size());
    }

    /// Half away from zero, as numbers on screen are expected to round.
    void Round(std::size_t places) {
        // Read before the resize cuts that digit off. The carry then runs from the last kept digit
        // leftwards into `whole`: 9.96 to one place turns "9" and "9" into "0" and "0", and the
        // final insert makes it 10.0.
        bool carry = fraction.size() > places && fraction[places] >= '5';
        fraction.resize(places, '0');
        for (std::string* digits : {&fraction, &whole})
            for (auto digit = digits->rbegin(); carry && digit != digits->rend(); ++digit) {
                carry = *digit == '9';
                *digit = carry ? '0' : static_cast<char>(*digit + 1);
            }
        if (carry) whole.insert(0, "1");
    }

    std::string Print(std::size_t leastWhole, std::size_t leastPlaces, std::size_t mostPlaces, bool grouped) {
        Round(mostPlaces);
        // Strips both halves to their bare digits first, so the minimum lengths below decide which
        // zeros show.
        whole.erase(0, whole.find_first_not_of('0'));
        fraction.erase(fraction.find_last_not_of('0') + 1);
        // Tested after rounding, so -0.001 to two places prints "0.00" without a sign.
        const bool zero = whole.empty() && fraction.empty();
        if (whole.size() < leastWhole) whole.insert(0, leastWhole - whole.size(), '0');
        if (fraction.size() < leastPlaces) fraction.resize(leastPlaces, '0');
        // Works from the right, so earlier inserts don't shift later positions: 1234567 gets
        // commas at 4 and then 1.
        if (grouped)
            for (std::size_t at = whole.size(); at > 3;) whole.insert(at -= 3, ",");
        return (negative && !zero ? "-" : "") + whole + (fraction.empty() ? "" : ".") + fraction;
    }
};

// Tries the letter styles first and otherwise reads the style as a picture. `style` must not be
// empty, or `substr(1)` throws; both callers check that.
std::string Styled(Decimal number, std::string_view style) {
    const auto precision = ParseInt(style.substr(1));
    if (style.size() == 1 || (precision && *precision >= 0 && *precision < 100)) {
        const char letter = ToUpper(style)[0];
        if (letter == 'D') return number.Print(std::max(precision.value_or(1), 1), 0, 0, false);
        if (letter == 'F' || letter == 'N')
            return number.Print(1, precision.value_or(2), precision.value_or(2), letter == 'N');
    }

    const std::size_t first = style.find_first_of("#0."), last = style.find_last_of("#0");
    if (last == std::string_view::npos) Malformed(style);
    // For "$#,0.0# pts" the picture is "#,0.0#": at least one whole digit, one to two places,
    // grouped. 1234.5 becomes "$1,234.5 pts". Text around the picture is copied, and a minus sign
    // follows the leading text.
    const auto picture = style.substr(first, last + 1 - first);
    const auto whole = picture.substr(0, picture.find('.'));
    const auto places = picture.substr(std::min(whole.size() + 1, picture.size()));
    return std::string(style.substr(0, first))
        .append(
            number.Print(std::ranges::count(whole, '0'), places.rfind('0') + 1, places.size(), Contains(whole, ",")))
        .append(style.substr(last + 1));
}

std::string Integer(std::int64_t value, std::string_view style) {
    if (style.empty()) return std::to_string(value);
    if (style[0] != 'X' && style[0] != 'x') return Styled(Decimal(value), style);
    // Arguments arrive widened to 64 bits. A negative that fits 32 bits is cut back, so -1 prints
    // as FFFFFFFF and not as sixteen digits.
    const std::uint64_t bits = value < 0 && value >= INT32_MIN ? static_cast<std::uint32_t>(value) : value;
    const std::string digits = fmt::format("{:0{}x}", bits, std::clamp(ParseInt(style.substr(1)).value_or(1), 1, 99));
    return style[0] == 'X' ? ToUpper(digits) : digits;
}

std::string Real(double value, int significant, std::string_view style) {
    // Values that are not finite have no digits or exponent for `Decimal` to split, so they leave
    // here whatever the style.
    if (std::isnan(value)) return "NaN";
    if (std::isinf(value)) return value > 0 ? "Infinity" : "-Infinity";
    // The test for zero also catches negative zero, which would print as "-0".
    if (style.empty()) return value == 0 ? "0" : fmt::format("{:.{}G}", value, significant);
    return Styled(Decimal(value, significant), style);
}

struct Printer {
    std::string_view style;
    std::string operator()(bool value) const { return value ? "True" : "False"; }
    std::string operator()(std::int64_t value) const { return Integer(value, style); }
    std::string operator()(float value) const { return Real(value, kFloatDigits, style); }
    std::string operator()(double value) const { return Real(value, kDoubleDigits, style); }
    std::string operator()(std::string_view value) const { return std::string(value); }
    // Any style switches from the name to the number.
    std::string operator()(FormatArgument::Enumerator value) const {
        return style.empty() ? value.table->Name(value.value) : Integer(value.value, style);
    }
};

}  // namespace

std::string FormatList(std::string_view pattern, std::initializer_list<FormatArgument> arguments) {
    constexpr int kWidestColumn = 1000;
    std::string result;
    for (std::size_t at = 0; at < pattern.size(); ++at) {
        const char c = pattern[at];
        if (c != '{' && c != '}') {
            result += c;
            continue;
        }
        if (at + 1 < pattern.size() && pattern[at + 1] == c) {
            // Adds one brace and steps over its twin.
            result += pattern[at++];
            continue;
        }
        const std::size_t close = pattern.find('}', at);
        if (c == '}' || close == std::string_view::npos) Malformed(pattern);

        const auto item = pattern.substr(at + 1, close - at - 1);
        // Cut at the colon first, so the comma in "{0:#,0}" belongs to the style and is not taken
        // for a width.
        const auto head = item.substr(0, item.find(':'));
        const std::size_t comma = head.find(',');
        const auto index = ParseInt(head.substr(0, comma));
        const auto width = comma == std::string_view::npos ? 0 : ParseInt(head.substr(comma + 1));
        if (!index || *index < 0 || *index >= std::ssize(arguments)) Malformed(pattern);
        if (!width || *width < -kWidestColumn || *width > kWidestColumn) Malformed(pattern);

        const Printer printer{item.substr(std::min(head.size() + 1, item.size()))};
        const std::string text = std::visit(printer, arguments.begin()[*index].value);
        // A positive width aligns right and a negative one left: 42 in "{0,4}" gets two spaces in
        // front. Longer text is kept whole.
        const std::string padding(*width ? std::max(std::abs(*width) - CharacterCount(text), 0) : 0, ' ');
        result += *width > 0 ? padding + text : text + padding;
        at = close;
    }
    return result;
}

}  // namespace engine
