/*
 * Demangles a type's name and cuts it down to its last part; a name that cannot be demangled is
 * cut as it stands.
 */
#include "engine/base/TypeName.h"

#include <cstdlib>
#include <cxxabi.h>
#include <memory>

namespace Purrfold {

std::string ShortTypeName(const char* mangledName) {
    int status = 0;
    const std::unique_ptr<char, decltype(&std::free)> readable(
        abi::__cxa_demangle(mangledName, nullptr, nullptr, &status), &std::free);
    std::string name = status == 0 ? readable.get() : mangledName;
    const auto templateArguments = name.find('<');
    // The search starts at the first '<', so "A::B<C::D>" gives "B<C::D>".
    const auto scope = name.rfind("::", templateArguments);
    return scope == std::string::npos ? name : name.substr(scope + 2);
}

std::string ShortTypeName(const std::type_info& type) {
    return ShortTypeName(type.name());
}

} // namespace Purrfold
