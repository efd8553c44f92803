// A few words with an arrow that sway below a button of the HUD until it is pressed. The words are gone once
// they can have been read: the board below them is played on.
#pragma once

#include "data/formats/MoneyName.h"
#include "engine/base/Signal.h"
#include "engine/motion/Tween.h"
#include "engine/time/Task.h"

#include <functional>
#include <string>

namespace Purrfold {

class GamePointerView final : public Component {
public:
    // Hidden at first. `target` is a button; whoever touches the words follows them.
    static GamePointerView& Below(Object& target, const std::string& text, std::function<void()> follow);
    void Show();
    void Hide();

    Signal<> clicked; // it hides by itself

private:
    void OnTouched();
    Task<> ShowWords();

    Tween _sway;
    Connection _reading;
};

// At home, at a counter that opens the shop: while nothing more fits into the purse soon, and while a film
// waits that pays for being watched.
void PointAtFullPurse(Object& counter, MoneyName money);
void PointAtVideo(Object& counter);

} // namespace Purrfold
