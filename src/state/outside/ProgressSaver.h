// Saves the player and the board in play, and then the cloud's copy. Saves nothing until the application
// binds its own; LocalProgressSaver is one without a cloud.
#pragma once

#include "engine/time/Task.h"

#include <string>

namespace Purrfold {

class ProgressSaver {
public:
    virtual ~ProgressSaver() = default;
    // Something changed: it is saved soon, and nobody waits for it.
    virtual void Ask() {}
    // A revision of -1 is the cloud's current one.
    virtual Task<> SaveAsync(std::string reason, int revision = -1, bool toCloud = true);
};

class LocalProgressSaver final : public ProgressSaver {
public:
    Task<> SaveAsync(std::string reason, int revision, bool toCloud) override;
};

} // namespace Purrfold
