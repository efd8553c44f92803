/*
 * Implements what a board's saved state does beyond holding data. Setters store a value and then
 * trigger its property, so handlers can read the new one. SetFinished, SetFailed and SetActive
 * change this state together with the progress record that the caller passes in. GetForgottenItem
 * picks from a list that it sorts now and then. Fields both saves and loads, and brings the cells
 * of an old save up to date.
 */
#include "state/board/LevelJState.h"

#include "data/catalogue/SpeedLevelLoader.h"
#include "state/Clock.h"
#include "state/outside/Location.h"
#include "state/outside/Reporting.h"
#include "state/player/LevelProgressState.h"
#include "state/save/Json.h"
#include "state/save/StuffForm.h"

namespace Purrfold {

LevelJState::LevelJState(Purrfold::ShopState shop)
    : ShopState(std::move(shop)) {}

void LevelJState::SetTimeout(int seconds) {
    _timeout = seconds;
    Trigger(*this, TimeoutProperty);
}
void LevelJState::SetPoints(int points) {
    // The exchange stores the new points and returns the old ones, so the user property is set
    // only on a real change and only in the camp. The trigger below comes either way.
    if (std::exchange(_points, points) != points && Service<Location>().IsCamp())
        SetUserProperty("points", points);
    Trigger(*this, PointsProperty);
}
void LevelJState::SetStarCount(int stars) {
    _starCount = stars;
    Trigger(*this, StarCountProperty);
}
void LevelJState::SetMergePoints(int points) {
    _mergePoints = points;
    Trigger(*this, MergePointsProperty);
}
void LevelJState::SetInitialized(bool initialized) {
    _initialized = initialized;
    Trigger(*this, InitProperty);
}

void LevelJState::SetFinished(LevelProgressState& progress) {
    IsFinished = true;
    progress.Status = LevelProgressStatus::FINISHED;
    Trigger(*this, IsFinishedProperty);
}

void LevelJState::SetFailed(LevelProgressState& progress) {
    IsFailed = true;
    // IsFailed is set by now even if this returns. The check keeps a repeated call from triggering
    // and logging the same failure twice.
    if (IsFinished || progress.Status == LevelProgressStatus::FAILED) return;
    progress.Status = LevelProgressStatus::FAILED;
    Trigger(*this, IsFailedProperty);
    const bool isSpeedLevel = SpeedLevelLoader::Instance().Get(progress.Name, progress.Count()) != nullptr;
    Service<IGameLogging>().LevelFinish(progress, isSpeedLevel, Time, _points);
}

void LevelJState::SetActive(LevelProgressState& progress) {
    if (IsFinished) return;
    IsFailed = false;
    // With the status no longer FAILED, a later SetFailed passes its check and is logged again.
    progress.Status = LevelProgressStatus::ACTIVE;
    // The same property tells of failure and of return, so a handler has to read IsFailed to know
    // which it was.
    Trigger(*this, IsFailedProperty);
}

std::shared_ptr<ItemState> LevelJState::GetForgottenItem(const std::function<bool(const ItemState&)>& test) {
    constexpr std::int64_t sortCooldown = 10; // seconds
    const auto* items = OnScreen<ItemState>();
    if (ForgottenItems.empty() || !items) return nullptr;
    // Sorting waits until more than 10 seconds have passed: after a sort at 100, a call at 110
    // keeps the order and one at 111 sorts. In between, newly added ids stay where they were put.
    if (const std::int64_t now = NowSeconds(); _lastForgottenItemsSort + sortCooldown < now) {
        const auto priority = [&](std::int64_t id) {
            const auto* item = items->Find(id);
            // Ids whose item is gone rank as priority 0; they stay in the list, and the search
            // below passes over them.
            return item ? (*item)->CollectPriority : 0;
        };
        // The stable sort keeps the list's order among equal priorities, so the earlier id is
        // still offered first.
        std::stable_sort(ForgottenItems.begin(), ForgottenItems.end(),
                         [&](auto a, auto b) { return priority(a) < priority(b); });
        _lastForgottenItemsSort = now;
    }
    for (const std::int64_t id : ForgottenItems)
        if (const auto* item = items->Find(id); item && (!test || test(**item))) return *item;
    return nullptr;
}

void LevelJState::Log() const {
    std::string text = "Level state\nCats:\n";
    for (const auto& [id, cat] : Cats)
        text += "\tName: " + cat->Name +
                ", status: " + (cat->Status == CatStatus::SLEEP ? "SLEEP" : "ACTIVE") +
                ", x: " + std::to_string(cat->Position.X) + ", y: " + std::to_string(cat->Position.Y) +
                ", z: " + std::to_string(cat->Position.Z) + "\n";
    text += FieldMatrix.IsEmpty() ? "Grid not set"
                                  : "Grid " + std::to_string(FieldMatrix.Width()) + " x " +
                                        std::to_string(FieldMatrix.Height());
    LogInfo(text);
}

// Cells of version 0 had no flags of their own.
void LevelJState::UpdateConfigVersion() {
    for (FieldState& cell : FieldMatrix) {
        // NONE means that there is no cell here, and giving it ALIVE would create one.
        if (cell.Status() == FieldStatus::NONE) continue;
        // The flags are derived from the other saved values: a dead count of 3 with cloud power 2
        // gives DEAD | CLOUD, which is 6.
        FieldStatus status = cell.DeadCount() != 0 ? FieldStatus::DEAD : FieldStatus::ALIVE;
        if (cell.Blocked()) status = status | FieldStatus::BLOCKED;
        if (cell.CloudPower != 0 || cell.Preset != 0 || cell.KeyCloudGroup != 0)
            status = status | FieldStatus::CLOUD;
        // Set quietly, because AddFlag would mark the cell as Changed, as if by play, and trigger
        // properties during loading.
        cell.ReplaceStatusQuietly(status);
    }
    ConfigVersion = CONFIG_VERSION;
}

template <class Archive> void LevelJState::Fields(Archive& a) {
    if constexpr (Archive::IsReading) a.ExpectAny({"Items", "FieldMatrix", "MergePoints", "Bubbles"});
    a("ConfigVersion", ConfigVersion);
    a("Items", Items);
    a("Cats", Cats);
    a("Automergers", Automergers);
    a("CatHouses", CatHouses);
    a("Enemies", Enemies);
    a("CatNames", CatNames);
    a("FieldMatrix", FieldMatrix);
    a("CloudRegions", CloudRegions);
    a("CloudRegionMatrix", CloudRegionMatrix);
    a("Bubbles", Bubbles);
    a("UnknownItems", UnknownItems);
    QuestFields(a);
    a("PendingRewards", PendingRewards);
    a("FinishRewards", FinishRewards);
    a("ForgottenItems", ForgottenItems);
    a("Timeout", _timeout);
    a("Points", _points);
    a("StarCount", _starCount);
    a("Time", Time);
    a("IsFinished", IsFinished);
    a("IsFailed", IsFailed);
    a("MergePoints", _mergePoints);
    a("MergePointsBoughtCount", MergePointsBoughtCount);
    a("ShopState", ShopState);
    a("EverInitialized", EverInitialized);
    a("AwaitsStart", AwaitsStart);
    a("Counters", Counters);
    // Has to follow the reading of FieldMatrix, since the update goes through its cells and uses
    // their counts, clouds and blocks.
    if constexpr (Archive::IsReading)
        if (ConfigVersion <= 0) UpdateConfigVersion();
}
template void LevelJState::Fields(JsonWriter&);
template void LevelJState::Fields(JsonReader&);

} // namespace Purrfold
