/*
 * Puts short-lived sprites, particles and numbers over the board, as children of one parent
 * object. Burst makes the particle objects and Make the plain sprites; the other effects build on
 * these two or on a score template and animate the result with tweens. What they make removes
 * itself, when its particles are over or at the end of its tween, so callers need not clean up.
 * Particle settings are kept between calls, by effect name. Money makes no object here and only
 * signals the interface.
 */
#include "board/view/BoardEffects.h"

#include "board/view/BoardSpace.h"
#include "board/view/ItemView.h"
#include "engine/draw/SpriteView.h"
#include "engine/draw/WorldCamera.h"
#include "engine/motion/Tween.h"
#include "engine/platform/Screen.h"
#include "engine/sound/Sounds.h"
#include "engine/templates/Templates.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "framework/scene/PerformanceManager.h"

namespace Purrfold {

namespace {
// Above the orders that ItemOrder gives to a board of usual size: row 100 in column 0 gets 100 *
// 800 - 32000 = 48,000.
constexpr int overItems = 50'000;
} // namespace

// Without a performance manager the device counts as strong; with one, any level but High turns
// the extras off.
bool HasRichEffects() {
    const auto* performance = GameContext::Current().Find<IPerformanceManager>();
    return !performance || performance->PerformanceState().Value() == Performance::High;
}

// Settings are loaded when a name is first used. If that fails, the reason is logged and empty
// settings are kept under the name, so the load is not tried again. Weak devices get a view too,
// with rate 0, so callers can use the result without asking.
ParticleView& BoardEffects::Burst(const std::string& effect, Vec2 place, float scale) {
    auto known = _settings.find(effect);
    if (known == _settings.end()) {
        auto settings = ParticleSettings::Load(effect);
        if (!settings) LogError("[BoardEffects] " + settings.Reason());
        known = _settings.emplace(effect, settings ? std::move(*settings) : ParticleSettings{}).first;
    }
    Object& object = _parent.AddChild(effect);
    object.SetPosition(place);
    object.SetScale(scale);
    auto& view = object.Add<ParticleView>(HasRichEffects() ? known->second
                                                           : ParticleSettings{.rate = 0}); // over at once
    view.SetSorting(SortingLayer("ItemsClouds"), overItems);
    view.DestroyWhenOver();
    return view;
}

void BoardEffects::GlowBelow(Object& item) {
    if (!HasRichEffects()) return;
    auto& view = Burst("item_glow", {});
    // The burst was made at {0, 0}, and keeping that as its local place puts it on the item's own
    // origin.
    view.Owner().SetParent(&item, KeepPlace::Local);
    view.SetSorting(SortingLayer("ItemsClouds"), item.Need<ItemView>().Order() - 1);
}

void BoardEffects::Whirl(Vec2 place) {
    constexpr float seconds = 3, size = 2.6f, turns = 2;
    Object& whirl = Burst("cloud_wind", place, 0.1f).Owner();
    Tween::Rotate(whirl, -360 * turns, seconds).With(Ease::Linear);
    Sequence(whirl)
        .Append(Tween::Scale(whirl, size, seconds / 2).With(Ease::OutQuad))
        .Append(Tween::Scale(whirl, 0, seconds / 2).With(Ease::InQuad))
        .Call([&whirl] { whirl.Destroy(); });
}

Object& BoardEffects::Make(Vec2 place, std::string_view sprite, Color color, int order) {
    Object& object = _parent.AddChild(std::string(sprite));
    object.SetPosition(place);
    auto& view = object.Add<SpriteView>(sprite);
    view.SetTint(color);
    view.SetSorting(SortingLayer("ItemsClouds"), order);
    return object;
}

void BoardEffects::Ring(Vec2 place, Color color, float size, float delay) {
    // The sprite exists at once but stays transparent until the delay is over and the first Call
    // colours it.
    Object& ring = Make(place, "merge_ring", color.WithAlpha(0), overItems - 1);
    ring.SetScale(0.3f);
    auto& view = ring.Need<SpriteView>();
    Sequence(ring)
        .Interval(delay)
        .Call([&view, color] { view.SetTint(color); })
        .Append(Tween::Scale(ring, size, 0.5f).With(Ease::OutCubic))
        .Join(Tween::Fade(view, 0, 0.5f).With(Ease::InQuad))
        .Call([&ring] { ring.Destroy(); });
}

void BoardEffects::Flash(Vec2 place, Color color, float size) {
    // Neighbours in a row are 10 apart, so 5 less falls between them: the item at (3, 2) has
    // -30430, its flash -30435 and the item at (4, 2) -30440.
    Object& flash = Make(place, "glow", color, ItemOrder(CellAt(place)) - 5); // behind what appears there
    flash.SetScale(size * 0.4f);
    Sequence(flash)
        .Append(Tween::Scale(flash, size, 0.35f).With(Ease::OutQuad))
        .Join(Tween::Fade(flash.Need<SpriteView>(), 0, 0.35f).With(Ease::InQuad))
        .Call([&flash] { flash.Destroy(); });
}

void BoardEffects::Score(Vec2 place, const std::string& text, Color color, float delay) {
    Object& score = Service<Templates>().Instantiate("Terrains/Score", &_parent);
    score.SetPosition(place + Vec2{0, 0.35f});
    auto& label = *score.FindInChildren<Label>();
    label.SetText(text);
    label.SetColor(color);
    // Size 0 hides the number until its delay is over.
    score.SetScale(0);
    Sequence(score)
        .Interval(delay)
        .Append(Tween::Scale(score, 1, 0.25f).With(Ease::OutBack))
        .Join(Tween::Move(score, place + Vec2{0, 0.95f}, 0.9f).With(Ease::OutCubic))
        .Append(Tween::Fade(label, 0, 0.3f))
        .Call([&score] { score.Destroy(); });
}

void BoardEffects::Money(Vec2 place, MoneyName name, int amount) {
    const WorldCamera* camera = Service<WorldView>().MainCamera();
    if (camera && amount > 0 && HasRichEffects())
        Service<RewardGoals>().moneySetsOut(name, camera->WorldToScreen(place), amount);
}

void BoardEffects::Spark(Vec2 from, Vec2 to, float seconds, Color color, std::function<void()> onArrival) {
    Object& spark = Make(from, "glow", color, overItems);
    spark.SetScale(0.65f);
    auto& trail = Burst("spark_trail", from);
    trail.SetColors(color, Color{});
    Object& tail = trail.Owner();
    // A quarter of the way's length, at right angles to it. The sign follows the direction, so the
    // path bows upwards both ways: {4, 0} and {-4, 0} both give {0, 1}.
    const Vec2 way = to - from, side = Vec2{-way.y, way.x} * (from.x < to.x ? 0.25f : -0.25f);
    Tween::Make(spark, seconds,
                [&spark, tail = Ref<Object>(tail), from, to, side](float t) {
                    // The sine is 0 at both ends and 1 halfway, so the arc starts and ends exactly
                    // on the two places.
                    spark.SetPosition(Lerp(from, to, t) + side * std::sin(t * Pi));
                    if (tail) tail->SetPosition(spark.Position());
                })
        .With(Ease::InOutQuad)
        .OnComplete([&spark, tail = Ref<Object>(tail), onArrival = std::move(onArrival)] {
            // The trail may be gone before the spark, on weak devices above all, hence the Ref. If
            // it still lives it only stops emitting, and goes by itself once it is over.
            if (tail) tail->Need<ParticleView>().StopEmitting();
            if (onArrival) onArrival();
            spark.Destroy();
        });
}

} // namespace Purrfold
