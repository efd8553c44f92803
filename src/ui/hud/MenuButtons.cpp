#include "ui/hud/MenuButtons.h"

#include "agents/AutomergerManager.h"
#include "agents/WorldAgents.h"
#include "data/settings/AutomergerSettings.h"
#include "state/outside/Account.h"
#include "state/outside/Location.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"
#include "ui/Doors.h"
#include "ui/hud/HudButtons.h"
#include "ui/widgets/QuestHelper.h"

#include <algorithm>

namespace Purrfold {

namespace {

// Somebody who was logged in believes that his island is kept elsewhere, too.
void WarnOfLostLogin(HudButton& settings) {
    const auto& login = Service<ISocialLogin>();
    const auto show = [&settings, &login] { settings.SetBadge(login.IsDisconnected() ? "!" : ""); };
    show();
    settings.Life() += login.loggedInChanged.Connect([show](bool) { show(); });
}

// A new player's first quest brings it.
void ShowWhenPlayBegins(HudButton& map) {
    const auto show = [&map] { map.SetShown(Player().IsPlayEnabled); };
    show();
    map.Life() += Service<Scheduler>().Every(GameSeconds{1}, show);
}

// Nothing is left to do here, and there is power for a level.
bool IsTimeToPlay() {
    const WorldAgents* agents = WorldAgents::Find();
    return agents && agents->cats.AllCatsSleep() && Player().Power() >= 1;
}

void CallToPlay(HudButton& map) {
    map.Life() += Service<Scheduler>().Every(
        GameSeconds{1}, [&hint = map.Need<QuestHelper>()] { hint.autoShow = IsTimeToPlay(); });
}

// Cat power makes them free, without a word of its own.
void CountFreeHelpers(HudButton& helpers) {
    const auto count = [&helpers] {
        const AutomergerManager* manager = AutomergerManager::Find();
        if (!manager) return;
        const auto isFree = [&](const AutomergerTypeSettings* type) {
            return Player().CatPower() >= type->UnlockCatPower &&
                   !manager->GetAutomergerByType(type->TypeName);
        };
        const auto& types = Service<IAutomergerTypeSettingsProvider>().GetSettings();
        helpers.SetBadge(int(std::ranges::count_if(types, isFree)));
    };
    count();
    helpers.Life() += Service<Scheduler>().Every(GameSeconds{1}, count);
}

} // namespace

void AddMenuButtons() {
    // Helpers live in the camp; one that was paid for elsewhere would stay behind.
    AddHudButton(
        {.name = "Automergers",
         .place = HudPlace::Menu,
         .order = 30,
         .picture = "burrow",
         .text = "auto_merger_window_title",
         .open = [] { Service<Doors>().automergers(); },
         .isShown =
             [] { return Service<Doors>().automergers.LeadsSomewhere() && Service<Location>().IsCamp(); },
         .follow = &CountFreeHelpers});
    // A level is left by a button of its own, which asks first.
    AddHudButton(
        {.name = "Map",
         .place = HudPlace::Menu,
         .order = 40,
         .picture = "hud_map",
         .text = "ui_map",
         .open = [] { Service<Doors>().map(); },
         .isShown =
             [] { return Service<Doors>().map.LeadsSomewhere() && Service<Location>().IsSpecialLevel(); },
         .follow =
             [](HudButton& map) {
                 ShowWhenPlayBegins(map);
                 CallToPlay(map);
             }});
    AddHudButton({.name = "Settings",
                  .place = HudPlace::Corner,
                  .order = 10,
                  .picture = "ui_icon_gear",
                  .text = "ui_settings",
                  .open = [] { Service<Doors>().settings(); },
                  .isShown = [] { return Service<Doors>().settings.LeadsSomewhere(); },
                  .follow = &WarnOfLostLogin});
}

} // namespace Purrfold
