/*
 * Registers the windows of live events with the window manager, each with the template it is built
 * from, and two components that templates name by string. Two HUD parts then choose by location:
 * at the camp the events grid is made, on an event's island the progress bar.
 */
#include "liveops/events/BindFestivals.h"

#include "engine/templates/ComponentRegistry.h"
#include "engine/templates/Templates.h"
#include "framework/windows/WindowManager.h"
#include "liveops/events/EventAnnounceWindow.h"
#include "liveops/events/EventBattlePassWindow.h"
#include "liveops/events/EventQuestInfo.h"
#include "liveops/events/EventScreenProgressBar.h"
#include "liveops/events/EventsGrid.h"
#include "liveops/events/WorldEvent.h"
#include "state/outside/Location.h"
#include "ui/hud/HudButtons.h"

namespace Purrfold {

void BindFestivals(GameContext& context) {
    auto& windows = dynamic_cast<WindowManager&>(context.Get<IWindowManager>());
    windows.Register<EventBattlePassWindow>("Festival/Pass");
    windows.Register<EventAnnounceWindow>("Festival/Announce");
    windows.Register<EventCatPowerWindow>("Festival/CatPower");
    // The same class again under a second identifier, with another template; SetArgs tells the two
    // apart by whether a Buy button is there.
    windows.Register<EventCatPowerWindow>("Festival/CatPowerBuy", EventCatPowerWindow::BuyId);
    windows.Register<EventQuestInfo>("Festival/QuestInfo");
    auto& components = context.Get<ComponentRegistry>();
    components.Add<EventsGrid>("EventsGrid");
    components.Add<EventScreenProgressBar>("EventScreenProgressBar");
    AddHudPart(HudPlace::Offers, -10, [](Object& place) {
        if (Service<Location>().IsCamp()) Service<Templates>().Instantiate("Festival/Grid", &place);
    });
    AddHudPart(HudPlace::Offers, -9, [](Object& place) {
        // Made under the parent of the place, so it becomes a neighbour of the place and not its
        // child.
        if (Service<Location>().IsEvent())
            Service<Templates>().Instantiate("Festival/Progress", place.Parent());
    });
    context.Get<WorldEvent>();
}

} // namespace Purrfold
