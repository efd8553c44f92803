// Carries what the board gives to a counter, in a few tokens with the counter's own picture. Until they have
// landed the counter leaves out what they bring.
#pragma once

#include "engine/base/Math.h"
#include "engine/base/Signal.h"
#include "engine/scene/Component.h"

namespace Purrfold {

class TokenFlight final : public Component {
public:
    // Given, but its tokens have not set out yet. If they never do, `missed` tells.
    void Await(int amount, GameSeconds patience);
    void Fly(Vec2 from, int amount); // from a point of the frame
    int OnTheWay() const { return _awaited + _inFlight; }

    Signal<> landed;
    Signal<int> missed;

private:
    void Launch(Vec2 from, int place, int share);
    void Land(int share);

    int _awaited = 0, _inFlight = 0;
    Connection _givingUp;
};

} // namespace Purrfold
