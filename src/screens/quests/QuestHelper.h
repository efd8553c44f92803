// On whatever a moving hand may point at: gives it the name that quests' marks know it by.
//
//     <QuestHelper name="play"/>                                        a quest's mark can ask for it
//     <QuestHelper name="shelf" auto-show="yes" tap-counter="shelf_1"/>  until the player has tapped it once
#pragma once

#include "engine/input/Touch.h"
#include "engine/scene/Component.h"

#include <string>
#include <vector>

namespace Purrfold {

class QuestHelper final : public Component, public IPointerClick {
public:
    std::string name; // empty: its object's own
    std::string tapCounter;
    bool autoShow = false, infinite = false, doubleTap = false;

    // Whether the hand points here without being asked.
    bool ShowsItself() const;

    void OnStarted() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnPointerClick(const Touch& touch) override;

private:
    double _lastClick = -1; // game seconds
};

// Those that can be seen now, in the order in which they came.
struct QuestHelpers {
    std::vector<Ref<QuestHelper>> shown;
    bool Contains(std::string_view name) const;
};

} // namespace Purrfold
