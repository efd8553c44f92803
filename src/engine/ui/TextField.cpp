#include "engine/ui/TextField.h"

#include "engine/draw/Sprites.h"
#include "engine/input/Pointers.h"
#include "engine/platform/AppWindow.h"
#include "engine/ui/Groups.h"
#include "engine/ui/Label.h"

#include <SDL.h>

namespace Purrfold {

namespace {

bool IsInsideLetter(char byte) {
    return (byte & 0xc0) == 0x80;
}

// What the player writes is never read as marks.
std::string WithoutMarks(std::string text) {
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
    std::erase(text, '\r');
    if (!_hasLines) std::ranges::replace(text, '\n', ' ');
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
    const Rect area = label->OwnArea().Local();
    const Vec2 point = label->Owner().WorldTransform().Inverse().Apply(touch.position);
    const float below = _hasLines ? std::max(0.f, area.Top() - point.y) / label->LineHeight() : 0;
    MoveCaret(PlaceAt(_firstInView + std::size_t(below), point.x - area.x - label->Shift()), false);
}

std::size_t TextField::PlaceAt(std::size_t line, float x) const {
    const WrittenLine& written = _lines[std::min(line, _lines.size() - 1)];
    std::size_t place = written.begin;
    while (place < written.end && (WidthUpTo(place) + WidthUpTo(After(place))) / 2 < x)
        place = After(place);
    // Behind a line's last space the next one begins.
    return place > written.begin && LineAt(_lines, place) > line ? Before(place) : place;
}

std::size_t TextField::InNextLine(int step) const {
    const auto line = std::ptrdiff_t(LineAt(_lines, _caret)) + step;
    if (line < 0) return 0;
    return line < std::ssize(_lines) ? PlaceAt(std::size_t(line), WidthUpTo(_caret)) : _text.size();
}

void TextField::OnUpdate() {
    if (!_hasFocus) return;
    const auto events = Service<Input>().events;
    for (const InputEvent& event : events) {
        if (const auto* text = std::get_if<TextEvent>(&event); text)
            text->isComposing ? Compose(text->text) : Insert(text->text);
        if (const auto* key = std::get_if<KeyEvent>(&event); key && key->isDown) Press(*key);
        if (!_hasFocus) return;
    }
}

void TextField::Press(const KeyEvent& key) {
    const std::size_t low = std::min(_caret, _anchor), high = std::max(_caret, _anchor);
    switch (key.key) {
    case Key::Left:
        return MoveCaret(low != high && !key.shift ? low : Before(_caret), key.shift);
    case Key::Right:
        return MoveCaret(low != high && !key.shift ? high : After(_caret), key.shift);
    case Key::Up:
        return MoveCaret(InNextLine(-1), key.shift);
    case Key::Down:
        return MoveCaret(InNextLine(1), key.shift);
    case Key::Home:
        return MoveCaret(PlaceAt(LineAt(_lines, _caret), 0), key.shift);
    case Key::End:
        return MoveCaret(PlaceAt(LineAt(_lines, _caret), 1e6f), key.shift);
    case Key::Backspace:
    case Key::Delete:
        if (low == high) _anchor = key.key == Key::Backspace ? Before(_caret) : After(_caret);
        if (_anchor == _caret) return;
        EraseSelection();
        return Changed();
    case Key::Enter:
        return _hasLines ? Insert("\n") : submitted(_text);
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

std::string TextField::Written() const {
    std::string written = _text;
    return written.insert(_caret, _composing);
}

void TextField::Insert(std::string text) {
    _composing.clear();
    std::erase_if(text, [this](char byte) {
        return static_cast<unsigned char>(byte) < ' ' && !(_hasLines && byte == '\n');
    });
    if (text.empty()) return Show();
    EraseSelection();
    if (_longest > 0) {
        const auto letters = [](const std::string& t) {
            return int(t.size()) - int(std::count_if(t.begin(), t.end(), IsInsideLetter));
        };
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

float TextField::WidthUpTo(std::size_t place) const {
    const Label* label = Shown();
    const std::size_t begin = _lines[LineAt(_lines, place)].begin;
    return label ? label->WidthOf(Seen(Written().substr(begin, place - begin))) : 0;
}

std::size_t TextField::LinesInView() const {
    const Label& label = *Shown();
    return std::size_t(std::max(1.f, label.OwnArea().Size().y / std::max(1.f, label.LineHeight())));
}

// As many as there is room for, the caret's among them.
void TextField::ShowLines(Label& label) {
    const std::string written = Written();
    _lines = BreakIntoLines(written, label.OwnArea().Size().x - 4,
                            [&](const std::string& text) { return label.WidthOf(Seen(text)); });
    const std::size_t room = LinesInView(), caret = _hasFocus ? LineAt(_lines, Caret()) : 0;
    _firstInView = std::min(_firstInView, caret);
    _firstInView = std::max(_firstInView, caret + 1 - std::min(caret + 1, room));
    std::string seen;
    for (std::size_t i = _firstInView; i < std::min(_lines.size(), _firstInView + room); ++i)
        seen += (i > _firstInView ? "\n" : "") +
                Seen(written.substr(_lines[i].begin, _lines[i].end - _lines[i].begin));
    label.SetText(seen);
}

void TextField::Changed() {
    Show();
    changed(_text);
}

void TextField::Show() {
    _shownSince = Service<Clocks>().Real().value;
    if (Object* placeholder = Owner().Child("Placeholder"))
        placeholder->SetActive(_text.empty() && !_hasFocus);
    _lines = {{0, _text.size()}};
    Label* label = Shown();
    if (!label) return;
    label->SetCutsOff(true);
    if (_hasLines) return ShowLines(*label);
    label->SetText(Seen(Written()));
    // A text longer than its place moves so that the caret is seen.
    const Area& place = label->OwnArea();
    label->SetShift(_hasFocus ? std::min(0.f, place.Size().x - 4 - WidthUpTo(Caret())) : 0);
}

void TextField::Paint(Brush& brush, const Transform& toFrame) {
    const Label* label = Shown();
    if (!_hasFocus || !label) return;
    const Rect text = label->OwnArea().Local();
    const float start = text.x + label->Owner().Position().x + label->Shift();
    const float height = _hasLines ? label->LineHeight() : label->Size() * 1.2f;
    const float top = label->Owner().Position().y + (_hasLines ? text.Top() : text.Center().y + height / 2);
    const Sprite& white = Service<Sprites>().Get("white");
    const auto fill = [&](std::size_t line, float from, float width, Color color) {
        if (line < _firstInView || line >= _firstInView + (_hasLines ? LinesInView() : 1)) return;
        const float bottom = top - height * float(line - _firstInView + 1);
        brush.painter.DrawIn(white, {start + from, bottom, width, height}, toFrame, color * brush.tint,
                             Ink::Plain);
    };
    if (_caret != _anchor) {
        const std::size_t low = std::min(_caret, _anchor), high = std::max(_caret, _anchor);
        for (std::size_t line = LineAt(_lines, low); line <= LineAt(_lines, high); ++line) {
            const float from = WidthUpTo(std::max(low, _lines[line].begin));
            const std::string rest =
                Written().substr(_lines[line].begin, std::min(high, _lines[line].end) - _lines[line].begin);
            fill(line, from, label->WidthOf(Seen(rest)) - from, Color::FromBytes(120, 190, 235, 150));
        }
    }
    const double shownFor = Service<Clocks>().Real().value - _shownSince;
    if (std::fmod(shownFor, 1.0) < 0.55)
        fill(LineAt(_lines, Caret()), WidthUpTo(Caret()), 2.5f, Color::FromBytes(110, 68, 48));
}

} // namespace Purrfold
