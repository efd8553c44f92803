#include "screens/quests/ReceivedMark.h"

#include "engine/motion/Tween.h"
#include "engine/ui/Area.h"
#include "engine/ui/Groups.h"

#include <algorithm>

namespace Purrfold {

void ShowCheck(Object& check, bool isShown) {
    check.SetActive(isShown);
}

void StampCheck(Object& check, Object& goods, float delay) {
    // A whole row of goods grows by as many points as a single thing, and so stays clear of its caption.
    constexpr float stampSeconds = 0.3f, growth = 30;
    const float punch = growth / std::max(100.f, Area::Of(goods).Size().x);
    Tween::PunchScale(Settled(goods), {punch, punch}, 1.5f, 3, 1).Delay(delay);
    check.SetActive(true);
    check.SetScale(2);
    AlphaGroup* group = check.Find<AlphaGroup>();
    if (!group) group = &check.Add<AlphaGroup>();
    group->SetAlpha(0);
    Tween::Scale(check, 1, stampSeconds).With(Ease::InQuad).Delay(delay);
    Tween::Fade(*group, 1, stampSeconds).Delay(delay);
}

} // namespace Purrfold
