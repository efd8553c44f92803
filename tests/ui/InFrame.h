// Whether all that a window shows keeps inside the frame, in whichever language.
#pragma once

#include "engine/platform/Screen.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"

namespace Purrfold {

// Outside of the frame, in frame points. What scrolls may.
inline bool LeavesFrame(const Area& area) {
    if (area.FindInParents<ScrollView>()) return false;
    const Rect place = area.Outer();
    const Vec2 frame = Service<Screen>().size;
    return place.x < -1 || place.y < -1 || place.Right() > frame.x + 1 || place.Top() > frame.y + 1;
}

inline void ExpectInFrame(const Object& window) {
    std::vector<Label*> texts;
    window.CollectInChildren(texts);
    std::vector<Button*> buttons;
    window.CollectInChildren(buttons);
    for (const Label* text : texts)
        EXPECT_FALSE(text->IsActive() && LeavesFrame(text->OwnArea())) << text->Text();
    for (const Button* button : buttons)
        EXPECT_FALSE(button->IsActive() && button->Owner().name != "Shade" && LeavesFrame(button->OwnArea()))
            << button->Owner().name;
}

} // namespace Purrfold
