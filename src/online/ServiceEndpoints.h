// Where what the makers publish for all players lies: rates, content. Empty without a setting.
#pragma once

#include <string>

namespace Purrfold::ServiceEndpoints {

inline constexpr const char* CURRENCY_SERVICE_RELATIVE_PATH = "currency/latest";

// Ends with "/". $PURRFOLD_CDN_RC for versions that are still tried out ("2.1.0-RC3"), $PURRFOLD_CDN for the
// others.
std::string GetCDN();
std::string GetCDN(std::string version);

} // namespace Purrfold::ServiceEndpoints
