// More seconds for a speed level, dearer each time; the first may be free.
#pragma once

#include "data/formats/StuffMoney.h"
#include "framework/windows/Popup.h"

namespace Purrfold {

struct LevelProgressState;
struct SpeedLevelData;

class SuggestOvertimeWindow final : public Popup<SuggestOvertimeWindow> {
public:
    static constexpr const char* Id = "SuggestOvertimeWindow";
    struct Args {
        const SpeedLevelData* play = nullptr;
        LevelProgressState* progress = nullptr;
    };
    void SetArgs(const Args& args);
    void TurnAway() override {} // the level may be lost with it: only the cross will do
    // Empty: it is free.
    static MoneyList GetPrice(const SpeedLevelData& play, const LevelProgressState& progress);

private:
    Task<> OnActionBtnClick();

    Args _args;
    MoneyList _price; // as it is shown
};

} // namespace Purrfold
