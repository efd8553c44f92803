// Signed texts: whoever holds the private key signs, everybody who has the public one can tell.
#pragma once

#include "engine/base/Result.h"

#include <string>
#include <string_view>

namespace Purrfold {

struct SigningKeys {
    std::string privateKey, publicKey; // PEM texts
};

SigningKeys MakeSigningKeys();
// In Base64. Fails when the key makes no sense.
Result<std::string> Sign(std::string_view text, std::string_view privateKey);
bool IsSignedBy(std::string_view publicKey, std::string_view text, std::string_view signature);

} // namespace Purrfold
