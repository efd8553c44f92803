// A frame around one quest's panel, for screens that open a quest without the board's list.
#pragma once

#include "screens/quests/QuestDialog.h"

namespace Purrfold {

class QuestWindow final : public QuestDialog {
public:
    static constexpr const char* Id = "QuestWindow";

protected:
    void Draw() override;
    Object* Goods() override;
    void OnFocus(bool hasFocus) override;

private:
    void DrawOnce();

    bool _isDrawn = false;
};

} // namespace Purrfold
