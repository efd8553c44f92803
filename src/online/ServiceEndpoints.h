// Where the game's documents lie: settings, empty in the program as it is built.
#pragma once

#include <string>

namespace Purrfold::ServiceEndpoints {

inline constexpr const char* CURRENCY_SERVICE_RELATIVE_PATH = "currency/latest";

// $PURRFOLD_CDN, such as "https://docs.example/"; a release candidate asks $PURRFOLD_CDN_RC. Empty without
// one: then there is nothing to download.
std::string GetCDN();

} // namespace Purrfold::ServiceEndpoints
