#pragma once

#include "stage/dvn/words.h"

/// The expressions of assignments and conditions. Malformed ones give a fallback, never an error.
namespace dvn::Calculate {

/// One operand, or two numbers or vectors around an operator. Any other count gives the first field.
std::string CalculateString(const Words& fields);
inline std::string CalculateString(std::string_view formula) { return CalculateString(Words::Split(formula, " ")); }

/// The condition of a whole "#if" or "#elif" line: comparisons joined by "&&", in groups apart by "||".
bool DecisionString(std::string_view line);

}  // namespace dvn::Calculate
