/*
 * Draws one unit as a skeleton that trails behind the unit's own place. `Show` ties the figure to
 * its unit, and `Follow` then compares the two each frame: inside or outside, position, gait or
 * gesture, progress of work, and the thing in its paws. The unit decides and the figure copies,
 * remembering what it showed last so that it acts on changes only. Bubbles and bars are children
 * of the figure, so they shrink and grow with it unless their own scale makes up for that.
 */
#include "agents/view/UnitFigure.h"

#include "agents/WorldAgents.h"
#include "board/World.h"
#include "board/view/BoardSpace.h"
#include "board/view/ItemView.h"
#include "data/catalogue/ItemLoader.h"
#include "data/texts/TranslateManager.h"
#include "engine/draw/SkeletonView.h"
#include "engine/draw/SpriteView.h"
#include "engine/draw/WorldCamera.h"
#include "engine/motion/Tween.h"
#include "engine/templates/Templates.h"
#include "engine/ui/Slider.h"
#include "framework/scene/AnimConstants.h"

namespace Purrfold {

namespace {
constexpr float headHeight = 1.25f; // of a figure of size 1

// Words can be read from afar, too.
float SizeOfWords() {
    // Words grow with the view but never shrink below 1: at an orthographic size of 7.2 they are
    // doubled, at 2 they stay as they are.
    constexpr float usualView = 3.6f;
    const WorldCamera* camera = Service<WorldView>().MainCamera();
    return camera ? std::max(1.f, camera->OrthographicSize() / usualView) : 1;
}
} // namespace

void UnitFigure::SetSize(float size) {
    _size = size;
    Owner().SetScale(size);
}

void UnitFigure::Show(Unit& unit) {
    _unit = &unit;
    Owner().SetPosition(Standpoint());
    Owner().SetScale(_size);
    _isInside = unit.isHidden;
    Owner().SetActive(!_isInside);
    auto& figure = Need<SkeletonView>();
    // The place picks a starting moment within three seconds: at (2, 1) it is 14.6 + 3.1 = 17.7,
    // which leaves 2.7. Neighbours therefore breathe out of step.
    figure.player.SetTime(
        std::fmod(std::abs(unit.Place().x * 7.3f + unit.Place().y * 3.1f), 3.f)); // no choir
    figure.SetFlip(unit.looksLeft);
    Life() += figure.player.event.Connect([this](const std::string& moment) {
        if (moment == "snore") Snore();
    });
}

Vec2 UnitFigure::Standpoint() const {
    return FromSaved(_unit->Place().x, _unit->Place().y) + _aside - Vec2{0, feet};
}

void UnitFigure::Follow(float seconds) {
    if (!_unit) return;
    // The change is acted on once. While the unit is inside, nothing below runs, so the figure
    // stays where it went in.
    if (_isInside != _unit->isHidden) {
        _isInside = _unit->isHidden;
        _isInside ? GoInside() : StepOutside();
    }
    if (_isInside) return;
    Move(seconds);
    Gesture();
    FollowWork();
    if (SpriteView* carried = _carriedSprite.Get())
        carried->Owner().SetWorldPosition(Need<SkeletonView>().BoneInWorld("carry"));
}

// Behind its unit by a hair, so that no step is a jerk.
void UnitFigure::Move(float seconds) {
    // A held figure goes to the bare place, without `_aside` and `feet`, because it hangs from the
    // finger and does not stand.
    const Vec2 target = _isHeld ? FromSaved(_unit->Place().x, _unit->Place().y) : Standpoint();
    // The share of the way covered depends on the time passed, not on the number of frames. At
    // 1/60 s it is about 0.21, and 0.39 while held; a long frame comes close to 1 but never
    // overshoots.
    const float nearness = 1 - std::exp(-seconds * (_isHeld ? 30.f : 14.f));
    Owner().SetPosition(Lerp(Owner().Position(), target, nearness));
    auto& figure = Need<SkeletonView>();
    figure.SetFlip(_unit->looksLeft);
    // While held, the layer that `Lift` chose must stay. The first frame after letting go puts the
    // figure back among the things of its row.
    if (!_isHeld) figure.SetSorting(SortingLayer("ItemsClouds"), ItemOrder(_unit->Cell()) + 100);
    _walkedAgo = _unit->isWalking ? 0 : _walkedAgo + seconds;
}

void UnitFigure::Gesture() {
    auto& player = Need<SkeletonView>().player;
    constexpr float pause = 0.1f;
    const Unit::Gesture& gesture = _unit->Doing();
    // A halt shorter than a tenth of a second still counts as walking, so the legs don't stop
    // between two stretches of a path.
    if (_walkedAgo < pause && !_isHeld) {
        const World* world = World::Find();
        // Over water and fog they ride a little cloud.
        const bool isOnLand = !world || world->board.IsUsable(_unit->Cell());
        const char* gait = !isOnLand && player.Has(AnimConstants::CAT_FLYING) ? AnimConstants::CAT_FLYING
                           : !_carried.empty() && player.Has("carry")         ? "carry"
                                                                              : "walk";
        if (player.Playing() != gait) player.Play(gait);
        // Forgets which gesture was shown, so that the current one starts afresh after the walk
        // although its count is unchanged.
        _gesture = -1;
    } else if (_gesture != gesture.count) {
        _gesture = gesture.count;
        // A skeleton without this clip idles instead. A clip that doesn't loop is followed by
        // idling, except death, which must not end in a living pose.
        if (!player.Play(gesture.clip, gesture.isLooping ? Looping::Yes : Looping::No)) player.Play("idle");
        if (!gesture.isLooping && gesture.clip != AnimConstants::ENEMY_DIED) player.PlayNext("idle");
    }
}

void UnitFigure::Snore() {
    Object& sound = Service<Templates>().Instantiate("Agents/Snore", &Owner());
    const Vec2 start{_unit && _unit->looksLeft ? -0.3f : 0.3f, 0.7f};
    sound.SetPosition(start);
    sound.SetScale(0.4f);
    constexpr float rising = 1.8f;
    Sequence(sound)
        .Append(Tween::Move(sound, start + Vec2{0.15f, 0.7f}, rising).With(Ease::OutQuad))
        .Join(Tween::Scale(sound, 1.1f, rising))
        .Join(Tween::Fade(sound.Need<DrawGroup>(), 0, rising).With(Ease::InQuad))
        .Call([&sound] { sound.Destroy(); });
}

void UnitFigure::FollowWork() {
    if (_unit->progress < 0) {
        if (_progress) _progress->Destroy();
        return;
    }
    if (!_progress) {
        Object& bar = Service<Templates>().Instantiate("Agents/Progress", &Owner());
        bar.SetPosition({0, headHeight});
        // Undoes the scale of the figure: at size 0.8 the bar gets 1.25 and looks as large as on
        // any other unit.
        bar.SetScale(1 / _size);
        _progress = bar;
    }
    _progress->Child("Canvas/Bar")->Need<ProgressBar>().SetValue(_unit->progress);
}

void UnitFigure::GoInside() {
    Service<Tweens>().Kill(Owner());
    Tween::Scale(Owner(), 0, 0.3f).With(Ease::InBack).OnComplete([this] { Owner().SetActive(false); });
}
void UnitFigure::StepOutside() {
    // The shrinking of `GoInside` may still run; left alone, its end would switch the figure off
    // again after it has come out.
    Service<Tweens>().Kill(Owner());
    Owner().SetActive(true);
    // Jumps to the place, since `Move` was not called while the unit was inside.
    Owner().SetPosition(Standpoint());
    Appear();
}

void UnitFigure::Appear() {
    Owner().SetScale(0);
    Tween::Scale(Owner(), _size, 0.45f).With(Ease::OutBack);
}

Vec2 UnitFigure::Middle() const {
    return Owner().Position() + Vec2{0, _middle * _size};
}
bool UnitFigure::IsAt(Vec2 place) const {
    return Owner().IsActive() && Distance(Middle(), place) < _reach * _size;
}

void UnitFigure::SetPace(float pace) {
    Need<SkeletonView>().player.SetTimeScale(pace);
}

void UnitFigure::Lift(bool isHeld) {
    _isHeld = isHeld;
    // Only lifting sets the layer here; `Move` gives the usual one back.
    if (isHeld) Need<SkeletonView>().SetSortingLayer(SortingLayer("ItemsDrag"));
}

void UnitFigure::SetCarried(const std::string& item) {
    if (item == _carried) return;
    _carried = item;
    // The old thing goes first, so an empty or unknown name leaves the paws empty.
    if (_carriedSprite) _carriedSprite->Owner().Destroy();
    const ItemData* data = ItemLoader::Instance().Get(item);
    if (!data) return;
    Object& object = Owner().AddChild("Carried");
    auto& sprite = object.Add<SpriteView>(data->Image ? data->Image.Name() : data->Name);
    sprite.SetSorting(SortingLayer("ItemsClouds"), Need<SkeletonView>().Order() + 1);
    constexpr float size = 0.46f;
    const float scale = sprite.Shown() ? ScaleToFit(*sprite.Shown(), size) : size;
    object.SetScale(0);
    Tween::Scale(object, scale, 0.3f).With(Ease::OutBack);
    _carriedSprite = sprite;
}

void UnitFigure::Say(const std::string& key) {
    if (_speech) _speech->Destroy();
    Object& bubble = Service<Templates>().Instantiate("Agents/Speech", &Owner());
    // With words doubled and a figure of size 0.8, the bubble gets scale 2.5 and stands 0.45
    // higher, which keeps its lower edge off the head.
    const float size = SizeOfWords() / _size;
    const Vec2 place{0, headHeight + 0.3f * (size - 1)}; // it grows upwards
    bubble.SetPosition(place);
    SetText(bubble, "Canvas/Panel/Text", Service<ITranslateManager>().Get(key));
    bubble.SetScale(0);
    auto& group = bubble.Need<DrawGroup>();
    Sequence(bubble)
        .Append(Tween::Scale(bubble, size, 0.25f).With(Ease::OutBack))
        .Interval(1)
        .Append(Tween::Move(bubble, place + Vec2{0, 1}, 1).With(Ease::OutQuad))
        .Join(Tween::Fade(group, 0, 1))
        .Call([&bubble] { bubble.Destroy(); });
    _speech = bubble;
}

void UnitFigure::ShowLives(float part) {
    if (_lives) _lives->Destroy();
    Object& bar = Service<Templates>().Instantiate("Agents/Lives", &Owner());
    // Divided by the size, the gap above the bar of work is 0.22 in the world for small and large
    // figures alike.
    bar.SetPosition({0, headHeight + 0.22f / _size}); // above its work
    bar.SetScale(1 / _size);
    bar.Child("Canvas/Bar")->Need<ProgressBar>().SetValue(part);
    Sequence(bar).Interval(2).Append(Tween::Scale(bar, 0, 0.2f).With(Ease::InQuad)).Call([&bar] {
        bar.Destroy();
    });
    _lives = bar;
    Tween::PunchScale(Settled(Owner()), {0.12f, -0.16f}, 0.35f, 3);
}

} // namespace Purrfold
