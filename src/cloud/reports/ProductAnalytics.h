#pragma once

#include "cloud/reports/ReportJson.h"
#include "engine/time/Task.h"
#include "framework/startup/GameService.h"

namespace Purrfold {

// Events with flat properties, for those who build the game. They go out in bundles, the last one
// when the game is closed; what nobody took by then waits for the next run.
class ProductAnalytics final : public GameService<IGameService> {
public:
    void Initialize() override;
    bool IsUsed() const; // there is an address

    void LogEvent(std::string_view name, Json properties);
    void SetUserProperties(Json properties);
    void LogRevenue(std::string_view productId, int quantity, double price, Json properties);

private:
    void Add(Json record);
    void SendSoon();
    Task<> Send();
    Task<> SendLast();
    void Restore();
    void Keep() const;

    Json _waiting = Json::array(), _onItsWay = Json::array();
    Connection _timer, _sending;
    Lifetime _life;
};

} // namespace Purrfold
