/*
 * Puts the cat on the chosen island when the map opens, decides where it goes next, and flies it
 * to islands and to the camp. Both kinds of walk run through MoveTo, which keeps a single tween,
 * so a new target replaces the old walk. WorldMap is told when the cat sets off and when it
 * arrives, as centring and saving depend on it.
 */
#include "screens/map/MapCat.h"

#include "data/catalogue/LevelLoader.h"
#include "engine/ui/Button.h"
#include "engine/ui/Figure.h"
#include "framework/scene/AnimConstants.h"
#include "screens/map/MapCamp.h"
#include "screens/map/MapPoint.h"
#include "screens/map/WorldMap.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"

namespace Purrfold {

void MapCat::OnStarted() {
    ShowWalking(false);
    Life() += Need<Button>().clicked.Connect([] {
        if (auto* point = WorldMap::Find()->GetPoint(Player().SelectedLevel)) point->OnClick();
    });
    Run(Begin());
}

Task<> MapCat::Begin() {
    PlayerJState& player = Player();
    player.UpdateLastLevel();
    const auto& levels = LevelLoader::Instance();
    // A negative index falls back to the first level. Indexes count from 0, the points on the map
    // from 1.
    const int chosen = std::max(0, levels.GetLevelIndex(player.SelectedLevel));
    co_await NextFrame();
    WorldMap& map = *WorldMap::Find();
    if (const MapPoint* point = map.GetPoint(levels.GetLevelByIndex(chosen).value_or(""))) {
        Owner().SetWorldPosition(point->Stand());
        map.CenterMap(Owner());
    }
    auto& errands = Service<MapErrands>();
    // Both errands are emptied before the camp is looked at, so they are spent even when it takes
    // over.
    const bool justFinished = std::exchange(errands.JustFinished, false);
    const bool openLast = std::exchange(errands.OpenLastWindow, false);
    if (player.NeedToCamp()) co_return; // the camp calls it home
    // With the fifth level chosen, chosen is 4: a finished level taps point 6, the next island,
    // while openLast taps point 5 itself.
    if (justFinished) TapPoint(chosen + 2);
    if (openLast) TapPoint(chosen + 1);
    MapPoint* next = map.NextPoint();
    if (justFinished || openLast || !next) co_return;
    map.CenterMap(next->Owner());
    if (next->CallsTheCat()) MoveToPoint(*next);
}

void MapCat::TapPoint(int number) {
    MapPoint* point = WorldMap::Find()->GetPoint(number);
    // A locked point has no name and is left out, so no locked message comes up unasked.
    if (point && !point->GetLevelName().empty()) point->OnClick();
}

void MapCat::MoveToPoint(MapPoint& point, std::function<void()> callback) {
    // A second tap on the island it is already flying to lets the walk go on and drops the new
    // callback.
    if (_movingPoint == &point && _walk.IsPlaying()) return;
    _movingPoint = point;
    Player().SelectedLevel = point.GetLevelName();
    MoveTo(point.Stand(), std::move(callback));
}

void MapCat::MoveToCamp(std::function<void()> callback) {
    auto* camp = WorldMap::Find()->FindInChildren<MapCamp>();
    if (IsMovingCamp() || !camp) return;
    // Set before MoveTo, which calls back at once, and so clears it, when the cat already stands
    // there.
    _isMovingCamp = true;
    _movingPoint = nullptr;
    MoveTo(camp->Stand(), [this, callback = std::move(callback)] {
        _isMovingCamp = false;
        if (callback) callback();
    });
}

void MapCat::MoveTo(Vec2 world, std::function<void()> callback) {
    constexpr float near = 10;
    Owner().NeedChild("Figure").Need<Figure>().SetFlip(world.x < Owner().WorldPosition().x);
    _walk.Kill();
    const Vec2 from = Owner().Position();
    const Vec2 to = Owner().Parent()->WorldTransform().Inverse().Apply(world);
    const auto arrive = [this, callback = std::move(callback)] {
        ShowWalking(false);
        WorldMap::Find()->SetCatMoving(false);
        if (callback) callback();
    };
    if (Distance(from, to) < near) {
        WorldMap::Find()->GlideTo(Owner()); // what is told of the island would lie over it
        return arrive();
    }
    ShowWalking(true);
    WorldMap::Find()->SetCatMoving(true);
    // At the default 620, a way of 1240 takes 2 seconds; one of 100 would take 0.16 and is held to
    // 0.6.
    const float seconds = std::max(0.6f, Distance(from, to) / MoveValue);
    _walk = Tween::Move(Owner(), to, seconds);
    _walk.With(Ease::InOutQuad).OnUpdate([this] { WorldMap::Find()->CenterMap(Owner()); }).OnComplete(arrive);
}

void MapCat::ShowWalking(bool isWalking) {
    Owner().NeedChild("Cloud").SetActive(isWalking);
    Owner().NeedChild("Figure").Need<Figure>().SetClip(isWalking ? AnimConstants::CAT_FLYING
                                                                 : AnimConstants::CAT_STAY);
}

} // namespace Purrfold
