// Stores: board items that make goods. Their stock grows by itself and is taken out by taps and by cats;
// some throw goods onto the board on their own.
//
// Moments are unix seconds of the server. What was missed is worked out from them, never waited through.
#pragma once

#include "board/BoardEvents.h"
#include "data/catalogue/ItemParts.h"
#include "engine/time/Task.h"

namespace Purrfold {

struct RewardData;
class World;
enum class Awakening;

// Seconds until the next one, drawn anew each time. Never 0: the schedule would not move on.
int DrawInterval(int min, int max);

class ItemStores {
public:
    explicit ItemStores(World& world);

    static const ItemStoreSettings* SettingsOf(const BoardItem& item); // none: it is no store
    int StockOf(ItemId item) const;

    static bool IsFilmReady(const RewardData& reward); // also when it needs none
    bool CanTap(ItemId item) const;
    void Tap(ItemId item); // one of its goods leaps onto the board
    bool CanCollect(ItemId item) const;
    // A cat has finished: what it carries away, or none. The rest of the good is given at once.
    const ItemData* FinishCollect(ItemId item);

private:
    enum class Outlet {
        Tap,
        Throw,
        Missed, // thrown while nobody was there
    };
    void Start(const BoardItem& item, Awakening awakening);
    void Grow(ItemId item, int throwsLeft = 0);
    Task<> PullOut(ItemId item, Outlet outlet);
    void RemoveIfEmpty(ItemId item);
    void BeginThrowing(const BoardItem& item, const ItemStoreSettings& settings, Awakening awakening);
    void Throw(ItemId item);

    World& _world;
    Connection _awakening;
};

} // namespace Purrfold
