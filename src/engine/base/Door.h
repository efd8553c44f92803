// Leads to a screen of a higher floor, which puts its opener here when the game starts.
#pragma once

#include "engine/base/Log.h"

#include <functional>

namespace Purrfold {

template <class... Args> class Door {
public:
    template <class Opener> void operator=(Opener opener) { _opener = std::move(opener); }
    bool LeadsSomewhere() const { return bool(_opener); }
    void operator()(Args... args) const {
        if (_opener)
            _opener(args...);
        else
            LogInfo("[Doors] nobody has put a screen here yet");
    }

private:
    std::function<void(Args...)> _opener;
};

} // namespace Purrfold
