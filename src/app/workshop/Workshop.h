// A meadow to try things on: a cat that walks where one clicks, texts in every language, and windows and
// overlays to open. `purrfold --workshop`
#pragma once

namespace Purrfold {

void OpenWorkshop();

} // namespace Purrfold
