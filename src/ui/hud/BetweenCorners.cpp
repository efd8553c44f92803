/*
 * Twice a second this measures the active buttons in both corners, then shrinks and shifts its
 * panel into the gap between them. If the gap is too narrow, the panel gets the whole width, and
 * the height of the buttons becomes the lift for others to read.
 */
#include "ui/hud/BetweenCorners.h"

#include "engine/platform/Screen.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Interface.h"

namespace Purrfold {

void BetweenCorners::OnStarted() {
    Fit();
    // Buttons come and go, and the window changes its shape.
    Life() += Service<Scheduler>().Every(RealSeconds{0.5}, [this] { Fit(); });
}

void BetweenCorners::Fit() {
    const Object* hud = OwnScene().FindByName("Hud");
    if (!hud) return;
    Service<Interface>().ArrangeChanged();
    Area& panel = Area::Of(Owner());
    // Reckoned in screen pixels: canvas sizes are multiplied by the scale here and divided by it
    // again at the end.
    const float middle = Service<Screen>().size.x / 2, scale = FindInParents<Canvas>()->ScaleFactor();
    const float gap = 6 * scale, wished = panel.Size().x * scale, top = panel.Size().y * scale;
    const Rect frame{gap, 0, 2 * middle - 2 * gap, top};
    float left = frame.x, right = frame.Right(), above = 0;
    const auto makeRoom = [&](std::string_view corner, auto narrow) {
        for (Object* button : hud->NeedChild(corner).Children())
            if (const Rect place = Area::Of(*button).Outer(); button->IsActive() && place.y < top) {
                narrow(place);
                above = std::max(above, place.Top());
            }
    };
    makeRoom("Corner", [&](const Rect& place) { left = std::max(left, place.Right() + gap); });
    makeRoom("Menu", [&](const Rect& place) { right = std::min(right, place.x - gap); });
    constexpr float readable = 0.8f;
    // A panel of 500 still fits into 400, at scale 0.8; with 399 it goes above the buttons.
    const bool fits = right - left >= wished * readable;
    _lift = fits ? 0 : above / scale;
    if (!fits) left = frame.x, right = frame.Right();
    const float width = std::min(wished, right - left);
    // In the middle if possible, else just beside the corner: with middle 500, left 400, right 980
    // and width 400 the center moves to 600.
    const float center = std::min(std::max(middle, left + width / 2), right - width / 2);
    Owner().SetScale(width / wished);
    panel.SetAnchoredPosition({(center - middle) / scale, panel.AnchoredPosition().y});
}

} // namespace Purrfold
