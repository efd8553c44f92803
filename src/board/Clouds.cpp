/*
 * Decides whether a cloud region may open and carries the opening out. Tap, Open, OpenBought and
 * UseKey are the ways in, and they all lead to Reveal, which empties the region's matrix, opens
 * its cells on the board and keeps the player's counts. The empty matrix is what marks a region as
 * opened, so the others keep their numbers. The regions themselves live in the level state and are
 * formed by the constructor. Of these ways only Tap starts a save.
 */
#include "board/Clouds.h"

#include "board/CellSearch.h"
#include "board/World.h"
#include "data/catalogue/ConstantsLoader.h"
#include "data/catalogue/PresetsLoader.h"
#include "data/catalogue/ShopData.h"
#include "state/events/EventStateList.h"
#include "state/outside/Location.h"
#include "state/outside/ProgressSaver.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"
#include "state/settings/SettingsPreset.h"

namespace Purrfold {

Clouds::Clouds(World& world)
    : _world(world) {
    FormCloudRegions(world.levelState);
}

const std::vector<CloudRegion>& Clouds::Regions() const {
    return *_world.levelState.CloudRegions;
}

bool Clouds::IsOpen(int region) const {
    // Numbers outside the list count as open, so a -1 from RegionAt or LockedBy does no harm in
    // the methods that ask this first.
    return region < 0 || region >= int(Regions().size()) || Regions()[std::size_t(region)].Matrix.IsEmpty();
}

int Clouds::RegionAt(CellCoords cell) const {
    const FieldState* ground = _world.board.Find(cell);
    // The matrix still holds a cell's number after its cloud has gone, so the cell itself has to
    // be asked first.
    return ground && !ground->IsRevealed() ? _world.levelState.CloudRegionMatrix.At(cell.X, cell.Y) : -1;
}

std::vector<CellCoords> Clouds::CellsOf(int index) const {
    std::vector<CellCoords> cells;
    if (IsOpen(index)) return cells;
    const CloudRegion& region = Regions()[std::size_t(index)];
    for (int x = 0; x < region.Matrix.Width(); ++x)
        for (int y = 0; y < region.Matrix.Height(); ++y)
            if (region.Matrix.At(x, y)) cells.push_back({region.OffsetX + x, region.OffsetY + y});
    return cells;
}

CloudLock Clouds::LockOf(int index) const {
    // Throws on a number outside the list, unlike IsOpen. A region with both a preset and a key
    // group counts as a purchase.
    const CloudRegion& region = Regions().at(std::size_t(index));
    return region.PresetID > 0   ? CloudLock::Purchase
           : region.KeyGroup > 0 ? CloudLock::Key
                                 : CloudLock::CatPower;
}

SignPlace Clouds::SignOf(int index) const {
    const CloudRegion& region = Regions().at(std::size_t(index));
    // Found within the region's box and then moved by its offset: (0.5, 0) in a box at (3, 2)
    // becomes (3.5, 2). For an opened region only the offset is left.
    const SignPlace place = FindSignPlace(region.Matrix);
    return {place.X + float(region.OffsetX), place.Y + float(region.OffsetY)};
}

bool Clouds::IsSignVisible(int index) const {
    if (IsOpen(index)) return false;
    const int power = Regions()[std::size_t(index)].Power;
    // Zero shows the sign at once and must not reach the division below; a negative power never
    // shows it. If the constant were 50, a region of power 200 would show its sign from a cat
    // power of 100.
    if (power == 0) return true;
    return power > 0 && 100.f * float(Player().CatPower()) / float(power) >=
                            float(ConstantsLoader::Instance().Get().CatPowerVisiblePercent);
}

std::string Clouds::KeyOf(int group) const {
    for (const CellCoords cell : _world.board.Cells())
        if (const FieldState& ground = _world.board.At(cell);
            !ground.KeyItem().empty() && ground.KeyItemGroup() == group)
            return ground.KeyItem();
    return "";
}

int Clouds::LockedBy(int group) const {
    // Passing over opened regions is what brings the loop in UseKey to its end.
    for (int i = 0; i < int(Regions().size()); ++i)
        if (!IsOpen(i) && Regions()[std::size_t(i)].KeyGroup == group) return i;
    return -1;
}

bool Clouds::CanOpen(int index) const {
    return !IsOpen(index) && LockOf(index) == CloudLock::CatPower &&
           Player().CatPower() >= Regions()[std::size_t(index)].Power;
}

CloudTap Clouds::Tap(int index) {
    if (IsOpen(index)) return CloudTap::Gone;
    switch (LockOf(index)) {
    case CloudLock::Purchase:
        return SettingsPreset::GameSettings().purchases ? CloudTap::OfferPurchase : CloudTap::PurchasesAreOff;
    case CloudLock::Key:
        return CloudTap::NeedsKey;
    case CloudLock::CatPower:
        break;
    }
    if (!CanOpen(index)) return CloudTap::NeedsCatPower;
    Open(index);
    // Started after the opening, so that the save can include it. Tap returns without waiting for
    // the result.
    Spawn(Service<ProgressSaver>().SaveAsync("Cloud unlocked")).Release();
    return CloudTap::Opened;
}

void Clouds::Open(int index, Camera camera) {
    // Asks for neither lock nor cat power; the caller has to settle that. The "reveal" aim is
    // progressed here and not in Reveal, so regions opened through UseKey or OpenBought do not add
    // to it.
    if (IsOpen(index)) return;
    const Board::Act act(_world.board);
    const int power = Regions()[std::size_t(index)].Power;
    Reveal(index, camera);
    _world.board.ProgressAim("reveal", {power});
}

void Clouds::Reveal(int index, Camera camera) {
    Board& board = _world.board;
    const Board::Act act(board);
    // The region must still be closed, which the callers check. Sign, cells and border are
    // gathered first, because CellsOf returns nothing once the matrix is empty and RegionAt no
    // longer knows the cells once they are revealed.
    const SignPlace sign = SignOf(index);
    CloudRegion& region = (*_world.levelState.CloudRegions)[std::size_t(index)];
    // The sign's place is cut to a whole cell, so 4.5 becomes 4.
    CloudOpened opened{index, {int(sign.X), int(sign.Y)}, CellsOf(index), {}, camera};
    for (const CellCoords cell : opened.cells) {
        ForNearestCells(board, cell, {}, [&](CellCoords near) {
            const bool isKnown = std::ranges::find(opened.border, near) != opened.border.end();
            if (RegionAt(near) != index && !isKnown) opened.border.push_back(near);
        });
    }
    const int preset = region.PresetID;
    region.Matrix = {};
    // Copied because the event takes the originals away, while the loops below still need them.
    const auto cells = opened.cells, border = opened.border;
    board.Tell(std::move(opened));
    for (const CellCoords cell : cells)
        board.OpenCloud(cell);
    // Waits until the whole region is open, so that no border cell is renewed beside a half opened
    // one.
    for (const CellCoords cell : border)
        board.Renew(cell);
    if (preset > 0) WakeAll(cells);

    // Elsewhere nothing is logged or counted. The preset alone picks the total, so a key region
    // without one goes to the ordinary count.
    if (!Service<Location>().IsCamp()) return;
    Service<IGameLogging>().CloudsUnlocked(index, region);
    PlayerJState& player = Player();
    if (preset > 0)
        player.SetCloudsUnlockedPremiumTotalCount(player.CloudsUnlockedPremiumTotalCount() + 1);
    else
        player.SetCloudsUnlockedTotalCount(player.CloudsUnlockedTotalCount() + 1);
}

// Bought land is there to be used: it may lie where no sun and no merge reaches it.
void Clouds::WakeAll(const std::vector<CellCoords>& bought) {
    for (const CellCoords cell : bought)
        _world.deadLand.HealFull(cell, RewardSource::COMPLETE_HEAL);
}

void Clouds::OpenBought() {
    WakeAll(_world.board.TakeBoughtGrey());
    for (int i = 0; i < int(Regions().size()); ++i) {
        // An opened region yields no preset, so calling this again does not reveal it twice.
        // Reveal keeps the length of the list, which makes it fine to call within the loop.
        const PresetData* preset = IsOpen(i) ? nullptr : Regions()[std::size_t(i)].Preset();
        if (preset && Player().PresetCounters.Contains(preset->StoreID)) Reveal(i); // nobody opens it now
    }
}

void Clouds::UseKey(CellCoords cell) {
    Board& board = _world.board;
    const Board::Act act(board);
    // Read before the key is cleared, as the event, the search and the aim below all need it.
    const int group = board.At(cell).KeyItemGroup();
    board.Tell(KeyUsed{cell, group});
    board.ClearKey(cell);
    int region = LockedBy(group);
    // The key has been cleared by now, so it is used up even when no region answers to it, and no
    // aim is progressed.
    if (region < 0) {
        LogError("Did not find associated cloud group of " + std::to_string(group) + " key cloud group.");
        return;
    }
    // All of the group, though they may lie apart: there is no second key.
    for (; region >= 0; region = LockedBy(group))
        Reveal(region); // counts as unlocked, below
    // One key adds one to the count, however many regions it opened. With regions 1 and 4 in the
    // group, the loop above reveals 1, then 4, and then gets -1.
    if (Service<Location>().IsEvent())
        if (const auto event = Player().EventStates->GetCurrentLevelEvent()) {
            ++event->OpenedKeyAreasCount;
            Service<IGameLogging>().OnEventZoneUnlocked(event->Name, group);
        }
    board.ProgressAim("unlock_key_clouds", {group});
}

} // namespace Purrfold
