// Below the player's cat power: how far the next level is.
#pragma once

#include "engine/base/Math.h"
#include "engine/scene/Component.h"

namespace Purrfold {

class TokenFlight;

// The player's power. Until he has been home it is that of the cats on their way there, as in their book.
int ShownCatPower();

class CatPowerBar final : public Component {
public:
    void OnStarted() override;

private:
    void Refresh();
    void Welcome(Vec2 place, int power);

    TokenFlight* _tokens = nullptr;
    Lifetime _arrivals;
};

} // namespace Purrfold
