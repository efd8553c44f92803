/*
 * Draws the water and sends cloud shadows across the board. The water's extent is worked out anew
 * on each paint from what the camera sees and which cells have no land. The clouds come from a
 * coroutine that adds them one by one, each with an endless tween that moves and fades it. High
 * performance starts that coroutine; any other state ends it, and the clouds already there fade
 * out and are destroyed.
 */
#include "level/view/WorldBackground.h"

#include "board/World.h"
#include "board/view/BoardSpace.h"
#include "board/view/Scenery.h"
#include "engine/draw/FrameChanges.h"
#include "engine/draw/SpriteView.h"
#include "engine/draw/WorldCamera.h"
#include "engine/motion/Tween.h"
#include "engine/time/Clocks.h"

namespace Purrfold {

namespace {
constexpr Vec2 direction{-1, -0.5f};
constexpr float offset = 10; // of the ways in and out
constexpr float darkness = 0.09f;

// The part of the view in which water can show: all that has no land, and the coast around it.
Rect FindWater(const Rect& seen) {
    const World* world = World::Find();
    if (!world) return seen;
    const CellCoords first = CellAt({seen.x, seen.Top()}), last = CellAt({seen.Right(), seen.y});
    // The box starts inside out, so that the first cell found sets both corners: with columns 0 to
    // 9 and a find at 3, min(9, 3) and max(0, 3) both give 3.
    CellCoords least = last, most = first;
    bool isFound = false;
    for (int row = first.Y; row <= last.Y; ++row)
        for (int column = first.X; column <= last.X; ++column) {
            if (world->board.IsCell({column, row})) continue;
            isFound = true;
            least = {std::min(least.X, column), std::min(least.Y, row)};
            most = {std::max(most.X, column), std::max(most.Y, row)};
        }
    if (!isFound) return {};
    constexpr float coast = 1.5f; // from the middle of the last cell without land
    // Rows grow downwards, so the low corner takes the largest row. The result is one box around
    // all finds, land between them included; a single cell gives 3 by 3 before the cut to the
    // view.
    const Vec2 low = PlaceOf({least.X, most.Y}), high = PlaceOf({most.X, least.Y});
    return seen.Intersection(
        {low.x - coast, low.y - coast, high.x - low.x + 2 * coast, high.y - low.y + 2 * coast});
}
} // namespace

void WaterView::Paint(Painter& painter, const Transform& toFrame, float alpha) {
    const WorldCamera* camera = Service<WorldView>().MainCamera();
    if (!camera) return;
    const Sprite& water = SeaSprite("water");
    const Rect seen = FindWater(camera->VisibleArea());
    if (seen.width <= 0 || seen.height <= 0) return;
    const float tile = std::max(0.5f, water.size.x);
    painter.PushClip(BoundsOf(seen, toFrame));
    ForEachWave(seen, tile, 1, [&](Vec2 corner, float strength) {
        painter.Draw(water, toFrame * Transform::Make(corner + Vec2{tile, tile} / 2, 0, {1, 1}),
                     {1, 1, 1, alpha * strength});
    });
    painter.PopClip();
}

void WorldBackground::Show(Rect board) {
    _board = board;
    Owner().AddChild("Water").Add<WaterView>().SetSorting(SortingLayer("Default"), -10);
    if (cloudSprites.empty()) return LogWarning("You didn't provide sprites for background effect");
    if (const auto* performance = GameContext::Current().Find<IPerformanceManager>())
        Life() += performance->PerformanceState().Subscribe(
            [this](Performance state) { FollowPerformance(state); });
    else
        FollowPerformance(Performance::High);
}

void WorldBackground::FollowPerformance(Performance performance) {
    _generator.Disconnect();
    if (performance == Performance::High) {
        _generator = Spawn(GenerateClouds());
        return;
    }
    // The list is emptied first, so a second call finds no cloud to fade again.
    for (const Ref<Object>& cloud : std::exchange(_clouds, {})) {
        if (!cloud) continue;
        // The drift sets the alpha at every step and would undo the fade if it went on.
        Service<Tweens>().Kill(*cloud);
        Tween::Fade(cloud->Need<SpriteView>(), 0, 2).OnComplete([cloud] { cloud->Destroy(); });
    }
}

Task<> WorldBackground::GenerateClouds() {
    for (int i = 0; i < AMOUNT; ++i) {
        // Three pictures give 2 and so index 0 or 1; one picture gives 1 and so index 0. The
        // subtraction needs a list that is not empty, which Show has checked.
        const std::size_t choice = std::max<std::size_t>(1, cloudSprites.size() - 1);
        const std::string& sprite = cloudSprites[std::size_t(_random.Range(0, int(choice)))];
        Object& cloud = Owner().AddChild(sprite);
        _clouds.push_back(cloud);
        cloud.SetScale(_random.Range(1.5f, 4.f));
        auto& view = cloud.Add<SpriteView>(sprite);
        view.SetTint({0, 0.05f, 0.2f, 0});
        view.SetSorting(SortingLayer("Default"), 100 + i);
        StartMoving(cloud);
        co_await Wait(GameSeconds{_random.Range(4.f, 10.f)});
    }
}

void WorldBackground::StartMoving(Object& cloud) {
    const float speed = _random.Range(0.3f, 0.9f);
    const Vec2 first{_board.Right(), _random.Range(_board.y, _board.Top())};
    const Vec2 start = first - direction * offset,
               last = first + direction * std::max(_board.width, _board.height);
    const Vec2 end = last + direction * offset;
    // The direction is about 1.118 long, so each way in or out measures 11.18. At speed 0.5 over a
    // board 20 wide and 12 high, outside is 22.4 seconds, above 44.7 and the whole way 89.4.
    const float outside = (direction * offset).Length() / speed, above = Distance(first, last) / speed;
    auto& view = cloud.Need<SpriteView>();
    const float whole = 2 * outside + above;
    cloud.SetPosition(start);
    Tween::Make(cloud, whole,
                [=, &cloud, &view](float t) {
                    const double now = Service<Clocks>().Game().value;
                    const float time = std::max(0.f, t * whole - float(now - CalmTime(now)));
                    cloud.SetPosition(Lerp(start, end, time / whole));
                    // Alpha rises over the way in, holds at 0.09 above the board and falls over
                    // the way out. It is 0 at both ends, so the jump back to the start is not
                    // seen.
                    view.SetAlpha(darkness * std::clamp(std::min(time, whole - time) / outside, 0.f, 1.f));
                })
        .With(Ease::Linear)
        .Loops(Endless);
}

} // namespace Purrfold
