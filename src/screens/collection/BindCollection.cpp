/*
 * Registers the collection windows and their cards, and adds two HUD buttons that open them. Both
 * buttons have a follow hook that keeps a badge up to date. One watches the player's state and
 * counts cards; the other adds a component which reads a fresh CatsBook when cats come or go or
 * the merge setting changes. That component also keeps the id that OpenCats hands to the cats'
 * window, to choose the tab it opens on.
 */
#include "screens/collection/BindCollection.h"

#include "agents/WorldCats.h"
#include "engine/templates/ComponentRegistry.h"
#include "engine/time/Scheduler.h"
#include "framework/Signals.h"
#include "framework/observe/SignalBus.h"
#include "framework/observe/Subscriptions.h"
#include "framework/windows/WindowManager.h"
#include "screens/collection/CatCard.h"
#include "screens/collection/CatsCollection.h"
#include "screens/collection/CollectionCard.h"
#include "screens/collection/CollectionTab.h"
#include "screens/collection/ItemCollection.h"
#include "screens/collection/ItemCollectionGridWindow.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"
#include "ui/Doors.h"
#include "ui/hud/HudButtons.h"

namespace Purrfold {

namespace {

// The book is offered once the player has something to put in.
bool IsFirstLevelWon() {
    // A player with no record of this level counts as not having won it.
    const auto level = Player().GetLevelByName("level_1");
    return level && level->Count() > 0;
}

// Cards that wait for a tap.
void CountWaitingCards(HudButton& button) {
    // The subscription outlives this call, so it gets its own copy of the lambda; only the button
    // is held by reference. Counting once right away sets the badge before any change arrives.
    const auto count = [&button] { button.SetBadge(int(Player().ItemsAndCatsReadyForTap.Count())); };
    count();
    Subscribe(Player(), button, PlayerJState::ItemsAndCatsReadyForTapProperty,
              [count](ISubscription&) { count(); });
}

// Families in which something can be merged; the book opens on the last of them.
class MergeableCats final : public Component {
public:
    void OnStarted() override {
        Count();
        // A merge changes much at once: one look afterwards is enough.
        const auto later = [this](ISubscription&) {
            // _counting holds just the newest wait, as each signal puts its own in place of the
            // one before.
            constexpr GameSeconds pause{1};
            _counting = Service<Scheduler>().After(pause, [this] { Count(); });
        };
        if (WorldCats* cats = WorldCats::Find()) {
            Subscribe(*cats, *this, WorldCats::AddProperty, later);
            Subscribe(*cats, *this, WorldCats::RemoveProperty, later);
        }
        // The setting decides whether three alike are enough: a lone group of three gives a badge
        // of 1, and 0 once fives are preferred.
        Life() += Service<SignalBus>().Subscribe<PreferCatFiveMergesSettingChanged>(
            [this](const auto&) { Count(); });
    }
    std::int64_t Latest() const { return _latest; }

private:
    // Reads into a book of its own, apart from that of an open window. With nothing to merge the
    // badge gets 0 and _latest keeps its old value; if that id is gone by then, the window falls
    // back to its first family.
    void Count() {
        CatsBook book;
        book.Read();
        const auto types = book.MergeableTypes();
        if (!types.empty()) _latest = types.back()->id;
        Need<HudButton>().SetBadge(int(types.size()));
    }
    std::int64_t _latest = 0;
    Connection _counting;
};

// The component may be absent from the scene. The id 0 then matches no entry, and the window opens
// on its first family.
void OpenCats() {
    const auto* cats = Service<Stage>().Current().FindComponent<MergeableCats>();
    Service<IWindowManager>().Show<CatsCollection>({cats ? cats->Latest() : 0});
}

} // namespace

void RegisterCollectionWindows(WindowManager& windows) {
    windows.Register<ItemCollectionGridWindow>("Collection/Items");
    windows.Register<ItemCollection>("Collection/ItemsShort");
    windows.Register<CatsCollection>("Collection/Cats");
}

void BindCollection(ComponentRegistry& components) {
    components.Add<CollectionTab>("CollectionTab");
    components.Add<CollectionCard>("CollectionCard");
    components.Add<CatTab>("CatTab");
    components.Add<CatCard>("CatCard");

    const auto openItems = [] { Service<IWindowManager>().Show<ItemCollectionGridWindow>(); };
    Service<Doors>().collection = openItems;
    AddHudButton({.name = "ItemCollection",
                  .place = HudPlace::Corner,
                  .order = 30,
                  .picture = "hud_collection",
                  .text = "ui_collection",
                  .open = openItems,
                  .isShown = IsFirstLevelWon,
                  .follow = CountWaitingCards});
    // MergeableCats has to sit on the button's own object, because its Count looks there for the
    // HudButton.
    AddHudButton({.name = "CatsCollection",
                  .place = HudPlace::Menu,
                  .order = 31,
                  .picture = "ui_power",
                  .text = "ui_cats",
                  .open = OpenCats,
                  .follow = [](HudButton& button) { button.Owner().Add<MergeableCats>(); }});
}

} // namespace Purrfold
