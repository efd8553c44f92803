// Fingerprints of data, and Base64.
#pragma once

#include "engine/base/Result.h"

#include <string>
#include <string_view>

namespace Purrfold {

// Lower-case hexadecimal digits.
std::string Md5(std::string_view data);
std::string Sha256(std::string_view data);

std::string ToBase64(std::string_view data);
Result<std::string> FromBase64(std::string_view text);

} // namespace Purrfold
