#include "engine/platform/DisplayEnd.h"

#include <cstdlib>
#include <dlfcn.h>

namespace Purrfold {

namespace {

void (*end)() = nullptr; // the display's library hands nothing of ours on

int End(void* /*display*/) {
    end();
    std::_Exit(EXIT_FAILURE);
}

} // namespace

void WhenDisplayEnds(void (*endProgram)()) {
    // Looked up, not linked: a machine without this library has another kind of display.
    void* library = ::dlopen("libX11.so.6", RTLD_NOW);
    if (!library) return;
    using Handler = int (*)(void*);
    using SetHandler = Handler (*)(Handler);
    const auto set = reinterpret_cast<SetHandler>(::dlsym(library, "XSetIOErrorHandler"));
    if (!set) return;
    end = endProgram;
    set(End);
}

} // namespace Purrfold
