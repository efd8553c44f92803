// A service that needs some work before it can serve.
#pragma once

#include "framework/observe/Observable.h"

#include <string>

namespace Purrfold {

class IGameService {
public:
    virtual ~IGameService() = default;
    // Begins the work; it may end inside the call or later.
    virtual void Initialize() = 0;
    virtual bool IsReady() const = 0;
    // One `true` to those who listen at that moment, then the end of the stream.
    virtual IObservable<bool>& IsReadyChangesStream() = 0;
    // The reason, when the service can't become ready.
    virtual IObservable<std::string>& FailedStream() = 0;
};

// The ready flag and streams that all services share.
template <class Interface = IGameService> class GameService : public Interface {
public:
    bool IsReady() const override { return _isReady; }
    IObservable<bool>& IsReadyChangesStream() override { return _isReadyChangesStream; }
    IObservable<std::string>& FailedStream() override { return _failedStream; }

protected:
    void SetReady() {
        if (std::exchange(_isReady, true)) return;
        _isReadyChangesStream.OnNext(true);
        _isReadyChangesStream.OnCompleted();
    }
    void SetFailed(const std::string& reason) { _failedStream.OnNext(reason); }

private:
    bool _isReady = false;
    ObservableImpl<bool> _isReadyChangesStream;
    ObservableImpl<std::string> _failedStream;
};

} // namespace Purrfold
