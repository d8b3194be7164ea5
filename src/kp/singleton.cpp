/*
 * Turns a C++ type into the dotted name given to a singleton's new node.
 */
#include "kp/singleton.h"

#include <cxxabi.h>

namespace Kp {

std::string detail::DottedName(const std::type_info& type) {
    // `__cxa_demangle` allocates with malloc, hence the `free`; on failure it gives null and the
    // raw name serves instead.
    const std::unique_ptr<char, void (*)(void*)> name(abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr),
                                                      std::free);
    return engine::Replace(name ? name.get() : type.name(), "::", ".");
}

}  // namespace Kp
