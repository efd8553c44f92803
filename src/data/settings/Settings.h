// The small tables that are read at start-up, each served by a provider of its own.
#pragma once

#include "framework/startup/GameService.h"

#include <stdexcept>

namespace Purrfold {

class ISettings : public IGameService {
public:
    // Nothing reads a table twice.
    virtual bool Update() { throw std::logic_error("Reserved."); }
};

// Reads its table once. A table that cannot be read leaves the provider not ready and throws to the caller.
template <class Interface> class SettingsProvider : public GameService<Interface> {
public:
    void Initialize() override {
        if (this->IsReady()) return;
        Load();
        this->SetReady();
    }

protected:
    // Begins with empty records: an earlier try may have broken off half way.
    virtual void Load() = 0;
};

} // namespace Purrfold
