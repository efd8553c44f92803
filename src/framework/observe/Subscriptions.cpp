/*
 * Keeps the callbacks in nested maps, from the source's number to the property's name to its
 * followers. Add fills them, Trigger calls a copy of the matching followers, and a source that is
 * destroyed takes its own entry out. Sources draw their numbers from this service, so it must
 * exist before the first of them is made.
 */
#include "framework/observe/Subscriptions.h"

#include "engine/base/GameContext.h"

#include <unordered_map>

namespace Purrfold {

namespace {

struct Follower {
    Ref<const Mortal> who;
    Subscriptions::OnTrigger callback;
};

// Kept apart so that Trigger can call components first, whatever the order of subscribing.
struct Followers {
    std::vector<Follower> components, states;
};

using Properties = std::unordered_map<std::string, Followers>;

void Erase(std::vector<Follower>& followers, const Mortal& who) {
    // Also sweeps out followers that no longer exist, as nothing else announces their end here.
    std::erase_if(followers, [&](const Follower& f) { return !f.who || f.who == &who; });
}

void Put(std::vector<Follower>& followers, const Mortal& who, Subscriptions::OnTrigger callback) {
    // Removing the old callback first keeps one per subscriber; the new one goes to the back of
    // the order.
    Erase(followers, who);
    followers.push_back({who, std::move(callback)});
}

} // namespace

struct Subscriptions::Inside {
    std::unordered_map<std::int64_t, Properties> sources;
};

Subscriptions::Subscriptions()
    : _inside(std::make_unique<Inside>()) {}
// Defined here because the unique_ptr can delete Inside only where that type is complete.
Subscriptions::~Subscriptions() = default;

void Subscriptions::Add(const ISubscription& source, const Component& subscriber, PropertyName property,
                        OnTrigger callback) {
    auto& followers = _inside->sources[source.SubscriptionId()][std::string(property.Text())];
    Put(followers.components, subscriber, std::move(callback));
}

void Subscriptions::Add(const ISubscription& source, const StateSubscriber& subscriber, PropertyName property,
                        OnTrigger callback) {
    auto& followers = _inside->sources[source.SubscriptionId()][std::string(property.Text())];
    Put(followers.states, subscriber, std::move(callback));
}

void Subscriptions::Remove(const ISubscription& source, const Mortal& subscriber,
                           std::optional<PropertyName> property) {
    const auto found = _inside->sources.find(source.SubscriptionId());
    if (found == _inside->sources.end()) return;
    for (auto& [name, followers] : found->second) {
        if (property && name != property->Text()) continue;
        Erase(followers.components, subscriber);
        Erase(followers.states, subscriber);
    }
}

void Subscriptions::Remove(std::int64_t sourceId) {
    _inside->sources.erase(sourceId);
}

// Followers are looked up under source, but their callbacks receive passed, which may be a
// different object.
void Subscriptions::Trigger(const ISubscription& source, PropertyName property, ISubscription& passed) {
    const auto properties = _inside->sources.find(source.SubscriptionId());
    if (properties == _inside->sources.end()) return;
    const auto found = properties->second.find(std::string(property.Text()));
    if (found == properties->second.end()) return;
    // Copied: a callback may subscribe or unsubscribe, or end the source.
    const Followers followers = found->second;
    // Guarded: a view that stumbles must not break off the rule that changed the state.
    for (const auto* group : {&followers.components, &followers.states})
        for (const Follower& follower : *group)
            if (follower.who && follower.callback) Guard("Subscriptions", [&] { follower.callback(passed); });
}

void Subscriptions::Reset() {
    // The running number is not set back, so sources made later cannot share one with those still
    // alive.
    _inside->sources.clear();
}

ISubscription::ISubscription()
    : _id(Service<Subscriptions>().NextId()) {}
ISubscription::~ISubscription() {
    // A source may outlive the context or the service; then there is no entry left to remove.
    if (!GameContext::HasCurrent()) return;
    if (auto* subscriptions = GameContext::Current().Find<Subscriptions>()) subscriptions->Remove(_id);
}

} // namespace Purrfold
