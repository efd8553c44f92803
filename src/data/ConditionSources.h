// What the data decides by, told by the floors above: the player's figures, the open location, the board and
// the server's clock. Each class is its own "nobody plays yet" version; the floor that knows better binds a
// subclass: `context.Bind<PlayerFigures>(std::make_unique<SavedPlayerFigures>(...))`.
#pragma once

#include "data/formats/MoneyName.h"
#include "engine/time/ServerTime.h"

#include <optional>
#include <string_view>

namespace Purrfold {

struct LevelFigures {
    int Count = 0, MaxPoints = 0, MaxStarCount = 0, MinTime = 0;
};

struct SeasonFigures {
    bool Subscribed = false;
    ServerTime EndDate = ServerTime::Never();
    ServerTime StartDate;
};

// Read from the player's saved state at the moment of asking.
class PlayerFigures {
public:
    virtual ~PlayerFigures() = default;

    virtual int CatPower() const { return 0; }
    virtual int StarCount() const { return 0; }
    virtual int Money(MoneyName) const { return 0; }
    virtual double SpentUSD() const { return 0; }
    virtual double MaxUSDPayment() const { return 0; }
    virtual int UniqueCompletedLevels() const { return 0; }
    virtual int CompletedLevels() const { return 0; }
    virtual int CloudsUnlockedTotalCount() const { return 0; }
    virtual int DaysAsPayer() const { return 0; }
    virtual int DaysAsNonPayer() const { return 0; }
    virtual int ActiveDaysAfterPayment() const { return 0; }
    virtual int LastDailyQuestDay() const { return 0; }
    virtual int Counter(std::string_view) const { return 0; }
    // How often the player bought a store product.
    virtual int PresetCounter(std::string_view /*storeId*/) const { return 0; }

    virtual bool IsQuestFinished(std::string_view) const { return false; }
    virtual bool IsInOfferGroup(std::string_view) const { return false; }
    virtual bool IsIslandBought(std::string_view /*storeId*/) const { return false; }
    virtual bool IsCampEnabled() const { return false; }
    virtual bool Knows(std::string_view /*item, cat or collection type*/) const { return false; }
    // The player's own setting.
    virtual bool ArePurchasesOn() const { return true; }

    // Nothing when the player never played that level.
    virtual std::optional<LevelFigures> Level(std::string_view) const { return std::nullopt; }
    // Nothing while no season runs.
    virtual std::optional<SeasonFigures> CurrentSeason() const { return std::nullopt; }
};

class CurrentLocation {
public:
    virtual ~CurrentLocation() = default;
    virtual std::string_view Name() const { return {}; }
    virtual bool IsCamp() const { return false; }
    virtual bool IsEvent() const { return false; }
    virtual bool IsLevel() const { return false; }
};

struct BoardFigures {
    int Dead = 0, Alive = 0, BoundaryDead = 0, Empty = 0;
};

class BoardStatistics {
public:
    virtual ~BoardStatistics() = default;
    // Nothing while no board is on screen.
    virtual std::optional<BoardFigures> Get() const { return std::nullopt; }
};

class ServerClock {
public:
    virtual ~ServerClock() = default;
    // The device's clock until the online services bind theirs.
    virtual ServerTime Now() const;
    // Whether a server has told it. The device's own may be wrong: by that nothing ends for good.
    virtual bool IsTold() const { return false; }
};

} // namespace Purrfold
