// Following a named property of a saved state or board registry, such as "Power" or "Status.ALIVE".
//
//     Subscribe(player, *this, "Power", [this](ISubscription&) { Refresh(); });   // a component or a state
//     Trigger(player, "Power");                                                   // after storing the value
//
// A subscriber has one callback per property of one announcing object; a second replaces it. Components are
// called before saved states. Everything is forgotten when the location changes.
#pragma once

#include "engine/scene/Component.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

namespace Purrfold {

// Whose properties can be followed. Known by a running number: another object at the same address is
// another one. A copy is a new object that nobody follows.
class ISubscription {
public:
    ISubscription();
    ISubscription(const ISubscription&)
        : ISubscription() {}
    ISubscription& operator=(const ISubscription&) { return *this; }
    virtual ~ISubscription();
    std::int64_t SubscriptionId() const { return _id; }

private:
    std::int64_t _id;
};

// A saved state that follows others.
class StateSubscriber : public Mortal {
public:
    StateSubscriber() = default;
    StateSubscriber(const StateSubscriber&)
        : Mortal() {}
    StateSubscriber& operator=(const StateSubscriber&) { return *this; }
};

class Subscriptions {
public:
    using OnTrigger = std::function<void(ISubscription&)>;

    Subscriptions();
    ~Subscriptions();

    void Add(const ISubscription& source, const Component& subscriber, std::string_view propertyName,
             OnTrigger callback);
    void Add(const ISubscription& source, const StateSubscriber& subscriber, std::string_view propertyName,
             OnTrigger callback);
    // An empty name means every property.
    void Remove(const ISubscription& source, const Mortal& subscriber, std::string_view propertyName = {});
    void Remove(std::int64_t sourceId);
    void Trigger(const ISubscription& source, std::string_view propertyName, ISubscription& passed);
    void Reset();

    std::int64_t NextId() { return ++_lastId; }

private:
    struct Inside;
    std::unique_ptr<Inside> _inside;
    std::int64_t _lastId = 0;
};

template <class Subscriber>
void Subscribe(const ISubscription& source, const Subscriber& subscriber, std::string_view propertyName,
               Subscriptions::OnTrigger callback) {
    Service<Subscriptions>().Add(source, subscriber, propertyName, std::move(callback));
}
inline void Unsubscribe(const ISubscription& source, const Mortal& subscriber,
                        std::string_view propertyName = {}) {
    Service<Subscriptions>().Remove(source, subscriber, propertyName);
}
inline void Trigger(ISubscription& source, std::string_view propertyName) {
    Service<Subscriptions>().Trigger(source, propertyName, source);
}
inline void Trigger(const ISubscription& source, std::string_view propertyName, ISubscription& passed) {
    Service<Subscriptions>().Trigger(source, propertyName, passed);
}

} // namespace Purrfold
