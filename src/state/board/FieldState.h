// One cell of a board: its ground, the cloud over it and what stands on it.
#pragma once

#include "state/entities/ItemState.h"

namespace Purrfold {

enum class FieldStatus { NONE = 0, ALIVE = 1, DEAD = 2, CLOUD = 4, BLOCKED = 8, SUPER_DEAD = 16 };

constexpr FieldStatus operator|(FieldStatus a, FieldStatus b) {
    return FieldStatus(int(a) | int(b));
}
constexpr FieldStatus Without(FieldStatus all, FieldStatus flag) {
    return FieldStatus(int(all) & ~int(flag));
}
constexpr bool HasAll(FieldStatus all, FieldStatus flags) {
    return (int(all) & int(flags)) == int(flags);
}
constexpr bool HasAny(FieldStatus all, FieldStatus flags) {
    return (int(all) & int(flags)) != 0;
}
constexpr bool IsAnyDead(FieldStatus all) {
    return HasAny(all, FieldStatus::DEAD | FieldStatus::SUPER_DEAD);
}

// What the grid table says of a cell.
struct FieldSetup {
    FieldStatus Status = FieldStatus::NONE;
    int DeadCount = 0, DeadMax = 0;
    int CloudPower = 0;
    int Preset = 0; // the purchase that opens its cloud
    bool Blocked = false;
    int KeyCloudGroup = 0;
};

class FieldState : public ISubscription {
public:
    static constexpr PropertyName StatusNoneProperty{"Status.NONE"};
    static constexpr PropertyName StatusAliveProperty{"Status.ALIVE"};
    static constexpr PropertyName StatusDeadProperty{"Status.DEAD"};
    static constexpr PropertyName StatusCloudProperty{"Status.CLOUD"};
    static constexpr PropertyName StatusBlockedProperty{"Status.BLOCKED"};
    static constexpr PropertyName StatusSuperDeadProperty{"Status.SUPER_DEAD"};
    static constexpr PropertyName ItemProperty{"Item"};

    FieldState() = default; // no cell
    explicit FieldState(const FieldSetup& setup);

    int DeadMax = 0;       // merges that healing took at first
    int CloudPower = 0;    // 0: no cloud
    int KeyCloudGroup = 0; // 0: none
    int Preset = 0;        // 0: none
    bool Changed = false;  // by play: it stays as it is when its table changes
    bool Released = false; // lived once: the table's item was set free and never comes again
    std::shared_ptr<ItemReserveState> ItemReserve; // while an item is on its way here
    Ref<Mortal> Field;                             // the scene's cell

    FieldStatus Status() const { return _status; }
    bool CheckFlag(FieldStatus flags) const { return HasAll(_status, flags); }
    bool CheckOppositeFlags(FieldStatus contains, FieldStatus notContains) const {
        return CheckFlag(contains) && !CheckFlag(notContains);
    }
    bool IsDead() const { return IsAnyDead(_status); }
    bool IsAliveAndNotCloud() const { return CheckOppositeFlags(FieldStatus::ALIVE, FieldStatus::CLOUD); }
    bool IsRevealed() const { return !CheckFlag(FieldStatus::CLOUD); }
    bool IsBlocked() const { return CheckFlag(FieldStatus::BLOCKED); }
    bool NoFence() const { return HasAny(_status, FieldStatus::CLOUD | FieldStatus::BLOCKED); }
    bool IsEmpty() const; // alive, and nothing stands here or is coming

    // A cell is alive or dead: adding one takes the other away. Tells "Status.ALIVE" and the like.
    void AddFlag(FieldStatus flag);
    // Opening the cloud tells what lies under it; other flags go without a word.
    void RemoveFlag(FieldStatus flag);
    void AddAndRemoveFlag(FieldStatus add, FieldStatus remove);
    void ReplaceStatusQuietly(FieldStatus status) { _status = status; }

    int DeadCount() const { return _deadCount; }
    void SetDeadCount(int mergesLeft);
    bool Blocked() const { return _blocked; } // by its table, whatever play did since

    std::shared_ptr<ItemState> Item() const { return _item.Get(); }
    std::int64_t ItemID() const { return _item.Id(); }
    void SetItem(std::shared_ptr<ItemState> item); // tells "Item"

    const std::string& KeyItem() const { return _keyItem; } // empty: none
    int KeyItemGroup() const { return _keyItemGroup; }
    void SetKeyItem(std::string item, int cloudGroup);

    int X() const { return _coords.X; }
    int Y() const { return _coords.Y; }
    std::string Name() const { return std::to_string(X()) + "_" + std::to_string(Y()); }
    // The cell stands on the scene. One that still needs healing is dead land from then on.
    void SetField(Ref<Mortal> field, CellCoords coords);

    // The cell as the grid table writes it, for tools: `grass-ac3-yarn_1`.
    std::string GetConfigString(std::string_view terrain) const;

    template <class Archive> void Fields(Archive& a);

private:
    FieldStatus _status = FieldStatus::NONE;
    int _deadCount = 0;
    bool _blocked = false;
    StateLink<ItemState> _item;
    int _keyItemGroup = 0;
    std::string _keyItem;
    CellCoords _coords;
};

} // namespace Purrfold
