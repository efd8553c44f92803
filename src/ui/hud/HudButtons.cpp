/*
 * Keeps recipes for the parts around a board and builds them when a hud is shown. Adding a button
 * or a part stores no more than a callback under its place and order; ShowHudButtons later runs
 * the stored callbacks against the hud it is given. A part added after that call therefore waits
 * for the next one. The setters work on named children of the button's own object, so the template
 * has to contain them.
 */
#include "ui/hud/HudButtons.h"

#include "data/formats/CatalogueLookups.h"
#include "engine/motion/Tween.h"
#include "engine/templates/Templates.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "ui/time/CountDown.h"

#include <map>

namespace Purrfold {

namespace {

struct HudPlans {
    // A multimap, so two parts of equal order both stay, in the order in which they were added.
    std::map<HudPlace, std::multimap<int, std::function<void(Object&)>>> parts;
};

void MakeButton(const HudButtonPlan& plan, Object& place) {
    // Asked before anything is made: a refused button has no object, and its `follow` does not
    // run.
    if (plan.isShown && !plan.isShown()) return;
    auto& button = Service<Templates>().Make<HudButton>("Hud/Button", &place);
    button.Owner().name = plan.name;
    button.SetBadge("");
    button.SetPicture(plan.picture);
    button.SetText(plan.text.empty() ? "" : Translate(plan.text));
    button.SetBadge("");
    if (plan.open) button.Life() += button.Need<Button>().clicked.Connect(plan.open);
    // Comes last, so that what it sets replaces the defaults given above.
    if (plan.follow) plan.follow(button);
}

} // namespace

void AddHudPart(HudPlace place, int order, std::function<void(Object&)> make) {
    Service<HudPlans>().parts[place].emplace(order, std::move(make));
}
void AddHudButton(HudButtonPlan plan) {
    const HudPlace place = plan.place;
    const int order = plan.order;
    AddHudPart(place, order, [plan = std::move(plan)](Object& parent) { MakeButton(plan, parent); });
}

void ShowHudButtons(Object& hud) {
    const std::map<HudPlace, const char*> names{{HudPlace::Quests, "Quests"},
                                                {HudPlace::Offers, "Offers"},
                                                {HudPlace::Menu, "Menu"},
                                                {HudPlace::Corner, "Corner"}};
    // Places without parts have no entry here and are skipped. A new HudPlace needs a name in the
    // table, or at() throws.
    for (const auto& [place, parts] : Service<HudPlans>().parts)
        for (const auto& [order, make] : parts)
            Guard("Hud", [&] { make(hud.NeedChild(names.at(place))); });
}

void HudButton::SetPicture(const std::string& sprite) {
    Owner().NeedChild("Icon").Need<Image>().SetSprite(sprite);
}
void HudButton::SetText(const std::string& text) {
    Object& place = Owner().NeedChild("Text");
    place.SetActive(!text.empty());
    place.Need<Label>().SetText(text);
}
void HudButton::SetBadge(int count) {
    // 100 gives "99+", 99 gives "99"; 0 and below give an empty text, which hides the badge.
    SetBadge(count > 99 ? "99+" : count > 0 ? std::to_string(count) : "");
}
void HudButton::SetBadge(const std::string& text) {
    Object& badge = Owner().NeedChild("Badge");
    badge.SetActive(!text.empty());
    Component::SetText(badge, "Text", text);
}
void HudButton::SetShown(bool shown) {
    Owner().SetActive(shown);
}
CountDown& HudButton::Timer() const {
    return Owner().NeedChild("Timer").Need<CountDown>();
}
void HudButton::Attract() {
    Object& icon = Owner().NeedChild("Icon");
    Tween::PunchScale(Settled(icon), {0.25f, 0.25f}, 0.6f, 5);
}

} // namespace Purrfold
