#pragma once

#include <functional>

#include "engine/engine.h"

namespace Kp {

class StringUtility {
public:
    static int LineCount(std::string_view text);
    /// False for an empty text and for one that starts with '0'.
    static bool ToBool(std::string_view text) { return !text.empty() && text.front() != '0'; }
    /// Whether it takes two bytes in Shift_JIS, and so two columns.
    static bool IsChar2Byte(char32_t character);
    static int GetByteCount(std::string_view text);
};

class ListUtility {
public:
    /// A left fold from the first item, which must exist.
    template <class T, class Operation>
    static T Calculate(const std::vector<T>& list, Operation operation) {
        const T& first = list.at(0);
        return std::accumulate(list.begin() + 1, list.end(), first, operation);
    }
    template <class T, class Add = std::plus<>>
    static T Sum(const std::vector<T>& list, Add add = {}) {
        return std::accumulate(list.begin(), list.end(), T{}, add);
    }
};

}  // namespace Kp

class StringFormula {
public:
    /// Evaluates prefix expressions such as "(+ 1 (* 2 3))". What does not come to a finite number gives 0.
    static float CalculateString(std::string_view formula);
    /// An unknown operator always gives 0.
    static std::function<float(float, float)> GetOperationMethod(std::string_view operation);
};

class EnumExtensions {
public:
    template <class E, class Flag>
    static constexpr bool HasFlag(E value, Flag flag) {
        static_assert(std::is_same_v<E, Flag>, "flag の型が、現在のインスタンスの型と異なっています。");
        const auto bits = static_cast<std::uint64_t>(flag);
        return (static_cast<std::uint64_t>(value) & bits) == bits;
    }
};
