// Everything that flashes up over the board and is gone again: bursts, rings, numbers, money on its way.
#pragma once

#include "data/formats/MoneyName.h"
#include "engine/base/Signal.h"
#include "engine/draw/ParticleView.h"
#include "engine/scene/Object.h"

#include <map>
#include <string>

namespace Purrfold {

// Where flying goods go on the screen, in frame points: the interface says so while it shows a counter for
// them, and carries the money itself.
struct RewardGoals {
    Signal<MoneyName, Vec2, int> moneySetsOut; // from there, so much
    Vec2 points{-1, -1};                       // none: they rise and fade
};

// False on a device that can hardly keep up: what only decorates is left out.
bool HasRichEffects();

class BoardEffects {
public:
    explicit BoardEffects(Object& parent)
        : _parent(parent) {}

    // An effect of `content/Effects`, over the item that stands there.
    ParticleView& Burst(const std::string& effect, Vec2 place, float scale = 1);
    void GlowBelow(Object& item); // it has just come
    void Whirl(Vec2 place);       // of a cloud that opens
    void Ring(Vec2 place, Color color, float size, float delay = 0);
    void Flash(Vec2 place, Color color, float size);
    void Score(Vec2 place, const std::string& text, Color color, float delay = 0);
    void Money(Vec2 place, MoneyName name, int amount);
    // A light that brings something from one place to another.
    void Spark(Vec2 from, Vec2 to, float seconds, Color color, std::function<void()> onArrival = {});

private:
    Object& Make(Vec2 place, std::string_view sprite, Color color, int order);

    Object& _parent;
    std::map<std::string, ParticleSettings> _settings;
};

} // namespace Purrfold
