// A quest of an event's island: its things and cats as cards, and the event's great prize when there is room.
#pragma once

#include "screens/quests/QuestInfoWindow.h"

namespace Purrfold {

class EventQuestInfo final : public QuestInfoWindow {
public:
    static constexpr const char* Id = QuestInfoWindow::EventId;

protected:
    void Draw() override;
    void ShowGoods(const StuffList& goods, Object& place) override;
    float ContentHeight() const override { return 362; }
};

} // namespace Purrfold
