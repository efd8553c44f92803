/*
 * Queues report lines under a byte limit and hands them out as one text. A sender takes Mark with
 * Text and passes it to TakeUntil once the text has arrived, so lines added in between stay.
 */
#include "cloud/reports/LogBuilder.h"

#include "cloud/reports/ReportJson.h"
#include "engine/base/Log.h"

namespace Purrfold {

void LogBuilder::Restore(std::string_view text) {
    while (!text.empty()) {
        const std::size_t end = std::min(text.find('\n'), text.size());
        std::string line(text.substr(0, end));
        // JSON escapes a CR inside its strings, so only line ends are lost.
        std::erase(line, '\r');
        text.remove_prefix(std::min(end + 1, text.size()));
        if (line.empty()) continue;
        if (Json::accept(line))
            AddLine(std::move(line));
        else
            LogError("-- PFAnalytics Data corrupted: " + line.substr(0, 200));
    }
}

void LogBuilder::AddLine(std::string line) {
    _bytes += line.size();
    _lines.push_back(std::move(line));
    // A single line stays even if it alone exceeds the limit.
    while (_bytes > Most && _lines.size() > 1)
        DropFirst();
}

void LogBuilder::DropFirst() {
    _bytes -= _lines.front().size();
    _lines.pop_front();
    ++_dropped;
}

std::string LogBuilder::Text() const {
    std::string text;
    text.reserve(_bytes + 2 * _lines.size());
    for (const std::string& line : _lines)
        (text += text.empty() ? "" : "\r\n") += line;
    return text;
}

// Marks count dropped lines too: after Mark gives 3, two additions and one drop for space, this
// removes two more and leaves the two new ones.
void LogBuilder::TakeUntil(std::size_t mark) {
    while (_dropped < mark && !_lines.empty())
        DropFirst();
}

} // namespace Purrfold
