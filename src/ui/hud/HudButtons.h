// The buttons around the board. A feature adds its own once, when it is bound; every board then shows it.
//
//     AddHudButton({.name = "Shop", .place = HudPlace::Menu, .order = 20, .picture = "chest_1",
//                   .text = "ui_shop", .open = [] { Service<Doors>().shop(ShopTabType::None); }});
//
// What changes while it is there (a badge, a countdown) is the job of `follow`:
//
//     .follow = [](HudButton& button) { button.Life() += news.Connect([&](int n) { button.SetBadge(n); }); }
#pragma once

#include "engine/scene/Component.h"

#include <functional>
#include <string>

namespace Purrfold {

class CountDown;

enum class HudPlace {
    Quests, // down the left edge: what to do here
    Offers, // down the right edge: what runs for a while
    Menu,   // along the lower edge from the right corner: where to go
    Corner, // the lower left corner: leave, settings
};

class HudButton final : public Component {
public:
    void SetPicture(const std::string& sprite);
    void SetText(const std::string& text); // ready to show; empty: none
    void SetBadge(int count);              // 0 hides it
    void SetBadge(const std::string& text);
    void SetShown(bool shown);
    CountDown& Timer() const; // in place of the text
    void Attract();           // a little jump: look here
};

struct HudButtonPlan {
    std::string name;
    HudPlace place = HudPlace::Menu;
    int order = 0;                  // lower ones stand nearer to the corner where the place begins
    std::string picture, text = {}; // a sprite; a translation key
    std::function<void()> open = {};
    std::function<bool()> isShown = {}; // asked when a board opens; none: always
    std::function<void(HudButton&)> follow = {};
};

void AddHudButton(HudButtonPlan plan);
// The same for something that is more than a button: it is made below the place's row or column.
void AddHudPart(HudPlace place, int order, std::function<void(Object& place)> make);

void ShowHudButtons(Object& hud);

} // namespace Purrfold
