// When each running quest began, kept on the device: reports tell how long it took.
#pragma once

#include "state/Clock.h"

#include <map>
#include <string>

namespace Purrfold {

class QuestTimes {
public:
    QuestTimes();

    std::int64_t Get(const std::string& quest) const; // server seconds; -1: unknown
    void Begin(const std::string& quest);
    void Remove(const std::string& quest);
    // Forgets the quest. What began unnoticed began with the game.
    std::int64_t TakeDuration(const std::string& quest);

private:
    void Save() const;

    std::map<std::string, std::int64_t> _starts;
    const std::int64_t _gameStart = NowSeconds();
};

} // namespace Purrfold
