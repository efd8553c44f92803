// The things that live on a board have identifiers, drawn from one counter of the player, and point at each
// other by them. Each board keeps each kind by identifier.
#pragma once

#include "engine/base/GameContext.h"
#include "framework/observe/EntityDictionary.h"

#include <cstdint>
#include <memory>

namespace Purrfold {

// What a state does when it is dropped from the game. Whoever drops it calls this; collections never do.
struct IStateRemoveable {
    virtual ~IStateRemoveable() = default;
    virtual void ProceedRemove() = 0;
};

struct IFactoryState : IStateRemoveable {
    std::int64_t ID = 0; // 0: not registered
    bool IsRegistered() const { return ID != 0; }
};

template <class T> using StateFactoryCollection = EntityDictionary<std::int64_t, std::shared_ptr<T>>;

namespace StateFactory {

std::int64_t DrawId();
void ReportClash(std::int64_t id);

// Gives the state the next free identifier and adds it to its board. A state that was registered before gets
// another one.
template <class T>
std::int64_t RegisterState(std::shared_ptr<T> state, StateFactoryCollection<T>& collection) {
    // Identifiers above the player's counter: the player's file is older than the board's.
    while (collection.Contains(state->ID = DrawId()))
        ReportClash(state->ID);
    const std::int64_t id = state->ID;
    collection.Add(id, std::move(state));
    return id;
}

} // namespace StateFactory

// The collection of the board in play that holds this kind; none while there is no board.
template <class T> StateFactoryCollection<T>* OnScreen();
template <> StateFactoryCollection<struct ItemState>* OnScreen();
template <> StateFactoryCollection<struct CatState>* OnScreen();
template <> StateFactoryCollection<struct EnemyState>* OnScreen();
template <> StateFactoryCollection<struct AutomergerState>* OnScreen();
template <> StateFactoryCollection<struct CatHouseState>* OnScreen();

// Takes a state off the board in play, if it is there.
template <class T> void RemoveFromBoard(const T& state) {
    if (auto* all = OnScreen<T>()) all->Remove(state.ID);
}

// A saved pointer: the identifier is in the file, the thing is found on the board in play.
template <class T> class StateLink {
public:
    StateLink() = default;

    std::int64_t Id() const { return _id; }
    // Looks again at each asking until it finds something.
    const std::shared_ptr<T>& Get() const {
        if (!_remembered && _id != 0)
            if (const auto* all = OnScreen<T>())
                if (const auto* found = all->Find(_id)) _remembered = *found;
        return _remembered;
    }
    void Set(std::shared_ptr<T> state) {
        _id = state ? state->ID : 0;
        _remembered = std::move(state);
    }
    // In a save it is a number, under the holder's name for it.
    template <class Archive> void Field(Archive& a, std::string_view name) {
        a(name, _id);
        if constexpr (Archive::IsReading) _remembered = nullptr;
    }

private:
    std::int64_t _id = 0;
    mutable std::shared_ptr<T> _remembered;
};

} // namespace Purrfold
