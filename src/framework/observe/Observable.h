// Push streams: a subject that sends values and one final completion to those who listen at that moment.
// Nothing is repeated for latecomers, so owners pair each stream with a flag that is read first.
#pragma once

#include "engine/base/Connection.h"

#include <functional>
#include <memory>
#include <stdexcept>
#include <vector>

namespace Purrfold {

template <class T> struct ObserverImpl {
    std::function<void(const T&)> onNext; // required
    std::function<void()> onCompleted;
};

// What a subject shows to the outside.
template <class T> class IObservable {
public:
    virtual ~IObservable() = default;
    // A stream that has ended gives back a connection that is cut already and calls nobody.
    virtual Connection Subscribe(ObserverImpl<T> observer) = 0;
    Connection Subscribe(std::function<void(const T&)> onNext) {
        return Subscribe(ObserverImpl<T>{std::move(onNext), nullptr});
    }
};

template <class T> class ObservableImpl final : public IObservable<T> {
public:
    using IObservable<T>::Subscribe;

    Connection Subscribe(ObserverImpl<T> observer) override {
        if (!observer.onNext)
            throw std::invalid_argument("[ObservableImpl] an observer needs a next-value callback");
        if (_isStopped || _isDisposed) return {};
        auto subscription = std::make_shared<Subscription>(std::move(observer));
        _observers.push_back(subscription);
        return Connection(std::move(subscription));
    }
    // An observer that throws ends the push; the error reaches the caller.
    void OnNext(const T& value) {
        if (_isStopped || _isDisposed) return;
        std::erase_if(_observers, [](const auto& o) { return !o->IsConnected(); });
        const auto snapshot = _observers;
        for (const auto& observer : snapshot)
            if (observer->IsConnected()) observer->callbacks.onNext(value);
    }
    void OnCompleted() {
        if (_isStopped || _isDisposed) return;
        _isStopped = true;
        for (const auto& observer : std::exchange(_observers, {}))
            if (observer->IsConnected() && observer->callbacks.onCompleted) observer->callbacks.onCompleted();
    }
    bool HasObservers() const {
        return std::any_of(_observers.begin(), _observers.end(),
                           [](const auto& o) { return o->IsConnected(); });
    }
    // Ends the stream without a word.
    void Dispose() {
        _isDisposed = true;
        _observers.clear();
    }

private:
    struct Subscription final : Link {
        explicit Subscription(ObserverImpl<T> o)
            : callbacks(std::move(o)) {}
        const ObserverImpl<T> callbacks;
    };

    std::vector<std::shared_ptr<Subscription>> _observers;
    bool _isStopped = false;
    bool _isDisposed = false;
};

} // namespace Purrfold
