#pragma once

#include "cloud/models/PersistManager.h"
#include "framework/startup/GameService.h"

namespace Purrfold {

class PFDatabase;

// Brings the backend in: models are restored from there when the player logs in, and saved there, too.
class DataKeeper final : public GameService<IGameService> {
public:
    void Initialize() override;

private:
    Task<> Start();
    Connection _start, _restoring;
    Lifetime _life;
};

} // namespace Purrfold
