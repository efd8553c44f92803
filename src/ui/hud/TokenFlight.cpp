/*
 * Accounts for gains that a counter must not show yet, and animates them. An amount passes from
 * awaited to in flight when Fly is called, and leaves the sum as its tokens land; if Fly does not
 * come in time, `missed` hands the rest back to the counter. Listeners read OnTheWay, so the sums
 * are lowered before a signal is sent.
 */
#include "ui/hud/TokenFlight.h"

#include "engine/base/Random.h"
#include "engine/motion/Tween.h"
#include "engine/sound/Sounds.h"
#include "engine/ui/Image.h"

namespace Purrfold {

namespace {
constexpr int MAX_PARTICLES_AMOUNT = 10;
constexpr float CURRENCY_APPEAR_TIME = 0.3f, CURRENCY_MOVE_TO_ICON_TIME = 0.8f;
} // namespace

void TokenFlight::Await(int amount, GameSeconds patience) {
    // Amounts add up, and giving up releases the whole sum, not just the latest part.
    _awaited += amount;
    // The board may be left, or show something else.
    _givingUp = Service<Scheduler>().After(patience, [this] {
        if (const int never = std::exchange(_awaited, 0)) missed(never);
    });
}

void TokenFlight::Fly(Vec2 from, int amount) {
    // What the number shows already flies for the looks of it only.
    const int counted = std::min(_awaited, amount);
    _awaited -= counted;
    _inFlight += counted;
    // At least one token flies, even for 0. With 25 awaited and an amount of 25, ten tokens fly:
    // nine carry 2 and the last carries the remaining 7, so the shares add up to exactly what was
    // counted.
    const int tokens = std::clamp(amount, 1, MAX_PARTICLES_AMOUNT), share = counted / tokens;
    for (int i = 0; i < tokens; ++i)
        Launch(from, i, i < tokens - 1 ? share : counted - (tokens - 1) * share);
}

void TokenFlight::Launch(Vec2 from, int place, int share) {
    Object& token = Owner().NeedChild("Landing").AddChild("Token");
    auto& image = token.Add<Image>();
    image.SetSprite(Owner().NeedChild("Icon").Need<Image>().Shown());
    image.SetKeepsAspect(true);
    image.SetCatchesTouch(false);
    image.OwnArea().SetSize({44, 44});
    token.SetWorldPosition(from);
    token.SetScale(0.3f);
    auto& random = Service<Random>();
    // The square root spreads the points evenly over the disc; without it they would crowd around
    // its middle.
    const float angle = random.Range(0.f, 2 * Pi), radius = 50 * std::sqrt(random.Range(0.f, 1.f));
    const Vec2 out = token.Position() + Vec2{std::cos(angle), std::sin(angle)} * radius;
    // Tokens set off for the counter one after another: the first after 0.3 s, the tenth 0.9 s
    // later, landing at about 2 s. The target {} is the origin of "Landing", their parent.
    Sequence(token)
        .Append(Tween::Move(token, out, CURRENCY_APPEAR_TIME).With(Ease::OutCirc))
        .Join(Tween::Scale(token, 1.15f, CURRENCY_APPEAR_TIME))
        .Interval(0.1f * float(place))
        .Append(Tween::Move(token, {}, CURRENCY_MOVE_TO_ICON_TIME).With(Ease::InCubic))
        .Join(Tween::Scale(token, 0.9f, CURRENCY_MOVE_TO_ICON_TIME).With(Ease::InCubic))
        .Call([this, &token, share] {
            token.Destroy();
            Land(share);
        });
}

void TokenFlight::Land(int share) {
    // Lowered before `landed`, so that a listener reading OnTheWay already counts this share as
    // arrived.
    _inFlight -= share;
    landed();
    Service<Sounds>().Play("coin", {.volume = 0.35f, .minPitch = 0.95f, .maxPitch = 1.15f});
}

} // namespace Purrfold
