/*
 * Joins the shop to the rest of the game: it registers the window and its components, sets the
 * doors through which other code opens it, and adds its button to the HUD. A component on that
 * button keeps the badge up to date. Signals mark the count as stale, the next update counts anew,
 * and a timer does the same when new goods are due.
 */
#include "shop/window/BindShopWindow.h"

#include "board/World.h"
#include "data/catalogue/LevelLoader.h"
#include "engine/templates/ComponentRegistry.h"
#include "framework/windows/WindowManager.h"
#include "shop/window/ShopItem.h"
#include "shop/window/ShopPresets.h"
#include "shop/window/ShopSlots.h"
#include "shop/window/ShopWindow.h"
#include "state/Clock.h"
#include "state/board/LevelJState.h"
#include "state/money/MaxMoney.h"
#include "state/money/MoneyState.h"
#include "state/outside/Location.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"
#include "ui/hud/HudButtons.h"

namespace Purrfold {

namespace {

// Null on the map, so callers must be ready for having no level.
const LevelData* LevelOfBoard() {
    const Location& location = Service<Location>();
    return location.IsMap() ? nullptr : LevelLoader::Instance().Get(location.Level());
}

// The button of the board's shop. Some open only when enough of the land is awake, and then show themselves.
class ShopMenuButton final : public Component {
public:
    void OnStarted() override {
        Count();
        // Takes whatever the signals pass and sets a mark, so several changes between two updates
        // cost one count.
        const auto changed = [this](auto...) { _isStale = true; };
        Life() += ShopSlotState::OnBuy().Connect(changed);
        Life() += OnSeen().Connect(changed);
        Life() += Player().Money->OnMoneyChanged.Connect(changed);
        Life() += MaxMoney::Instance().OnMaxMoneyChanged.Connect(changed);
        const LevelData* level = LevelOfBoard();
        World* world = World::Find();
        // Without a level or a world, or when the condition holds already, the button stays as it
        // is and nothing is watched.
        if (!level || Holds(level->ShopCondition) || !world) return;
        Owner().SetActive(false);
        _waiting = world->board.Indexes.DeadUpdate.Connect([this, level](CellCoords) {
            if (!Holds(level->ShopCondition)) return;
            // Stops listening once the condition holds, so the shop doesn't open again at the next
            // change. In an event the button appears, but the shop stays closed.
            _waiting.Disconnect();
            Owner().SetActive(true);
            if (!Service<Location>().IsEvent()) OpenShop(ShopTabType::None);
        });
    }
    void OnUpdate() override {
        // The mark is cleared before counting, so a change that comes during Count is seen at the
        // next update.
        if (std::exchange(_isStale, false)) Count();
    }

private:
    void Count() {
        if (LevelJState* board = Service<Location>().LevelState) {
            const ServerTime next = NextNewGoods(board->ShopState.States);
            // Replaces the timer set before; if no new goods are due, there is none. The states
            // are updated first, so that Count finds the time after this one and sets the next
            // timer.
            _renewal = next.IsNever() ? Connection() : CallAt(next, [this, board] {
                board->ShopState.Update();
                Count();
            });
        }
        const int news = CountNews();
        auto& button = Need<HudButton>();
        button.SetBadge(news);
        // The first count only fills the badge, as _news is still -1. Later a rise such as 2 to 3
        // attracts the player, and a fall from 3 to 1 does not.
        if (_news >= 0 && news > _news) button.Attract();
        _news = news;
    }
    int _news = -1;
    bool _isStale = false;
    Connection _waiting, _renewal;
};

} // namespace

void BindShopWindow(GameContext& context) {
    dynamic_cast<WindowManager&>(context.Get<IWindowManager>()).Register<ShopWindow>("Shop/Shop");
    auto& components = context.Get<ComponentRegistry>();
    components.Add<ShopItem>("ShopItem");
    components.Add<ShopPreset>("ShopPreset");
    components.Add<ShopAdPreset>("ShopAdPreset");
    Service<Doors>().shop = [](ShopTabType tabs) { OpenShop(tabs); };
    // Whoever lacks a kind of money lands on the tab Real, with that money passed along.
    Service<Doors>().packs = [](MoneyName money) { OpenShop(ShopTabType::Real, money); };
    AddHudButton({.name = "Shop",
                  .place = HudPlace::Menu,
                  .order = 10,
                  .picture = "hud_shop",
                  .text = "ui_shop",
                  .open = [] { OpenShop(ShopTabType::None); },
                  .isShown =
                      [] {
                          // No button on the map, nor on a level without shop slots.
                          const LevelData* level = LevelOfBoard();
                          return level && !level->ShopSlots.empty();
                      },
                  .follow = [](HudButton& button) { button.Owner().Add<ShopMenuButton>(); }});
}

} // namespace Purrfold
