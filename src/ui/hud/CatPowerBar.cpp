#include "ui/hud/CatPowerBar.h"

#include "data/catalogue/EnemiesLoader.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"
#include "ui/hud/Counter.h"

namespace Purrfold {

void CatPowerBar::OnStarted() {
    for (const PropertyName property : {PlayerJState::CatPowerProperty, PlayerJState::CatPowerLevelProperty})
        Subscribe(Player(), *this, property, [this](ISubscription&) { Refresh(); });
    Refresh();
}

// Full at the last level.
void CatPowerBar::Refresh() {
    const auto& levels = CatPowerLoader::Instance();
    const int power = Player().CatPower(), level = Player().CatPowerLevel();
    const int lower = std::max(0, levels.CatPowerForLevel(level)), upper = levels.CatPowerForLevel(level + 1);
    Need<Counter>().SetFill(upper <= lower ? 1 : float(power - lower) / float(upper - lower));
}

} // namespace Purrfold
