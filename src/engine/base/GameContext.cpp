#include "engine/base/GameContext.h"

#include "engine/base/TypeName.h"

#include <atomic>
#include <stdexcept>

namespace Purrfold {

namespace {
// The one mutable static of the program: which context is being played.
GameContext* current = nullptr;

// All places are there from the start: other threads look for the log while services are still being added.
constexpr std::size_t mostServices = 4096;
} // namespace

GameContext::GameContext()
    : _slots(mostServices)
    , _previous(current) {
    current = this;
}

GameContext::~GameContext() {
    while (!_owned.empty()) {
        // Taken out first: a service may still ask for others while it ends.
        const auto last = std::move(_owned.back());
        _owned.pop_back();
    }
    current = _previous;
}

GameContext& GameContext::Current() {
    if (!current) throw std::logic_error("[GameContext] no game is running");
    return *current;
}

bool GameContext::HasCurrent() {
    return current != nullptr;
}

std::size_t GameContext::NextSlot() {
    static std::atomic<std::size_t> next{0};
    return next++;
}

void GameContext::Place(std::size_t slot, void* service) {
    if (slot >= _slots.size()) throw std::logic_error("[GameContext] there are too many services");
    _slots[slot] = service;
}

void GameContext::FailMissing(const char* type) {
    throw std::logic_error("[GameContext] no " + ShortTypeName(type) + " was bound");
}

} // namespace Purrfold
