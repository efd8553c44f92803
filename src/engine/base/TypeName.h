// Readable names of types, for log prefixes and error texts.
#pragma once

#include <string>
#include <typeinfo>

namespace Purrfold {

// "Purrfold::Board::Grid" reads "Grid".
std::string ShortTypeName(const std::type_info& type);
std::string ShortTypeName(const char* mangledName);

} // namespace Purrfold
