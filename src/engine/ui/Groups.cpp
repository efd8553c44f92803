/*
 * Lets one part act on the whole tree below it: on painting through Enter and Leave, on touches
 * through LetsTouchIn, on use through AllowsUse.
 */
#include "engine/ui/Groups.h"

#include "engine/draw/WorldView.h"

namespace Purrfold {

bool AlphaGroup::AllowsUse(const Object& object) {
    for (const Object* above = &object; above; above = above->Parent())
        if (const auto* group = above->Find<AlphaGroup>())
            if (group->IsEnabled() && !group->_interactable) return false;
    return true;
}

void ClipMask::Enter(Brush& brush) {
    const Rect area = BoundsOf(OwnArea().Local(), brush.toFrame * Owner().WorldTransform());
    brush.clip = brush.clip.Intersection(area);
    brush.painter.PushClip(area);
}
void ClipMask::Leave(Brush& brush) {
    // Only the painter's clip is taken back; PaintTree restores brush.clip from its own copy.
    brush.painter.PopClip();
}

bool ClipMask::LetsTouchIn(Vec2 framePoint, const Transform& toFrame) const {
    return BoundsOf(OwnArea().Local(), toFrame).Contains(framePoint);
}

} // namespace Purrfold
