/*
 * Moves an agent's behaviour on by each frame's time and keeps its speech bubbles from following
 * too closely.
 */
#include "agents/Agent.h"

#include "state/Clock.h"

namespace Purrfold {

void Agent::Live(float seconds) {
    isWalking = false;
    if (isHidden) return;
    constexpr float hurry = 2;
    const bool isHurried = hurriesFor > 0;
    // Runs down in real seconds, not doubled ones: 3 seconds of hurry give 6 of behaviour.
    if (isHurried) hurriesFor -= seconds;
    behavior.Update(*this, isHurried ? seconds * hurry : seconds);
}

void Agent::Say(std::string key, Urgency urgency) {
    constexpr std::int64_t cooldown = 10, forcedCooldown = 1;
    const std::int64_t now = NowSeconds(), pause = urgency == Urgency::Forced ? forcedCooldown : cooldown;
    if (isHidden || now < _lastMessageTimestamp + pause) return;
    _lastMessageTimestamp = now;
    // The higher count marks a new bubble even when the key is the same.
    _speech = {std::move(key), _speech.count + 1};
}

} // namespace Purrfold
