#pragma once

#include "online/IOnlineService.h"
#include "online/RemoteAPIServiceBase.h"

#include <cstdint>

namespace Purrfold {

// Asks the backend for its time when the game starts and whenever it regains the focus.
class OnlineService : public GameService<IOnlineService>, private RemoteAPIServiceBase {
public:
    OnlineService();
    ~OnlineService() override;

    void Initialize() override; // ready after the first check, whatever its result
    Task<bool> CheckInternetConnection() override;
    bool IsOnline() const override { return _isOnline; }
    IObservable<bool>& IsOnlineChangesStream() override { return _isOnlineChangesStream; }
    Purrfold::ServerTime ServerTime() const override;
    bool HasServerTime() const override;
    IObservable<Purrfold::ServerTime>& UnixTimeMillisecondsStream() override { return _timeStream; }
    void Dispose();

protected:
    // Sends a ping past the backend and gives back what tells whether it was answered; none: there is nobody
    // to ask.
    virtual std::function<bool()> SendEcho();

private:
    Task<> Start();
    TaskSource<bool> Check();
    Task<> FinishPing(HttpCall ping, WallTime sent);
    Task<bool> AskElsewhere();
    void TakeServerTime(const HttpResponse& answer, WallTime sent);
    void SetOnline(bool online);
    void Decide(bool result);
    void Tick();

    bool _isOnline = false;
    bool _isStarting = false;
    bool _isDisposed = false;
    std::int64_t _offset = 0; // milliseconds from the device's clock to the server's
    struct Moment {
        WallTime wall;
        RealSeconds real;
    };
    std::optional<Moment> _told; // when a server did
    RealSeconds _askAgainAt{0};  // at the earliest
    Purrfold::ServerTime _lastStreamed;
    std::optional<TaskSource<bool>> _pending;
    ObservableImpl<bool> _isOnlineChangesStream;
    ObservableImpl<Purrfold::ServerTime> _timeStream;
    Connection _start, _ping, _limit, _focus, _frames;
};

} // namespace Purrfold
