#include "liveops/events/BindFestivals.h"

#include "engine/templates/ComponentRegistry.h"
#include "engine/templates/Templates.h"
#include "engine/ui/Image.h"
#include "framework/windows/WindowManager.h"
#include "liveops/events/EventAnnounceWindow.h"
#include "liveops/events/EventBattlePassWindow.h"
#include "liveops/events/EventScreenProgressBar.h"
#include "liveops/events/EventsGrid.h"
#include "state/outside/Location.h"
#include "ui/hud/HudButtons.h"

namespace Purrfold {

namespace {

// The great prize of the event whose island the player is on.
class EventPrizePicture final : public Component {
public:
    void OnStarted() override {
        const auto event = WorldEvent::Instance().Event();
        const Sprite* prize = event && event->Proto() ? event->Proto()->MainRewardImage.GetSprite() : nullptr;
        Need<Image>().SetSprite(prize);
    }
};

} // namespace

void BindFestivals(GameContext& context) {
    auto& windows = dynamic_cast<WindowManager&>(context.Get<IWindowManager>());
    windows.Register<EventBattlePassWindow>("Festival/Pass");
    windows.Register<EventAnnounceWindow>("Festival/Announce");
    windows.Register<EventCatPowerWindow>("Festival/CatPower");
    windows.Register<EventCatPowerWindow>("Festival/CatPowerBuy", EventCatPowerWindow::BuyId);
    auto& components = context.Get<ComponentRegistry>();
    components.Add<EventsGrid>("EventsGrid");
    components.Add<EventScreenProgressBar>("EventScreenProgressBar");
    components.Add<EventPrizePicture>("EventPrizePicture");
    AddHudPart(HudPlace::Offers, -10, [](Object& place) {
        if (Service<Location>().IsCamp()) Service<Templates>().Instantiate("Festival/Grid", &place);
    });
    AddHudPart(HudPlace::Offers, -9, [](Object& place) {
        if (Service<Location>().IsEvent())
            Service<Templates>().Instantiate("Festival/Progress", place.Parent());
    });
    context.Get<WorldEvent>();
}

} // namespace Purrfold
