/*
 * Paints the clouds over closed regions, keeps their signs up to date and blows the covers away
 * when a region opens. Show builds a CloudRow for each row that has clouds, and a sign for each
 * region that has cells. Blow and Puff only change the numbers in the covers and set _isMoving;
 * OnUpdate then moves those numbers on, and CloudRow::Paint turns them into pictures. The model
 * decides what is clouded, so Blow counts on the cells being open there already.
 */
#include "board/view/CloudsView.h"

#include "board/World.h"
#include "board/view/BoardEffects.h"
#include "board/view/BoardSpace.h"
#include "board/view/WorldZoomDrag.h"
#include "data/catalogue/ItemLoader.h"
#include "data/texts/TranslateManager.h"
#include "engine/draw/FrameChanges.h"
#include "engine/draw/ParticleView.h"
#include "engine/motion/Tween.h"
#include "engine/templates/Templates.h"
#include "engine/time/Clocks.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Slider.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"

#include <algorithm>

namespace Purrfold {

namespace {
// Paint, Blow and OnUpdate share this time: a cover whose leavingFor has reached it is invisible
// and gets erased.
constexpr float blowingTime = 0.8f;
constexpr float pictureScale = 1.06f; // of a cover with clouds all around

// A steady mix of the coordinates, so that a board's clouds look the same each time.
unsigned Mix(CellCoords cell) {
    // Unsigned, so that the products may wrap around without harm. The shifts bring high bits
    // down, because the callers use remainders of the result.
    unsigned value = unsigned(cell.X) * 374761393u + unsigned(cell.Y) * 668265263u;
    value = (value ^ (value >> 13)) * 1274126177u;
    return value ^ (value >> 16);
}

// The player has seen that these can be opened. They aren't news when the same board is only shown anew, as
// in another language.
struct AnnouncedClouds {
    // Kept in a service rather than in the view, so that it outlives a view that is built anew.
    // Show empties the set on a board's first load.
    std::map<const LevelData*, std::set<int>> regions;
};
} // namespace

void CloudRow::Paint(Painter& painter, const Transform& toFrame, float alpha) {
    const Vec2 frame = painter.FrameSize();
    // A margin of 1.4 world units in frame units, so that covers whose centre is just outside are
    // still painted.
    const float reach = 1.4f * toFrame.a, time = CalmTime(Service<Clocks>().Game().value);
    for (const Cover& cover : covers) {
        Vec2 place = PlaceOf(cover.cell);
        float size = cover.scale * pictureScale, opacity = alpha;
        // While leavingFor is below zero the cover waits for its turn and looks like the others.
        if (cover.isLeaving && cover.leavingFor > 0) {
            // After 0.4 of 0.8 seconds the way is 0.5: the cover has gone a quarter of its path,
            // but has lost only a sixteenth of its size and opacity.
            const float way = std::min(1.f, cover.leavingFor / blowingTime);
            place = Lerp(place, cover.leavesTo, Eased(Ease::InQuad, way));
            size *= 1 - Eased(Ease::InQuart, way);
            opacity *= 1 - Eased(Ease::InQuart, way);
        }
        const Vec2 at = toFrame.Apply(place);
        if (at.x < -reach || at.y < -reach || at.x > frame.x + reach || at.y > frame.y + reach) continue;
        // Breathing makes a cover 2% wider while it gets 2% lower, and the other way round. The
        // turn shifts the phase, so neighbours don't move as one.
        const float breath = std::sin(time * 0.9f + cover.turn);
        const Vec2 scale{size * (cover.isFlipped ? -1.f : 1.f) * (1 + 0.02f * breath),
                         size * (1 - 0.02f * breath)};
        painter.Draw(*cover.sprite,
                     toFrame * Transform::Make(place + Vec2{0, 0.06f + 0.02f * breath}, 0, scale),
                     cover.tint.WithAlpha(opacity));
    }
}

void CloudsView::Show(World& world, WorldZoomDrag& camera) {
    _world = &world;
    _camera = &camera;
    if (world.isFirstLoad) Service<AnnouncedClouds>().regions[&world.levelData].clear();
    const Board& board = world.board;
    for (int y = 0; y < board.RowCount(); ++y) {
        // Made at the first cloud of the row, so that a row without clouds gets no object.
        CloudRow* row = nullptr;
        for (int x = 0; x < board.ColumnCount(); ++x) {
            const CellCoords cell{x, y};
            const int region = world.clouds.RegionAt(cell);
            if (region < 0) continue;
            if (!row) {
                row = &Owner().AddChild("Clouds " + std::to_string(y)).Add<CloudRow>();
                row->SetSorting(SortingLayer("ItemsClouds"), ItemOrder({0, y}) + 400);
                _rows.push_back(row);
            }
            const CloudLock lock = world.clouds.LockOf(region);
            // A key on every cover would be a pattern: it lies on some.
            const bool hasKey = lock == CloudLock::Key && (x + 2 * y) % 5 == 0;
            const char* sprite = lock == CloudLock::Purchase ? "cloud_gold" : hasKey ? "cloud_key" : "cloud";
            const float scale = ScaleOf(cell);
            // The remainder of 628 gives a phase from 0 to 6.27, about one full circle. A cover
            // with a key is never flipped, as that would mirror the key. Both scales start equal,
            // so nothing moves at first.
            row->covers.push_back({cell, &Service<Sprites>().Get(sprite), scale, scale,
                                   float(Mix(cell) % 628) / 100, Mix(cell) % 2 == 1 && !hasKey,
                                   lock == CloudLock::Key && !hasKey ? Color{1, 0.93f, 0.985f, 1} : Color{}});
        }
    }
    for (int region = 0; region < int(world.clouds.Regions().size()); ++region)
        MakeSign(region);
    // The camera may keep this function longer than the view lives; the reference is then empty
    // and there are no places.
    camera.waiting = [view = Ref<CloudsView>(*this)] {
        return view ? view->ReadySigns() : std::vector<Vec2>();
    };
    // More power can change which signs are visible, so they are fitted again after drawing. Show
    // itself needs no fitting: the first OnUpdate does it, because _signSize starts at 0.
    Subscribe(Player(), *this, PlayerJState::CatPowerLevelProperty, [this](ISubscription&) {
        for (const auto& [region, sign] : _signs)
            DrawSign(region);
        FitSigns();
    });
}

// Clouds shrink where they end.
float CloudsView::ScaleOf(CellCoords cell) const {
    constexpr CellCoords sides[4]{{1, 0}, {0, 1}, {-1, 0}, {0, -1}};
    // Counts the sides without clouds: none gives 1.15, two give 0.78 and all four 0.56.
    int open = 0;
    for (const CellCoords side : sides)
        open += _world->clouds.RegionAt({cell.X + side.X, cell.Y + side.Y}) < 0;
    return open == 0 ? 1.15f : 1 - 0.11f * float(open);
}

void CloudsView::MakeSign(int region) {
    // Such a region gets no entry in _signs, which is why other methods look a region up before
    // they use its sign.
    if (_world->clouds.CellsOf(region).empty()) return;
    Object& sign = Service<Templates>().Instantiate("Terrains/CloudSign", &Owner());
    const SignPlace place = _world->clouds.SignOf(region);
    // Rows count downwards while the world's Y points up, hence the minus.
    sign.SetPosition({place.X, -place.Y + 0.05f});
    // Has to be stored before DrawSign, which finds the sign through this map.
    _signs[region] = &sign;

    const CloudLock lock = _world->clouds.LockOf(region);
    sign.NeedChild("Canvas/Common").SetActive(lock == CloudLock::CatPower);
    sign.NeedChild("Canvas/Preset").SetActive(lock == CloudLock::Purchase);
    sign.NeedChild("Canvas/Lock").SetActive(lock == CloudLock::Key);
    if (lock == CloudLock::Key) {
        const int group = _world->clouds.Regions()[std::size_t(region)].KeyGroup;
        if (const ItemData* key = ItemLoader::Instance().Get(_world->clouds.KeyOf(group)))
            sign.NeedChild("Canvas/Lock/Key").Need<Image>().SetSprite(key->Image.Name());
    }
    DrawSign(region);
}

// Works only for a region that is in _signs, since at() throws for others. Signs of other locks
// have no progress, so only their visibility is set.
void CloudsView::DrawSign(int region) {
    Object& sign = *_signs.at(region);
    sign.SetActive(_world->clouds.IsSignVisible(region));
    if (_world->clouds.LockOf(region) != CloudLock::CatPower) return;
    const int needed = _world->clouds.Regions()[std::size_t(region)].Power;
    // Power beyond the need isn't shown: 30 of 20 reads "20/20". The test for canOpen still holds,
    // as both are then equal.
    const int shown = std::min(Player().CatPower(), needed);
    // A region that needs nothing has a full bar, and nothing is divided by zero.
    sign.Child("Canvas/Common/Bar")
        ->Need<ProgressBar>()
        .SetValue(needed > 0 ? float(shown) / float(needed) : 1);
    sign.Child("Canvas/Common/Text")
        ->Need<Label>()
        .SetText(std::to_string(shown) + "/" + std::to_string(needed));
    Object& unlock = sign.NeedChild("Canvas/Common/Unlock");
    const bool canOpen = shown >= needed;
    // True only when the tick is about to appear, so a further change of power doesn't start a
    // second endless tween. The tick must therefore be switched on after this test.
    if (canOpen && !unlock.IsSelfActive()) {
        Object& canvas = sign.NeedChild("Canvas");
        Tween::Move(canvas, {0, 0.12f}, 0.45f).With(Ease::InOutSine).Loops(Endless, Loop::Yoyo);
        // The callback below keeps this reference. A std::map doesn't move its values when others
        // are added, so it stays valid.
        std::set<int>& announced = Service<AnnouncedClouds>().regions[&_world->levelData];
        if (!announced.contains(region)) // look, this one opens
            _camera->Glance(
                sign.Position(), [this, region] { return _signs.contains(region); },
                [&announced, region] { announced.insert(region); });
    }
    unlock.SetActive(canOpen);
}

// Leaves out signs that FitSigns has shrunk to nothing, so the camera isn't told of a place where
// no sign is seen.
std::vector<Vec2> CloudsView::ReadySigns() const {
    std::vector<Vec2> places;
    for (const auto& [region, sign] : _signs)
        if (sign->NeedChild("Canvas/Common/Unlock").IsActive() && sign->Scale().x > 0)
            places.push_back(sign->Position());
    return places;
}

// Where they would lie on each other, the one that opens first is seen.
void CloudsView::FitSigns() {
    const Vec2 room = Vec2{1.56f, 0.84f} * _signSize;
    std::vector<std::pair<int, Object*>> byPower;
    for (const auto& [region, sign] : _signs)
        if (sign->IsSelfActive())
            byPower.emplace_back(_world->clouds.Regions()[std::size_t(region)].Power, sign);
    // Regions of equal power keep their order by number, so the choice doesn't flicker between
    // calls.
    std::ranges::stable_sort(byPower, {}, &std::pair<int, Object*>::first);
    std::vector<Vec2> taken;
    // Only signs that are seen take up room. If A overlaps B and B overlaps C, but A and C are
    // apart, then B is hidden and the other two stay.
    for (const auto& [power, sign] : byPower) {
        const Vec2 place = sign->Position();
        const bool isFree = std::ranges::none_of(taken, [&](Vec2 other) {
            return std::abs(place.x - other.x) < room.x && std::abs(place.y - other.y) < room.y;
        });
        // Hidden by scale and not switched off, because the loop above skips inactive signs and
        // this one could then never come back.
        sign->SetScale(isFree ? _signSize : 0);
        if (isFree) taken.push_back(place);
    }
}

Object* CloudsView::SignAt(Vec2 place) const {
    const auto isAt = [place](const Object& part) {
        return part.IsActive() && Area::Of(const_cast<Object&>(part)).Outer().Contains(place);
    };
    for (const auto& [region, sign] : _signs) {
        // A sign at scale 0 is still active, so the scale has to be tested as well.
        if (!sign->IsActive() || sign->Scale().x <= 0) continue;
        const Object& canvas = sign->NeedChild("Canvas");
        // The tick stands out over the panel.
        if (std::ranges::any_of(canvas.Children(), [&](const Object* part) { return isAt(*part); }) ||
            isAt(canvas.NeedChild("Common/Unlock")))
            return sign;
    }
    return nullptr;
}

void CloudsView::RefuseAt(int region) {
    const auto found = _signs.find(region);
    if (found == _signs.end()) return;
    Tween::PunchPosition(Settled(*found->second), {0.1f, 0}, 0.5f);
}

void CloudsView::Puff(CellCoords cell) {
    for (CloudRow* row : _rows)
        for (CloudRow::Cover& cover : row->covers) {
            const float far = Distance(PlaceOf(cover.cell), PlaceOf(cell));
            // The cover under the finger swells to 1.2 times its target, one at distance 1 to 1.1
            // times. It starts from the target and not from the present scale, so quick taps don't
            // add up. OnUpdate lets it sink back.
            if (far < 1.6f && !cover.isLeaving) cover.scale = cover.targetScale * (1 + 0.2f / (1 + far));
        }
    Object& puff = Owner().AddChild("Puff");
    puff.SetPosition(PlaceOf(cell));
    auto& view = puff.Add<ParticleView>("cloud_puff");
    view.SetSorting(SortingLayer("LowerDrag"), 0);
    view.DestroyWhenOver();
    _isMoving = true;
}

std::vector<float> CloudsView::Blow(const CloudOpened& opened) {
    // Quarter by quarter around the centre, and outwards.
    int left = opened.center.X, right = left, top = opened.center.Y, bottom = top;
    for (const CellCoords cell : opened.cells) {
        left = std::min(left, cell.X);
        right = std::max(right, cell.X);
        top = std::min(top, cell.Y);
        bottom = std::max(bottom, cell.Y);
    }
    const bool isRich = HasRichEffects();
    std::vector<float> delays;
    for (const CellCoords cell : opened.cells) {
        // Positive for cells left of the centre and above it. The quarters start with the upper
        // left and end with the lower left.
        const int x = opened.center.X - cell.X, y = opened.center.Y - cell.Y;
        const float quarter = y >= 0 ? (x > 0 ? 0 : 0.8f) : (x > 0 ? 2.4f : 1.6f);
        // With columns 3 to 7 open and the centre in column 5, a cell in column 7 of the centre's
        // row has far = 2 / 5 = 0.4, and its delay is 0.4 * 0.8 + 0.25 = 0.57 seconds. The + 1
        // keeps the divisors above zero.
        const float far = std::abs(float(x) / float(right - left + 1) + float(y) / float(bottom - top + 1));
        const float delay = isRich ? far * quarter + 0.25f : 0;
        // In the order of opened.cells, so that a caller can match them by index.
        delays.push_back(delay);
        for (CloudRow* row : _rows)
            for (CloudRow::Cover& cover : row->covers)
                if (cover.cell == cell && !cover.isLeaving) {
                    cover.isLeaving = true;
                    // Counts up from minus the delay and starts to blow at zero. Without rich
                    // effects it is at its end already, and the next moving update erases the
                    // cover.
                    cover.leavingFor = isRich ? -delay : blowingTime;
                    cover.leavesTo = Lerp(PlaceOf(cell), PlaceOf(opened.center), 0.5f);
                }
    }
    for (CloudRow* row : _rows)
        for (CloudRow::Cover& cover : row->covers)
            if (!cover.isLeaving) cover.targetScale = ScaleOf(cover.cell);
    if (const auto sign = _signs.find(opened.region); sign != _signs.end()) {
        Object& gone = *sign->second;
        // Taken out of the map before fitting, so that a sign it had hidden can appear at once.
        // Its own tweens must end before it shrinks, or they would go on with an object that is
        // about to be destroyed.
        _signs.erase(sign);
        FitSigns();
        Service<Tweens>().Kill(gone);
        Tween::Scale(gone, 0, 0.25f).With(Ease::InBack).OnComplete([&gone] { gone.Destroy(); });
    }
    _isMoving = true;
    return delays;
}

void CloudsView::OnUpdate() {
    // Signs can be read from far away, too.
    if (const float size = std::clamp(_camera->Size() / 4.3f, 1.f, 2.6f); size != _signSize) {
        _signSize = size;
        FitSigns();
    }
    if (!_isMoving) return;
    // Set again below by a cover that still has to move. Once none does, later updates stop at the
    // test above.
    _isMoving = false;
    const float delta = Service<Clocks>().GameDelta();
    for (CloudRow* row : _rows) {
        for (CloudRow::Cover& cover : row->covers) {
            if (cover.isLeaving) cover.leavingFor += delta;
            // The exponent makes the pace independent of the frame rate. In 0.1 seconds a swollen
            // cover loses about 33% of the difference, while one that is too small gains about
            // 14%.
            cover.scale = Lerp(cover.scale, cover.targetScale,
                               1 - std::exp(-delta * (cover.scale > cover.targetScale ? 4 : 1.5f)));
            // The scale only ever comes closer to its target, so a small rest counts as having
            // arrived.
            _isMoving |= cover.isLeaving || std::abs(cover.scale - cover.targetScale) > 0.002f;
        }
        std::erase_if(row->covers,
                      [](const CloudRow::Cover& c) { return c.isLeaving && c.leavingFor >= blowingTime; });
    }
}

} // namespace Purrfold
