/*
 * Maps each quest's name to the second it began and writes the whole map to Preferences as one
 * text when it changes. The constructor reads that text back, and TakeDuration turns a start into
 * a length and drops the entry.
 */
#include "quests/QuestTimes.h"

#include "data/formats/Cell.h"
#include "engine/files/Preferences.h"

#include <charconv>

namespace Purrfold {

namespace {
constexpr std::string_view preferenceKey = "quest_time_map"; // "q1:100;q2:250"
}

QuestTimes::QuestTimes() {
    const std::string saved = Service<Preferences>().GetText(preferenceKey);
    for (const std::string_view entry : SplitWithoutEmpty(saved, ";")) {
        // The last colon divides, so a name may have colons itself: "a:b:100" is quest "a:b" at
        // 100.
        const auto colon = entry.rfind(':');
        std::int64_t start = 0;
        if (colon == entry.npos || colon == 0) continue;
        const char* const end = entry.data() + entry.size();
        // Digits must reach the end of the entry; "q1:100x" is skipped.
        if (std::from_chars(entry.data() + colon + 1, end, start).ptr != end) continue;
        _starts[std::string(entry.substr(0, colon))] = start;
    }
}

std::int64_t QuestTimes::Get(const std::string& quest) const {
    const auto found = _starts.find(quest);
    return found == _starts.end() ? -1 : found->second;
}

void QuestTimes::Begin(const std::string& quest) {
    _starts[quest] = NowSeconds();
    Save();
}

void QuestTimes::Remove(const std::string& quest) {
    if (_starts.erase(quest) > 0) Save();
}

std::int64_t QuestTimes::TakeDuration(const std::string& quest) {
    const std::int64_t now = NowSeconds(), start = Get(quest);
    if (start > 0) Remove(quest);
    // Begun at 100 and taken at 160 makes 60. An unknown start, or one later than now, counts from
    // the creation of this object, and a start of 0 gives 0.
    return start < 0 || start > now ? now - _gameStart : start == 0 ? 0 : now - start;
}

void QuestTimes::Save() const {
    auto& preferences = Service<Preferences>();
    std::string text;
    for (const auto& [quest, start] : _starts)
        text += (text.empty() ? "" : ";") + quest + ":" + std::to_string(start);
    if (text.empty())
        preferences.Remove(preferenceKey);
    else
        preferences.Set(preferenceKey, text);
}

} // namespace Purrfold
