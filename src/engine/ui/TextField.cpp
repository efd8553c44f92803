/*
 * Edits a UTF-8 text with touches and keys and keeps a label showing it. _text holds what is
 * accepted, _composing the unfinished input at the caret; _caret and _anchor are byte places in
 * _text. Edits and caret moves lead to Show, which breaks the text into _lines, scrolls _firstSeen
 * to the caret and fills the label. Moving, measuring and painting then read these lines, so they
 * have to match the text. OnUpdate takes input only while the field has the focus.
 */
#include "engine/ui/TextField.h"

#include "engine/draw/Sprites.h"
#include "engine/input/Pointers.h"
#include "engine/platform/AppWindow.h"
#include "engine/ui/Groups.h"
#include "engine/ui/Label.h"

#include <SDL.h>

namespace Purrfold {

namespace {

// UTF-8 marks the later bytes of a letter with the bits 10: of 0xC3 0xA9 only the second one
// matches, so the two count as one letter.
bool IsInsideLetter(char byte) {
    return (byte & 0xc0) == 0x80;
}

// What the player writes is never read as marks.
std::string WithoutMarks(std::string text) {
    // The replacement takes three bytes instead of one, so places in the result don't match places
    // in _text. Widths are therefore measured by cutting first and converting afterwards.
    for (std::size_t i = text.find('<'); i != std::string::npos; i = text.find('<', i + 1))
        text.replace(i, 1, "\u2039");
    return text;
}

} // namespace

Label* TextField::Shown() const {
    const Object* child = Owner().Child("Text");
    return child ? child->Find<Label>() : nullptr;
}

void TextField::SetText(std::string text) {
    if (text == _text) return;
    _text = std::move(text);
    _composing.clear();
    _caret = _anchor = _text.size();
    Show();
}

void TextField::Focus() {
    if (_hasFocus || !AlphaGroup::AllowsUse(Owner())) return;
    _hasFocus = true;
    _shownSince = Service<Clocks>().Real().value;
    if (SDL_WasInit(SDL_INIT_VIDEO)) SDL_StartTextInput(); // brings up the keyboard of a phone
    // A press on the field or on something below it keeps the focus; one elsewhere, or on no
    // object at all, ends it.
    _pressedElsewhere = Service<Pointers>().pressed.Connect([this](const Touch& touch) {
        for (const Object* above = touch.target.Get(); above; above = above->Parent())
            if (above == &Owner()) return;
        LeaveFocus();
    });
    Show();
}

void TextField::LeaveFocus() {
    if (!std::exchange(_hasFocus, false)) return;
    _pressedElsewhere.Disconnect();
    if (SDL_WasInit(SDL_INIT_VIDEO)) SDL_StopTextInput();
    _anchor = _caret;
    _composing.clear();
    Show();
}

void TextField::OnPointerClick(const Touch& touch) {
    Focus();
    _composing.clear();
    const Label* label = Shown();
    if (!_hasFocus || !label) return;
    const Vec2 point =
        label->Owner().WorldTransform().Inverse().Apply(touch.position) - label->OwnArea().Local().Min();
    // y grows upwards, so the distance is taken from the top of the first seen line: a top of 100,
    // a touch at 55 and lines of 20 give 2, the third one seen.
    const int down = int((TopOf(_firstSeen) - point.y) / label->LineHeight());
    MoveCaret(PlaceAt(_hasManyLines ? _firstSeen + std::max(0, down) : 0, point.x), false);
}

void TextField::OnUpdate() {
    if (!_hasFocus) return;
    const auto events = Service<Input>().events;
    for (const InputEvent& event : events) {
        if (const auto* text = std::get_if<TextEvent>(&event); text)
            text->isComposing ? Compose(text->text) : Insert(text->text);
        if (const auto* key = std::get_if<KeyEvent>(&event); key && key->isDown) Press(*key);
        // Escape, or a listener of `submitted`, may have ended the focus; the remaining events are
        // then not for this field.
        if (!_hasFocus) return;
    }
}

void TextField::Press(const KeyEvent& key) {
    const std::size_t low = std::min(_caret, _anchor), high = std::max(_caret, _anchor);
    switch (key.key) {
    case Key::Left:
        // Without Shift an arrow collapses a selection to its edge: from 2 to 5, Left goes to 2
        // and Right to 5.
        return MoveCaret(low != high && !key.shift ? low : Before(_caret), key.shift);
    case Key::Right:
        return MoveCaret(low != high && !key.shift ? high : After(_caret), key.shift);
    case Key::Up:
    case Key::Down:
        return MoveToLine(LineOf(_caret) + (key.key == Key::Up ? -1 : 1), key.shift);
    case Key::Home:
        return MoveCaret(_lines[std::size_t(LineOf(_caret))].first, key.shift);
    case Key::End:
        return MoveCaret(EndOf(LineOf(_caret)), key.shift);
    case Key::Backspace:
    case Key::Delete:
        // With nothing selected, the neighbouring letter becomes the selection. Where there is
        // none, at either end of the text, `changed` stays silent.
        if (low == high) _anchor = key.key == Key::Backspace ? Before(_caret) : After(_caret);
        if (_anchor == _caret) return;
        EraseSelection();
        return Changed();
    case Key::Enter:
        return _hasManyLines ? Insert("\n") : submitted(_text);
    case Key::Escape:
        Service<Input>().Take(Key::Escape); // it is not for the window around the text
        return LeaveFocus();
    default:
        break;
    }
    if (!key.control) return;
    if (key.key == Key::A) {
        _anchor = 0;
        _caret = _text.size();
    } else if (key.key == Key::V) {
        Insert(ClipboardText());
    } else if ((key.key == Key::C || key.key == Key::X) && low != high && !_isHidden) {
        // Hidden text doesn't get here, so a password is neither copied nor cut.
        SetClipboardText(_text.substr(low, high - low));
        if (key.key == Key::C) return;
        EraseSelection();
        Changed();
    }
}

void TextField::Compose(const std::string& text) {
    if (text == _composing) return;
    if (_caret != _anchor) EraseSelection();
    _composing = text;
    Show();
}

// Lines and widths are counted in this text, not in _text: with "ab", the caret at 1 and "x" being
// composed it is "axb", and Caret() gives 2.
std::string TextField::Written() const {
    std::string written = _text;
    return written.insert(_caret, _composing);
}

void TextField::Insert(std::string text) {
    _composing.clear();
    // The cast matters where char is signed: the bytes of letters beyond ASCII would be negative
    // and dropped as control characters.
    std::erase_if(text, [this](char byte) {
        return static_cast<unsigned char>(byte) < ' ' && !(_hasManyLines && byte == '\n');
    });
    if (text.empty()) return Show();
    // Goes before the limit is applied, so that the letters being replaced make room for the new
    // ones.
    EraseSelection();
    if (_longest > 0) {
        const auto letters = [](const std::string& t) {
            return int(t.size()) - int(std::count_if(t.begin(), t.end(), IsInsideLetter));
        };
        // Cuts whole letters from the end of the new text: with 3 letters present, a limit of 5
        // and "defg" coming in, "de" remains.
        while (!text.empty() && letters(_text) + letters(text) > _longest) {
            while (IsInsideLetter(text.back()))
                text.pop_back();
            text.pop_back();
        }
    }
    _text.insert(_caret, text);
    _caret = _anchor = _caret + text.size();
    Changed();
}

void TextField::EraseSelection() {
    const std::size_t low = std::min(_caret, _anchor), high = std::max(_caret, _anchor);
    _text.erase(low, high - low);
    _caret = _anchor = low;
}

void TextField::MoveCaret(std::size_t to, bool selects) {
    _caret = to;
    if (!selects) _anchor = to;
    Show();
}

void TextField::MoveToLine(int line, bool selects) {
    if (line < 0 || line >= int(_lines.size())) return MoveCaret(line < 0 ? 0 : _text.size(), selects);
    MoveCaret(PlaceAt(line, WidthUpTo(_caret)), selects);
}

std::size_t TextField::Before(std::size_t place) const {
    if (place == 0) return 0;
    do
        --place;
    while (place > 0 && IsInsideLetter(_text[place]));
    return place;
}
std::size_t TextField::After(std::size_t place) const {
    if (place >= _text.size()) return _text.size();
    do
        ++place;
    while (place < _text.size() && IsInsideLetter(_text[place]));
    return place;
}

std::string TextField::Seen(std::string text) const {
    if (!_isHidden) return WithoutMarks(std::move(text));
    std::string dots;
    for (const char byte : text)
        if (!IsInsideLetter(byte)) dots += "\u2022";
    return dots;
}

// ---- Lines

std::vector<TextField::Line> TextField::Break() const {
    const std::string text = Written();
    const Label* label = Shown();
    if (!_hasManyLines || !label) return {{0, text.size()}};
    std::vector<Line> lines;
    for (std::size_t first = 0;;) {
        const std::size_t end = std::min(text.find('\n', first), text.size());
        // Runs at least once, so an empty line counts too: "a\n\nb" gives {0, 1}, {2, 2} and {3,
        // 4}. FindBreak takes at least one letter of what isn't empty, or this would not end.
        do
            lines.push_back(
                {first, first + FindBreak(*label, std::string_view(text).substr(first, end - first))});
        while ((first = lines.back().end) < end);
        if (end == text.size()) return lines;
        first = end + 1;
    }
}

// How much of it fits on a line. Spaces at its end need no room.
std::size_t TextField::FindBreak(const Label& label, std::string_view text) const {
    const float room = label.OwnArea().Size().x;
    const auto fits = [&](std::size_t end) {
        return room <= 0 || label.WidthOf(Seen(std::string(text.substr(0, end)))) <= room;
    };
    std::size_t whole = 0; // words, with the spaces behind them
    while (whole < text.size()) {
        // The word is measured without the spaces behind it, but takes them along: with room for
        // five characters, "ab cd  ef" breaks at 7, and both spaces stay on the upper line.
        const std::size_t word = std::min(text.find(' ', whole), text.size());
        if (!fits(word)) break;
        whole = std::min(text.find_first_not_of(' ', word), text.size());
    }
    if (whole > 0 || text.empty()) return whole;
    const auto next = [text](std::size_t place) {
        do
            ++place;
        while (place < text.size() && IsInsideLetter(text[place]));
        return place;
    };
    std::size_t cut = next(0); // a word that is longer than a line
    while (cut < text.size() && fits(next(cut)))
        cut = next(cut);
    return cut;
}

// Between two lines that the field itself has broken it is the lower one.
int TextField::LineOf(std::size_t place) const {
    const auto next = std::ranges::upper_bound(_lines, place, {}, &Line::first);
    return std::max(0, int(next - _lines.begin()) - 1);
}

float TextField::WidthUpTo(std::size_t place) const {
    const Label* label = Shown();
    const std::size_t first = _lines[std::size_t(LineOf(place))].first;
    return label ? label->WidthOf(Seen(Written().substr(first, place - first))) : 0;
}

// What follows the last letter of a broken line is the next line.
std::size_t TextField::EndOf(int number) const {
    // Only a break made by the field lets the next line begin right at this end; a written one has
    // its "\n" between them. For {0, 3} and {3, 5} the caret stops at 2, since 3 already belongs
    // to the lower line.
    const std::size_t end = _lines[std::size_t(number)].end, next = std::size_t(number) + 1;
    return next < _lines.size() && _lines[next].first == end ? Before(end) : end;
}

std::size_t TextField::PlaceAt(int line, float x) const {
    const int number = std::min(line, int(_lines.size()) - 1);
    // Passes a letter when its middle lies left of x: with letters 10 wide and x at 14, the first
    // middle is 5 and the second 15, so the place is 1.
    std::size_t place = _lines[std::size_t(number)].first;
    while (place < EndOf(number) && (WidthUpTo(place) + WidthUpTo(After(place))) / 2 < x)
        place = After(place);
    return place;
}

int TextField::CountSeenLines() const {
    const Label* label = Shown();
    return label && _hasManyLines ? std::max(1, int(label->OwnArea().Size().y / label->LineHeight())) : 1;
}

// Needs the label to exist. Measured from its lower edge: a single line is centred, so a room of
// 40 and a line of 20 give 30, while several lines start at the room's full height.
float TextField::TopOf(int line) const {
    const Label& label = *Shown();
    const float height = label.LineHeight(), room = label.OwnArea().Size().y;
    return (_hasManyLines ? room : (room + height) / 2) - height * float(line - _firstSeen);
}

void TextField::Changed() {
    Show();
    changed(_text);
}

void TextField::Show() {
    _shownSince = Service<Clocks>().Real().value;
    if (Object* placeholder = Owner().Child("Placeholder"))
        placeholder->SetActive(_text.empty() && !_hasFocus);
    Label* label = Shown();
    if (!label) return;
    _lines = Break();
    const int seen = CountSeenLines(), caretLine = LineOf(Caret());
    _firstSeen = std::clamp(_firstSeen, caretLine - seen + 1, caretLine);
    _firstSeen = std::clamp(_firstSeen, 0, std::max(0, int(_lines.size()) - seen));
    std::string text;
    const std::string written = Written();
    for (int i = _firstSeen; i < std::min(int(_lines.size()), _firstSeen + seen); ++i) {
        const auto [first, end] = _lines[std::size_t(i)];
        text += (i > _firstSeen ? "\n" : "") + Seen(written.substr(first, end - first));
    }
    label->SetText(std::move(text));
    // A text longer than its place moves so that the caret is seen.
    const Area& place = label->OwnArea();
    const bool slides = _hasFocus && !_hasManyLines;
    // With a place 100 wide and the caret at 130, the shift is -34 and the caret shows at 96,
    // which leaves room for its own width.
    label->SetShift(slides ? std::min(0.f, place.Size().x - 4 - WidthUpTo(Caret())) : 0);
}

void TextField::Paint(Brush& brush, const Transform& toFrame) {
    const Label* label = Shown();
    if (!_hasFocus || !label) return;
    const Vec2 corner = label->OwnArea().Local().Min() + label->Owner().Position();
    const float height = label->Size() * 1.2f, lineHeight = label->LineHeight();
    const Sprite& white = Service<Sprites>().Get("white");
    const auto fill = [&](int line, float from, float width, Color color) {
        if (line < _firstSeen || line >= _firstSeen + CountSeenLines()) return;
        const float bottom = corner.y + TopOf(line) - (lineHeight + height) / 2;
        float left = label->Shift() + from, right = left + width;
        if (!_hasManyLines) { // what the field can't show of it is cut off, as the text is
            left = std::max(left, 0.f);
            right = std::min(right, label->OwnArea().Size().x);
        }
        if (left < right)
            brush.painter.DrawIn(white, {corner.x + left, bottom, right - left, height}, toFrame,
                                 color * brush.tint, Ink::Plain);
    };
    const std::size_t low = std::min(_caret, _anchor), high = std::max(_caret, _anchor);
    for (int line = LineOf(low); low != high && line <= LineOf(high); ++line) {
        const auto [first, end] = _lines[std::size_t(line)];
        // The first line starts at the selection's low end, the last stops at its high end, and
        // those between are filled whole. A full line is measured directly, because a place at its
        // end may count as the next line's start.
        const float from = low > first ? WidthUpTo(low) : 0;
        const float to =
            high < end ? WidthUpTo(high) : label->WidthOf(Seen(_text.substr(first, end - first)));
        fill(line, from, to - from, Color::FromBytes(120, 190, 235, 150));
    }
    // Seen for 0.55 of each second. Show restarts the count, so the caret is visible right after
    // it moves.
    const double shownFor = Service<Clocks>().Real().value - _shownSince;
    if (std::fmod(shownFor, 1.0) < 0.55)
        fill(LineOf(Caret()), WidthUpTo(Caret()), 2.5f, Color::FromBytes(110, 68, 48));
}

} // namespace Purrfold
