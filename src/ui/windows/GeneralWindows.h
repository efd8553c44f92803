// The windows that every feature may open.
#pragma once

namespace Purrfold {

class WindowManager;

void RegisterGeneralWindows(WindowManager& windows);

} // namespace Purrfold
