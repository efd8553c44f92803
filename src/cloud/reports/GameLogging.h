#pragma once

#include "state/outside/Reporting.h"

#include <deque>

namespace Purrfold {

class EventCollector;
class ProductAnalytics;

// Hands each report to those whom the table names. What the player did before he agreed is told to nobody.
class GameLogging final : public IGameLogging {
public:
    GameLogging(EventCollector& collector, ProductAnalytics& analytics);

    void OnAnyEvent(std::string_view eventName, const LogValues& values = {}) override;
    void SetUserProperties(const LogValues& values) override;
    void LogRevenue(std::string_view productId, double dollars, const LogValues& values) override;
    void SessionStart() override;

private:
    struct Earmarked {
        std::string event, record;
        std::int64_t time; // server milliseconds
    };
    void Tell(std::string_view eventName, const LogValues& values);
    void TellCollector(std::string event, std::string record);

    EventCollector& _collector;
    ProductAnalytics& _analytics;
    std::deque<Earmarked> _earmarked; // until the player is loaded
    bool _isStartingSession = false;
};

} // namespace Purrfold
