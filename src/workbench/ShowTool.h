// Opens a window of the workbench: it waits for none of the game's and lies above them.
#pragma once

#include "framework/windows/WindowManager.h"

namespace Purrfold {

template <class W> W* ShowTool(typename W::Args args = {}) {
    constexpr int aboveTheGame = 4000;
    auto& windows = Service<IWindowManager>();
    ShowOptions options;
    options.group = "workbench";
    W* window = windows.Show<W>(std::move(args), options);
    if (window) window->OwnCanvas().SetSortingOrder(aboveTheGame + int(windows.GetWindows().size()));
    return window;
}

} // namespace Purrfold
