/*
 * Makes, stores and reports the figures of one play session. New starts one with a fresh GUID and
 * both times set to now; Write and Read carry it through text under the same six keys, so a key
 * renamed in one must be renamed in the other. Report turns it into the values of the closing
 * event.
 */
#include "cloud/reports/GameSession.h"

#include "cloud/reports/ReportJson.h"
#include "engine/base/Log.h"
#include "state/reports/CountsText.h"

#include <random>

namespace Purrfold {

// Gives 36 characters in the random (version 4) UUID form.
std::string MakeGuid() {
    std::random_device random;
    std::string guid;
    for (const int length : {8, 4, 4, 4, 12}) {
        if (!guid.empty()) guid += '-';
        for (int i = 0; i < length; ++i)
            guid += "0123456789abcdef"[random() % 16];
    }
    // Dashes stand at 8, 13, 18 and 23, so 14 opens the third group and 19 the fourth, where the
    // variant allows just 8, 9, a or b.
    guid[14] = '4'; // a random one
    guid[19] = "89ab"[random() % 4];
    return guid;
}

GameSession GameSession::New(std::int64_t now) {
    return {.guid = MakeGuid(), .startTime = now, .lastEventTime = now, .counts = {}};
}

std::optional<GameSession> GameSession::Read(const std::string& text) {
    try {
        const Json json = Json::parse(text);
        // A missing key or a wrong type throws as broken text does, so a half-read session is
        // never returned.
        return GameSession{.guid = json.at("guid"),
                           .startTime = json.at("start_time"),
                           .lastEventTime = json.at("last_event_time"),
                           .counts = {json.at("merge"), json.at("create"), json.at("tap")}};
    } catch (const Json::exception& error) {
        LogError(std::string("[GameSession] the last session cannot be read: ") + error.what());
        return std::nullopt;
    }
}

std::string GameSession::Write() const {
    return ToText({{"guid", guid},
                   {"start_time", startTime},
                   {"last_event_time", lastEventTime},
                   {"merge", counts.Merge},
                   {"create", counts.Create},
                   {"tap", counts.Tap}});
}

LogValues GameSession::Report() const {
    return {{"session_guid", guid},
            {"session_time", lastEventTime - startTime},
            {"session_end_time", lastEventTime},
            {"merge_items", CountsText(counts.Merge)},
            {"create_items", CountsText(counts.Create)},
            {"tap_items", CountsText(counts.Tap)}};
}

} // namespace Purrfold
