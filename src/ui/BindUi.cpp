#include "ui/BindUi.h"

#include "data/rewards/BoostersLoader.h"
#include "engine/draw/Sprites.h"
#include "engine/templates/ComponentRegistry.h"
#include "ui/UIManager.h"
#include "ui/hud/HudButtons.h"
#include "ui/stuff/StuffCard.h"
#include "ui/stuff/StuffInfo.h"
#include "ui/stuff/StuffRow.h"
#include "ui/time/CountDown.h"
#include "ui/time/Progress.h"
#include "ui/windows/CommonWindow.h"

namespace Purrfold {

namespace {
BoosterViews::View ViewOf(const char* sprite) {
    const Sprite* picture = &Service<Sprites>().Get(sprite);
    return {picture, picture};
}
} // namespace

void AddUiComponents(ComponentRegistry& registry) {
    registry.Add<StuffInfo>("StuffInfo");
    registry.Add<StuffCard>("StuffCard");
    registry.Add<StuffRow>("StuffRow");
    registry.Add<CountDown>("CountDown", {{"key", &CountDown::key}, {"format", &CountDown::SetFormat}});
    registry.Add<CountProgress>("CountProgress");
    registry.Add<TimeProgress>("TimeProgress");
    registry.Add<CommonWindow>(
        "CommonWindow", {{"type", &CommonWindow::WindowType}, {"closing", &CommonWindow::closeAction}});
    registry.Add<HudButton>("HudButton");
    registry.Add<UIManager>("UIManager");
}

void BindUi(GameContext& context) {
    AddUiComponents(context.Get<ComponentRegistry>());
    context.Get<BoosterViews>().Dictionary = {
        {BoosterName::CAT_SPEED, ViewOf("booster_cat_speed")},
        {BoosterName::PLAYER_POWER, ViewOf("booster_player_power")},
        {BoosterName::PLAYER_MAX_MONEY, ViewOf("booster_player_max_money")}};
}

} // namespace Purrfold
