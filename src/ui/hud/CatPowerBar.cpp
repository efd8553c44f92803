/*
 * Shows how much of the way from the present cat power level to the next is done, and sends tokens
 * to the counter from the place where a new cat appears. The bar is filled at the start and again
 * whenever the player's power or level changes. It sits on the same object as the Counter and
 * StateCounter, which it uses.
 */
#include "ui/hud/CatPowerBar.h"

#include "agents/WorldAgents.h"
#include "board/view/BoardEffects.h"
#include "board/view/BoardSpace.h"
#include "data/catalogue/CatLoader.h"
#include "data/catalogue/EnemiesLoader.h"
#include "engine/draw/WorldCamera.h"
#include "state/board/LevelJState.h"
#include "state/debts/Debts.h"
#include "state/outside/Location.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"
#include "ui/hud/Counter.h"
#include "ui/hud/StateCounter.h"
#include "ui/hud/TokenFlight.h"

namespace Purrfold {

int ShownCatPower() {
    const LevelJState* home = Service<Location>().LevelState;
    // The owed cats count only on the map, and only while home was never initialized; otherwise
    // the player's own power holds.
    if (!home || !Service<Location>().IsMap() || home->EverInitialized) return Player().CatPower();
    int power = 0;
    for (const CatData* cat : CatsOwedAtHome(*home))
        power += cat->CatPower;
    return power;
}

void CatPowerBar::OnStarted() {
    for (const PropertyName property : {PlayerJState::CatPowerProperty, PlayerJState::CatPowerLevelProperty})
        Subscribe(Player(), *this, property, [this](ISubscription&) { Refresh(); });
    Refresh();

    WorldAgents* agents = WorldAgents::Find();
    if (!agents) return;
    _tokens = &Need<StateCounter>().ExpectTokens();
    Life() += agents->cats.CatAdded.Connect([this](const Cat& cat, WithEffect) {
        // Place and power are copied, as the cat itself may be gone after the wait. _arrivals
        // keeps the wait, so it can't outlive the bar.
        _arrivals += Service<Scheduler>().After(GameSeconds{0.6},
                                                [this, place = cat.Place(), power = cat.data.CatPower] {
                                                    Welcome(FromSaved(place.x, place.y), power);
                                                });
    });
}

// A new cat brings its power.
void CatPowerBar::Welcome(Vec2 place, int power) {
    const WorldCamera* camera = Service<WorldView>().MainCamera();
    // Tokens fly only while the counter still expects some.
    if (camera && HasRichEffects() && _tokens->OnTheWay() > 0)
        _tokens->Fly(camera->WorldToScreen(place), power);
}

// Full at the last level.
void CatPowerBar::Refresh() {
    const auto& levels = CatPowerLoader::Instance();
    const int power = ShownCatPower(), level = levels.CalcLevel(power);
    const int lower = std::max(0, levels.CatPowerForLevel(level)), upper = levels.CatPowerForLevel(level + 1);
    // With levels at 10 and 30, a power of 15 gives 5 / 20, a quarter. Where no higher threshold
    // follows, the division is avoided.
    Need<Counter>().SetFill(upper <= lower ? 1 : float(power - lower) / float(upper - lower));
}

} // namespace Purrfold
