/*
 * Shows the player's cat power as a bar, a text and a level number, and draws them anew when the
 * power or its level changes.
 */
#include "screens/cats/CatPowerBar.h"

#include "data/catalogue/EnemiesLoader.h"
#include "engine/scene/Object.h"
#include "engine/ui/Label.h"
#include "engine/ui/Slider.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"

namespace Purrfold {

void CatPowerBar::OnStarted() {
    for (const PropertyName property : {PlayerJState::CatPowerProperty, PlayerJState::CatPowerLevelProperty})
        Subscribe(Player(), *this, property, [this](ISubscription&) { Refresh(); });
    Refresh();
}

void CatPowerBar::Refresh() {
    const auto& levels = CatPowerLoader::Instance();
    const int power = Player().CatPower(), level = Player().CatPowerLevel();
    // With bounds of 100 and 250, a power of 160 fills 60 / 150 = 0.4 and reads 160/250. When the
    // next bound isn't higher, the bar is full and the power stands alone, which also avoids
    // dividing by zero.
    const int lower = std::max(0, levels.CatPowerForLevel(level)), upper = levels.CatPowerForLevel(level + 1);
    Need<ProgressBar>().SetValue(upper <= lower ? 1 : float(power - lower) / float(upper - lower));
    Owner().NeedChild("Text").Need<Label>().SetText(
        upper <= lower ? std::to_string(power) : std::to_string(power) + "/" + std::to_string(upper));
    Owner().NeedChild("CatPowerLevel/Text").Need<Label>().SetText(std::to_string(level));
}

} // namespace Purrfold
