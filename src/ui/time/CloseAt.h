// For a window that sells what is for sale only until a moment of the server's clock.
#pragma once

#include "framework/windows/Window.h"
#include "state/Clock.h"

namespace Purrfold {

inline void CloseAt(Window& window, ServerTime end) {
    if (!end.IsNever()) window.Life() += CallAt(end, [&window] { window.Close(); });
}

} // namespace Purrfold
