// The game's one clock, and whether the backend can be reached.
#pragma once

#include "engine/time/ServerTime.h"
#include "engine/time/Task.h"
#include "framework/startup/GameService.h"

namespace Purrfold {

class IOnlineService : public IGameService {
public:
    // Whether the backend or, failing it, the internet answers. Those who ask while a check runs share its
    // result. An error before the service is ready.
    virtual Task<bool> CheckInternetConnection() = 0;
    virtual bool IsOnline() const = 0;
    virtual IObservable<bool>& IsOnlineChangesStream() = 0; // changes only

    // The device's clock until the server told its time.
    virtual Purrfold::ServerTime ServerTime() const = 0;
    virtual bool HasServerTime() const = 0; // the clock inside the program is none
    // Once a frame at most, and only when the time has changed.
    virtual IObservable<Purrfold::ServerTime>& UnixTimeMillisecondsStream() = 0;
};

} // namespace Purrfold
