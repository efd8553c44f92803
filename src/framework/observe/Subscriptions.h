// Following a named property of a saved state or board registry. The class that announces a property names
// it:
//
//     static constexpr PropertyName PowerProperty{"Power"};
//
//     Subscribe(player, *this, player.PowerProperty, [this](ISubscription&) { Refresh(); });
//     Trigger(player, player.PowerProperty); // after storing the value
//
// A subscriber has one callback per property of one announcing object; a second replaces it. Components are
// called before saved states. Everything is forgotten when the location changes.
#pragma once

#include "engine/scene/Component.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

namespace Purrfold {

// Made once for each property, so that a typing error does not compile.
class PropertyName {
public:
    explicit constexpr PropertyName(std::string_view text)
        : _text(text) {}
    constexpr std::string_view Text() const { return _text; }

private:
    std::string_view _text;
};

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

    void Add(const ISubscription& source, const Component& subscriber, PropertyName property,
             OnTrigger callback);
    void Add(const ISubscription& source, const StateSubscriber& subscriber, PropertyName property,
             OnTrigger callback);
    // Without a name: every property.
    void Remove(const ISubscription& source, const Mortal& subscriber,
                std::optional<PropertyName> property = {});
    void Remove(std::int64_t sourceId);
    void Trigger(const ISubscription& source, PropertyName property, ISubscription& passed);
    void Reset();

    std::int64_t NextId() { return ++_lastId; }

private:
    struct Inside;
    std::unique_ptr<Inside> _inside;
    std::int64_t _lastId = 0;
};

template <class Subscriber>
void Subscribe(const ISubscription& source, const Subscriber& subscriber, PropertyName property,
               Subscriptions::OnTrigger callback) {
    Service<Subscriptions>().Add(source, subscriber, property, std::move(callback));
}
inline void Unsubscribe(const ISubscription& source, const Mortal& subscriber,
                        std::optional<PropertyName> property = {}) {
    Service<Subscriptions>().Remove(source, subscriber, property);
}
inline void Trigger(ISubscription& source, PropertyName property) {
    Service<Subscriptions>().Trigger(source, property, source);
}
inline void Trigger(const ISubscription& source, PropertyName property, ISubscription& passed) {
    Service<Subscriptions>().Trigger(source, property, passed);
}

} // namespace Purrfold
