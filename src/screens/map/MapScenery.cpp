/*
 * Paints the sea and the stepping stones, sets clouds drifting, shifts layers along with another
 * object and reacts to touches on the sea. The path takes its order and its open or locked look
 * from WorldMap's points each time it is painted. MapDrag only asks for centring to stop or
 * resume; WorldMap decides when the view may follow the cat again.
 */
#include "screens/map/MapScenery.h"

#include "board/view/Scenery.h"
#include "engine/base/Random.h"
#include "engine/draw/WorldView.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Image.h"
#include "screens/map/InfoBoard.h"
#include "screens/map/MapPoint.h"
#include "screens/map/WorldMap.h"
#include "ui/UIManager.h"

#include <cmath>

namespace Purrfold {

void MapWater::Paint(Brush& brush, const Transform& toFrame) {
    const Sprite& water = Service<Sprites>().Get("water");
    constexpr float tile = 400, cell = 100;
    // The clip is brought back into the water's own frame, so the waves are laid out there and
    // only for what is in view.
    ForEachWave(BoundsOf(brush.clip, toFrame.Inverse()), tile, cell, [&](Vec2 corner, float strength) {
        brush.painter.DrawIn(water, {corner.x, corner.y, tile, tile}, toFrame,
                             brush.tint.WithAlpha(brush.tint.a * strength));
    });
}

namespace {

constexpr float stepDistance = 44;
constexpr Vec2 stepSize{36, 28};

Vec2 OnCurve(Vec2 from, Vec2 handle, Vec2 to, float t) {
    return Lerp(Lerp(from, handle, t), Lerp(handle, to, t), t);
}

void PaintWay(Brush& brush, const Transform& toFrame, Vec2 from, Vec2 to, bool isOpen) {
    const Sprite& step = Service<Sprites>().Get(isOpen ? "map_step_open" : "map_step_locked");
    const Vec2 way = to - from, middle = Lerp(from, to, 0.5f);
    const Vec2 handle = middle + Vec2{-way.y, way.x} * 0.22f; // bows to one side
    // For a way of 440 the handle lies 96.8 aside, so the curve bows 48.4 at its middle; 440 *
    // 1.06 / 44 gives 10 steps and 9 stones, as the ends stay bare. Even the shortest way gets one
    // stone.
    const int steps = std::max(2, int(way.Length() * 1.06f / stepDistance));
    Color tint = brush.tint;
    if (!isOpen) tint.a *= 0.6f;
    for (int i = 1; i < steps; ++i) {
        const Vec2 place = OnCurve(from, handle, to, float(i) / float(steps));
        brush.painter.DrawIn(step,
                             {place.x - stepSize.x / 2, place.y - stepSize.y / 2, stepSize.x, stepSize.y},
                             toFrame, tint);
    }
}

} // namespace

void MapPath::Paint(Brush& brush, const Transform& toFrame) {
    const WorldMap* map = WorldMap::Find();
    if (!map) return;
    const Transform here = Owner().WorldTransform().Inverse();
    const MapPoint* before = nullptr;
    // The points come in order of number, so each is joined to the one before it. The later one
    // decides the look: with 5 open and 6 locked, the way between them is locked.
    for (const auto& [number, point] : map->Points()) {
        if (before)
            PaintWay(brush, toFrame, here.Apply(before->Owner().WorldPosition()),
                     here.Apply(point->Owner().WorldPosition()), !point->GetLevelName().empty());
        before = point;
    }
}

void MapClouds::OnStarted() {
    constexpr int count = 14;
    constexpr float distance = 620;
    Random random(7); // the same sky each time
    for (int i = 0; i < count; ++i) {
        Object& cloud = Owner().AddChild("Cloud");
        Area& area = Area::Of(cloud);
        // All clouds draw from one sequence, so a Range call added or removed here changes the
        // clouds after it.
        const float width = random.Range(260.f, 440.f);
        area.SetSize({width, width * 0.75f});
        const bool isAbove = i % 2 == 0;
        const Vec2 place{float(i) * distance + random.Range(0.f, 200.f),
                         (isAbove ? 1.f : -1.f) * random.Range(340.f, 400.f)};
        cloud.SetPosition(place);
        auto& image = cloud.Add<Image>();
        image.SetSprite("cloud");
        image.SetKeepsAspect(true);
        // The clouds lie in front of the islands and would otherwise take their taps.
        image.SetCatchesTouch(false);
        image.SetAlpha(random.Range(0.55f, 0.85f));
        Tween::Move(cloud, place + Vec2{random.Range(50.f, 110.f), 0}, random.Range(9.f, 16.f))
            .With(Ease::InOutSine)
            .Loops(Endless, Loop::Yoyo);
    }
}

void CameraParallax::OnLateUpdate() {
    if (!movingObject) return;
    const Vec2 place = movingObject->Position();
    // With a speed of 1.2, a place of -500 gives -600. Whatever position this object had before is
    // overwritten.
    Owner().SetPosition({place.x * speed.x, place.y * speed.y});
}

void MapDrag::OnPointerClick(const Touch&) {
    InfoBoard::CloseCurrent();
    if (UIManager* front = UIManager::Find()) front->CloseWindows();
}
void MapDrag::OnBeginDrag(const Touch&) {
    WorldMap::Find()->BlockCenterMap();
}
void MapDrag::OnEndDrag(const Touch&) {
    WorldMap::Find()->UnblockCenterMap();
}

} // namespace Purrfold
