// What one quest wants, how far it is and what it pays; for a level's main quest also how to make it.
#pragma once

#include "screens/quests/QuestDialog.h"

namespace Purrfold {

class QuestInfoWindow : public QuestDialog {
public:
    static constexpr const char* Id = "QuestInfoWindow";
    static constexpr const char* EventId = "EventQuestInfo"; // on an event's island: a window of its own

protected:
    void Draw() override;
    Object* Goods() override;
    virtual void ShowGoods(const StuffList& goods, Object& place);
    virtual float ContentHeight() const { return 306; }

private:
    void DrawOnce();
    void ShowSteps();
    void ShowReward();
    void ShowHowToMake();

    bool _isDrawn = false;
};

} // namespace Purrfold
