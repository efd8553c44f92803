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
    const float middle = Service<Screen>().size.x / 2, scale = FindInParents<Canvas>()->ScaleFactor();
    const float gap = 6 * scale, wished = panel.Size().x * scale, top = panel.Size().y * scale;
    float left = gap, right = 2 * middle - gap;
    for (Object* button : hud->NeedChild("Corner").Children())
        if (const Rect place = Area::Of(*button).Outer(); button->IsActive() && place.y < top)
            left = std::max(left, place.Right() + gap);
    for (Object* button : hud->NeedChild("Menu").Children())
        if (const Rect place = Area::Of(*button).Outer(); button->IsActive() && place.y < top)
            right = std::min(right, place.x - gap);
    const float width = std::min(wished, std::max(right - left, wished / 2));
    const float center = std::min(std::max(middle, left + width / 2), right - width / 2);
    Owner().SetScale(width / wished);
    panel.SetAnchoredPosition({(center - middle) / scale, panel.AnchoredPosition().y});
}

} // namespace Purrfold
