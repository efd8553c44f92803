// Gives the player power for the time that has passed, while the camp, the nursery or the map is shown.
#pragma once

#include "data/formats/StuffMoney.h"
#include "engine/base/Connection.h"
#include "engine/time/ServerTime.h"

#include <optional>

namespace Purrfold {

class PowerReplenishment {
public:
    void Start(); // also when the application comes back
    void Stop();

    static MoneyList GetIncreasePowerToMaxPrice();
    static std::int64_t SecondsToNext();
    static std::optional<ServerTime> FullAt(); // none when it is

private:
    int GiveWhatIsDue(); // and waits for the next

    Connection _next;
};

} // namespace Purrfold
