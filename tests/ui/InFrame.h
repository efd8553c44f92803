// Whether all that a window shows keeps inside the frame and can be read, in whichever language.
#pragma once

#include "engine/draw/FramePainter.h"
#include "engine/platform/Screen.h"
#include "engine/ui/Button.h"
#include "engine/ui/Interface.h"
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
    Service<Interface>().ArrangeChanged();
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

// What it paints, without its children; in pixels from the top left.
inline Rect PaintedBy(UiPart& part) {
    FramePainter painter(Service<Pages>());
    const Vec2 frame = Service<Screen>().size;
    painter.Begin(frame, 1, {});
    Brush brush{painter, {}, {0, 0, frame.x, frame.y}};
    part.Paint(brush, part.Owner().WorldTransform());
    const auto& corners = painter.Frame().corners;
    if (corners.empty()) return {};
    const auto x = std::ranges::minmax(corners, {}, &FrameGeometry::Corner::x);
    const auto y = std::ranges::minmax(corners, {}, &FrameGeometry::Corner::y);
    return {x.min.x, y.min.y, x.max.x - x.min.x, y.max.y - y.min.y};
}

// No picture and no other text lies over a text.
inline void ExpectUncovered(const Object& window) {
    Service<Interface>().ArrangeChanged();
    std::vector<UiPart*> parts; // in the order of painting
    window.CollectInChildren(parts);
    std::vector<std::pair<Label*, Rect>> texts;
    for (UiPart* part : parts) {
        if (!part->IsActive()) continue;
        const Rect painted = PaintedBy(*part);
        for (const auto& [text, words] : texts)
            EXPECT_FALSE(painted.Overlaps(words)) << part->Owner().name << " covers " << text->Text();
        if (auto* text = dynamic_cast<Label*>(part)) texts.emplace_back(text, painted);
    }
}

} // namespace Purrfold
