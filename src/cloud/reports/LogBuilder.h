// The lines that wait to be taken by the collector, oldest first.
#pragma once

#include <deque>
#include <string>
#include <string_view>

namespace Purrfold {

class LogBuilder {
public:
    // The oldest go when there are more bytes than this.
    static constexpr std::size_t Most = std::size_t(2) << 20;

    // Lines that are no JSON are left out, with an error for each.
    void Restore(std::string_view text);
    void AddLine(std::string line);

    bool IsEmpty() const { return _lines.empty(); }
    std::string Text() const; // lines end with CR LF, but for the last

    // What has been added up to now, to be taken away when somebody has it.
    std::size_t Mark() const { return _dropped + _lines.size(); }
    void TakeUntil(std::size_t mark);

private:
    void DropFirst();

    std::deque<std::string> _lines;
    std::size_t _bytes = 0, _dropped = 0;
};

} // namespace Purrfold
