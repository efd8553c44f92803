// What one quest wants, how far it is and what it pays; for a level's main quest also how to make it.
#pragma once

#include "screens/quests/QuestDialog.h"

namespace Purrfold {

class QuestInfoWindow final : public QuestDialog {
public:
    static constexpr const char* Id = "QuestInfoWindow";
    static constexpr const char* EventId = "EventQuestInfo"; // on an event's island

protected:
    void Draw() override;
    Object* Goods() override;

private:
    void DrawOnce();
    void ShowReward();
    void ShowHowToMake();

    bool _isDrawn = false;
};

} // namespace Purrfold
