/*
 * Ties the map together: it finds the islands, decides which are open, moves the view and saves
 * progress when the player leaves. OnCreated lends the map to the game context, so the cat, camp,
 * points and scenery reach it through Find(). OnStarted then collects the points and ShowLevels
 * gives them their states, on which NextPoint and lookups by name depend. The cat reports its
 * walks through SetCatMoving and drags block the centring; the two flags together decide whether
 * the view follows.
 */
#include "screens/map/WorldMap.h"

#include "data/catalogue/LevelLoader.h"
#include "data/formats/CatalogueLookups.h"
#include "engine/scene/Stage.h"
#include "engine/templates/Templates.h"
#include "engine/ui/ScrollView.h"
#include "framework/motion/MathExtension.h"
#include "framework/windows/WindowManager.h"
#include "level/LevelFinish.h"
#include "screens/items/ChestWindow.h"
#include "screens/map/MapCamp.h"
#include "screens/map/MapCat.h"
#include "screens/map/MapNursery.h"
#include "screens/map/MapPoint.h"
#include "screens/map/MapScenery.h"
#include "state/debts/Debts.h"
#include "state/outside/ProgressSaver.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"
#include "ui/stuff/StuffViewer.h"

#include <set>

namespace Purrfold {

void BuildMapScene(Scene&) {
    Service<Templates>().Instantiate("Map/Map");
}

void AddMapComponents(ComponentRegistry& registry) {
    registry.Add<WorldMap>("WorldMap");
    registry.Add<MapPoint>("MapPoint", {{"level", &MapPoint::Level}});
    registry.Add<MapCat>("MapCat", {{"speed", &MapCat::MoveValue}});
    registry.Add<MapCamp>("MapCamp");
    registry.Add<MapNursery>("MapNursery");
    registry.Add<MapDrag>("MapDrag");
    registry.Add<MapWater>("MapWater");
    registry.Add<MapPath>("MapPath");
    registry.Add<MapClouds>("MapClouds");
    registry.Add<CameraParallax>("CameraParallax", {{"moving-object", &CameraParallax::movingObject},
                                                    {"speed", &CameraParallax::speed}});
}

namespace {
// What winning a level again and again has brought. It waits in the camp already.
void ShowCycleReward() {
    // Taken out of the player state as it is read, so the news comes once.
    const StuffList reward = std::exchange(Player().CycleReward, {});
    const auto rows = StuffViewer::PrintStuff(reward, StuffRowItemTypes::QuestReward);
    if (!rows.empty()) Service<IWindowManager>().Show<ChestWindow>({.news = rows.front()});
}
} // namespace

WorldMap* WorldMap::Find() {
    return GameContext::Current().Find<WorldMap>();
}
WorldMap::~WorldMap() {
    // Another map may have been lent meanwhile, and that one must stay.
    if (Find() == this) GameContext::Current().Lend<WorldMap>(nullptr);
}
void WorldMap::OnCreated() {
    GameContext::Current().Lend<WorldMap>(this);
}

void WorldMap::OnStarted() {
    std::vector<MapPoint*> points;
    Owner().CollectInChildren(points);
    // Of two points with one number the later stays. ShowLevels, NextPoint and the path all go by
    // this order of numbers.
    for (MapPoint* point : points)
        _points[point->Level] = point;
    ShowLevels();
    _power.Start();
    SettleDebts(); // of an island that was left before its end
    Run(ShowResultOnMap());
    ShowCycleReward();
}

// The first level that was never won is the last open one, whatever the player's list says.
void WorldMap::ShowLevels() {
    auto& levels = Player().Levels;
    std::set<std::string> seen;
    // Goes through a copy, since Remove changes the list; an entry whose name was already seen is
    // taken out.
    for (const auto& level : std::vector(levels.begin(), levels.end()))
        if (!seen.insert(level->Name).second) levels.Remove(level);
    bool isBehindLast = false;
    for (const auto& [number, point] : _points) {
        const auto name = LevelLoader::Instance().GetLevelByIndex(number - 1);
        const auto progress = name ? Player().GetLevelByName(*name) : nullptr;
        // With levels 1 and 2 won and 3 not, 1 to 3 are open and 4 stays locked even if the
        // player's list has it. A level without progress is locked too, but does not lock those
        // after it.
        if (isBehindLast || !progress) {
            point->SetLevelProgressState(nullptr);
            continue;
        }
        _openPoints[*name] = point;
        isBehindLast = !progress->WasEverSuccessfullyFinished();
        point->SetLevelProgressState(progress);
    }
}

MapPoint* WorldMap::GetPoint(int number) const {
    const auto found = _points.find(number);
    return found == _points.end() ? nullptr : found->second;
}
MapPoint* WorldMap::GetPoint(std::string_view levelName) const {
    const auto found = _openPoints.find(levelName);
    return found == _openPoints.end() ? nullptr : found->second;
}
MapCat& WorldMap::Cat() const {
    return *FindInChildren<MapCat>();
}

namespace {
// Where the view lies around it, from 0 to 1.
float ViewAround(const ScrollView& map, const Object& item) {
    constexpr float aside = 150; // what tells of an island stands at the right
    const Rect sea = Area::Of(*map.Content()).Local();
    const float seen = Area::Of(map.Owner()).Size().x;
    const float place = map.Content()->WorldTransform().Inverse().Apply(item.WorldPosition()).x - sea.x;
    // In a sea 4000 wide seen through 1000, an island at 1850 counts as 2000, and between 500 and
    // 3500 that is 0.5; one at 200 falls below and is held to 0. A sea no wider than the view has
    // nothing to scroll and gives 0, which also keeps Remap's range from being empty or reversed.
    return sea.width > seen ? std::clamp(Remap(place + aside, seen / 2, sea.width - seen / 2, 0, 1), 0.f, 1.f)
                            : 0;
}
} // namespace

void WorldMap::CenterMap(const Object& item) {
    auto& map = *FindInChildren<ScrollView>();
    _glide.Kill();
    // The glide ends even when centring is blocked; only the jump is left out.
    if (!_isCenteringBlocked) map.SetNormalizedPosition({ViewAround(map, item), 0});
}

void WorldMap::GlideTo(const Object& item) {
    auto& map = *FindInChildren<ScrollView>();
    // The scroll's own motion would pull against the glide. The goal is worked out once, so an
    // item that moves meanwhile is not followed.
    map.StopMoving();
    _glide.Kill();
    // Not the view's own: it ends those whenever its place is set.
    _glide = Tween::Value<float>(*this, map.NormalizedPosition().x, ViewAround(map, item), 0.5f,
                                 [&map](float place) {
                                     map.SetNormalizedPosition({place, 0});
                                 });
    _glide.With(Ease::InOutQuad);
}

void WorldMap::BlockCenterMap() {
    _isCenteringBlocked = true;
    _glide.Kill();
}

MapPoint* WorldMap::NextPoint() const {
    MapPoint* next = nullptr;
    for (const auto& [number, point] : _points)
        if (!point->GetLevelName().empty()) next = point;
    // ShowLevels opens nothing after an unwon level, so only the highest open one can be unwon;
    // once it is won there is no next.
    const auto last = next ? Player().GetLevelByName(next->GetLevelName()) : nullptr;
    return last && last->WasEverSuccessfullyFinished() ? nullptr : next;
}

void WorldMap::SetCatMoving(bool moving) {
    NeedSave = true;
    _isCatMoving = moving;
    // Arrival gives the view back even if a drag had blocked it; while the cat walks,
    // UnblockCenterMap leaves the block for this line to lift.
    if (!moving) _isCenteringBlocked = false;
}

void WorldMap::OnFocus(bool hasFocus) {
    if (hasFocus) return _power.Start();
    _power.Stop();
    Spawn(Service<ProgressSaver>().SaveAsync("Application unfocus")).Release();
}
void WorldMap::OnQuit() {
    Spawn(Service<ProgressSaver>().SaveAsync("Application quit", -1, false)).Release();
}
void WorldMap::OnDestroyed() {
    // SetCatMoving sets the mark, so a map on which nothing set it closes without a save.
    if (NeedSave) Spawn(Service<ProgressSaver>().SaveAsync("Map closed", -1, false)).Release();
}

} // namespace Purrfold
