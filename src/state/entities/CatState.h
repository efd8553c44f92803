// One cat on a board.
#pragma once

#include "data/formats/StuffBase.h"
#include "engine/base/Math.h"
#include "state/entities/ItemState.h"

namespace Purrfold {

struct CatData;

enum class CatStatus { ACTIVE = 1, SLEEP = 2 };

struct BoardPosition {
    float X = 0, Y = 0, Z = 0;
};

struct CatState final : CatItemState {
    CatState() = default; // to be read
    CatState(std::string name, std::string nick, CatStatus status, int stamina, BoardPosition position);

    std::string Nick;
    bool IsGuest = false; // lives elsewhere: nobody takes it home from here
    CatStatus Status = CatStatus::ACTIVE;
    std::int64_t StartSleepTime = 0; // server seconds; 0: awake
    BoardPosition Position;          // taken from the scene before each save

    Signal<CatState&> OnStaminaChangedEvent; // told after the change
    // The cat's sleep has changed: the board counts its waking cats anew.
    static Signal<>& SleepChanged();

    int Stamina() const { return _stamina; }
    void SetStamina(int stamina);
    bool IsGoingToSleep() const { return _stamina <= 0; }

    std::shared_ptr<ItemState> Item() const { return _item.Get(); }
    std::int64_t ItemID() const { return _item.Id(); }
    const std::string& ItemSourceName() const { return _itemSourceName; }
    bool HasItem() const { return Item() != nullptr; }
    void SetItem(std::shared_ptr<ItemState> item, std::string itemSourceName);
    void DropItem() { SetItem(nullptr, {}); }

    // The house it sleeps in. A cat whose house is gone leaves it at the first asking.
    std::shared_ptr<Purrfold::CatHouseState> CatHouseState();
    bool InHouse() { return CatHouseState() != nullptr; }
    std::int64_t CatHouseID() const { return _catHouseId; }
    void SetCatHouseID(std::int64_t id);
    bool Sleeping() const { return _sleeping; } // outside a house
    void SetSleeping(bool sleeping);
    bool IsSleeping() const { return _sleeping || _catHouseId != 0; }

    const CatData* GetProto() const;
    StuffPointer AsStuff() const; // this very cat, as something to give
    void ProceedRemove() override;

    template <class Archive> void Fields(Archive& a);

protected:
    CatCollectionItemData MakeCatCollectionItem() override;

private:
    int _stamina = 0;
    StateLink<ItemState> _item;
    std::string _itemSourceName;
    std::int64_t _catHouseId = 0;
    bool _sleeping = false;
    mutable const CatData* _proto = nullptr;
};

} // namespace Purrfold
