/*
 * Keeps the status flags of one cell consistent and triggers a property when they or the item
 * change. AddFlag and RemoveFlag do the work on the flags, and AddAndRemoveFlag and SetField go
 * through them. SetField ties the state to its scene cell and may turn it dead by its count. The
 * scene cell, the coordinates and the item reserve are not saved.
 */
#include "state/board/FieldState.h"

#include "state/save/Json.h"

namespace Purrfold {

namespace {

constexpr FieldStatus dead = FieldStatus::DEAD | FieldStatus::SUPER_DEAD;

// Expects a single flag: a combination such as ALIVE | CLOUD (5) matches no case and gives the
// property for NONE.
PropertyName PropertyOf(FieldStatus flag) {
    switch (flag) {
    case FieldStatus::ALIVE:
        return FieldState::StatusAliveProperty;
    case FieldStatus::DEAD:
        return FieldState::StatusDeadProperty;
    case FieldStatus::CLOUD:
        return FieldState::StatusCloudProperty;
    case FieldStatus::BLOCKED:
        return FieldState::StatusBlockedProperty;
    case FieldStatus::SUPER_DEAD:
        return FieldState::StatusSuperDeadProperty;
    case FieldStatus::NONE:
        break;
    }
    return FieldState::StatusNoneProperty;
}

} // namespace

FieldState::FieldState(const FieldSetup& setup)
    : DeadMax(setup.DeadMax)
    , CloudPower(setup.CloudPower)
    , KeyCloudGroup(setup.KeyCloudGroup)
    , Preset(setup.Preset)
    , _status(setup.Status)
    , _deadCount(setup.DeadCount)
    , _blocked(setup.Blocked) {}

// CLOUD and BLOCKED are not looked at, so an alive cell under a cloud can count as empty.
bool FieldState::IsEmpty() const {
    return CheckFlag(FieldStatus::ALIVE) && !ItemReserve && !Item();
}

void FieldState::AddFlag(FieldStatus flag) {
    if (flag == FieldStatus::ALIVE) {
        _status = Without(_status, dead);
        _deadCount = 0; // healed: else it would die again when the board is next shown
    } else if (HasAny(flag, dead)) {
        // Only ALIVE goes; the two dead flags can stand together. Adding DEAD (2) to SUPER_DEAD |
        // CLOUD (20) gives 22.
        _status = Without(_status, FieldStatus::ALIVE);
    }
    _status = _status | flag;
    Changed = true;
    // Comes after the status is stored, so that a handler reads the new one. It is triggered even
    // if the flag was already set.
    Trigger(*this, PropertyOf(flag));
}

void FieldState::RemoveFlag(FieldStatus flag) {
    Changed = true;
    _status = Without(_status, flag);
    if (flag != FieldStatus::CLOUD) return;
    // ALIVE | CLOUD (5) has become 1 by now, so the alive property is triggered. A cell that is
    // neither alive nor dead triggers nothing.
    if (CheckFlag(FieldStatus::ALIVE))
        Trigger(*this, StatusAliveProperty);
    else if (IsDead())
        Trigger(*this, StatusDeadProperty);
}

void FieldState::AddAndRemoveFlag(FieldStatus add, FieldStatus remove) {
    // Removal goes first, so a flag named in both arguments ends up set.
    RemoveFlag(remove);
    AddFlag(add);
}

void FieldState::SetDeadCount(int mergesLeft) {
    _deadCount = mergesLeft;
    Changed = true;
}

void FieldState::SetItem(std::shared_ptr<ItemState> item) {
    _item.Set(std::move(item));
    Changed = true;
    Trigger(*this, ItemProperty);
}

void FieldState::SetKeyItem(std::string item, int cloudGroup) {
    _keyItem = std::move(item);
    _keyItemGroup = cloudGroup;
}

void FieldState::SetField(Ref<Mortal> field, CellCoords coords) {
    Field = field;
    _coords = coords;
    // The coordinates must be stored before this, as the change of flags triggers a property whose
    // handlers may ask for them. It also marks the cell as Changed.
    if (!CheckFlag(FieldStatus::DEAD) && _deadCount > 0)
        AddAndRemoveFlag(FieldStatus::DEAD, FieldStatus::ALIVE);
}

std::string FieldState::GetConfigString(std::string_view terrain) const {
    std::string text(terrain);
    // Leaves out values of zero, unlike the dead count, which is written for any DEAD cell. On
    // "grass", cloud power 3, preset 7, DEAD with count 2 and BLOCKED give `grass-c3g7d2b`.
    const auto number = [&](std::string_view letter, int value) {
        if (value != 0) text.append(letter) += std::to_string(value);
    };
    text += '-';
    if (CheckFlag(FieldStatus::ALIVE)) text += 'a';
    number("c", CloudPower);
    number("g", Preset);
    if (CheckFlag(FieldStatus::DEAD)) text += "d" + std::to_string(_deadCount);
    if (CheckFlag(FieldStatus::SUPER_DEAD)) text += 's';
    if (IsBlocked()) text += 'b';
    number("l", KeyCloudGroup);
    if (_keyItemGroup != 0) text += "k" + std::to_string(_keyItemGroup) + "-" + _keyItem;
    if (const auto item = Item(); item && !ItemReserve) text += "-" + item->Name;
    return text;
}

template <class Archive> void FieldState::Fields(Archive& a) {
    a("Status", _status);
    a("DeadCount", _deadCount);
    a("DeadMax", DeadMax);
    a("CloudPower", CloudPower);
    a("KeyCloudGroup", KeyCloudGroup);
    _item.Field(a, "ItemID");
    a("KeyItemGroup", _keyItemGroup);
    a("KeyItem", _keyItem);
    a("Preset", Preset);
    a("Changed", Changed);
    a("Released", Released);
    a("Blocked", _blocked);
}
// The body of Fields is in this source file, so an archive type used elsewhere needs its
// instantiation here.
template void FieldState::Fields(JsonWriter&);
template void FieldState::Fields(JsonReader&);

} // namespace Purrfold
