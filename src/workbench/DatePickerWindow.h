// Chooses the date and time, on the device's own clock, that the game takes as the present.
#pragma once

#include "engine/base/Result.h"
#include "engine/time/Clocks.h"
#include "framework/windows/Popup.h"

namespace Purrfold {

class DatePickerWindow final : public Popup<DatePickerWindow> {
public:
    static constexpr const char* Id = "DatePickerWindow";
    using Args = NoArgs;
    DatePickerWindow() { SetTiming({.appear = 0.75f, .disappear = 0.5f, .shrinking = Ease::InBack}); }
    void SetArgs(const Args&);

    enum DateInterval { Hour, Minute, Day, Month, Year, DateIntervals };
    // Fails for a day that its month doesn't have.
    static Purrfold::Result<WallTime> DateOf(const int (&parts)[DateIntervals]);

private:
    void Turn(DateInterval interval, int by);
    void ChangeDate();
    std::optional<int> Read(DateInterval interval) const;
    void Write(DateInterval interval, int value);
};

} // namespace Purrfold
