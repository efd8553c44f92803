/*
 * Moves the shop's panel between its resting place and a spot below the screen, and fades the
 * shade with it. Appear and Disappear both call Prepare, which measures once, then set what may be
 * touched and leave the motion to Slide. The caller's callback runs when the motion ends, or at
 * once if none is wanted.
 */
#include "shop/window/ShopSlide.h"

#include "engine/ui/Groups.h"
#include "engine/ui/Image.h"
#include "engine/ui/Interface.h"

namespace Purrfold {

namespace {
constexpr Vec2 below{0, -1035};
constexpr Color unseen{0, 0, 0, 0};
} // namespace

void ShopSlide::Prepare(Object& window) {
    // A second pass would take the lowered place for the resting one and the clear tint for the
    // shade's colour.
    if (_panel) return;
    Object& panel = window.NeedChild("Window");
    _panel = &Area::Of(panel);
    _touches = panel.Find<AlphaGroup>();
    if (!_touches) _touches = &panel.Add<AlphaGroup>();
    _shade = &window.NeedChild("Shade").Need<Image>();
    _rest = _panel->AnchoredPosition();
    _shadeColor = _shade->Tint();
    _panel->SetAnchoredPosition(_rest + below);
    _shade->SetTint(unseen);
    _touches->SetInteractable(false);
}

void ShopSlide::Appear(Component& owner, Immediately immediately, std::function<void()> shown) {
    Prepare(owner.Owner());
    Service<Interface>().sound("popup_open");
    _shade->SetCatchesTouch(true); // the board behind it rests
    _touches->SetBlocksTouches(true);
    Slide(owner, immediately, true, [this, shown = std::move(shown)] {
        _touches->SetInteractable(true);
        shown();
    });
}

void ShopSlide::Disappear(Component& owner, Immediately immediately, std::function<void()> gone) {
    Prepare(owner.Owner());
    // Touches end before the panel moves, while Appear allows them only after it has arrived.
    _touches->SetInteractable(false);
    _touches->SetBlocksTouches(false);
    _shade->SetCatchesTouch(false);
    Slide(owner, immediately, false, std::move(gone));
}

void ShopSlide::Slide(Component& owner, Immediately immediately, bool isAppearing,
                      std::function<void()> ended) {
    // The old motion must not pull against the new one when the shop is closed while still
    // opening.
    _tween.Kill();
    const Vec2 to = isAppearing ? _rest : _rest + below;
    const Color shade = isAppearing ? _shadeColor : unseen;
    if (immediately == Immediately::Yes) {
        _panel->SetAnchoredPosition(to);
        _shade->SetTint(shade);
        return ended();
    }
    const float seconds = isAppearing ? 0.5f : 0.3f;
    const Sequence moving(owner);
    moving.Insert(0,
                  Tween::MoveAnchored(*_panel, to, seconds).With(isAppearing ? Ease::OutQuad : Ease::InQuad));
    // The shade takes half the time: 0.25 of 0.5 seconds coming, 0.15 of 0.3 going.
    moving.Insert(0, Tween::Color(*_shade, shade, seconds / 2).With(Ease::Linear));
    moving.OnComplete(std::move(ended));
    _tween = moving;
}

} // namespace Purrfold
