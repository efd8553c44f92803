// What the player writes, on one line or on several. Its child "Text" is the label that shows it,
// "Placeholder" shows while it is empty.
#pragma once

#include "engine/base/Signal.h"
#include "engine/input/Touch.h"
#include "engine/ui/UiPart.h"

#include <string>
#include <vector>

namespace Purrfold {

class Label;
struct KeyEvent;

class TextField final : public UiPart, public IPointerClick {
public:
    Signal<const std::string&> changed;
    Signal<const std::string&> submitted; // with Enter, unless that begins a new line

    void SetText(std::string text);
    const std::string& Text() const { return _text; }
    void SetLongest(int letters) { _longest = letters; } // 0: no limit

    void SetHidden(bool isHidden) { _isHidden = isHidden; } // shown as dots, for passwords

    // Breaks into lines as they fit, and where the player wants it. The label's text stands at the top.
    void SetManyLines(bool hasMany) { _hasManyLines = hasMany; }

    void Focus();
    void LeaveFocus();
    bool HasFocus() const { return _hasFocus; }

    bool CatchesTouch() const override { return true; }
    void OnPointerClick(const Touch& touch) override;
    void OnStarted() override { Show(); }
    void OnUpdate() override;
    void OnDisabled() override { LeaveFocus(); }
    void Paint(Brush& brush, const Transform& toFrame) override;

private:
    Label* Shown() const;
    void Press(const KeyEvent& key);
    void Insert(std::string text);
    void EraseSelection();
    void MoveCaret(std::size_t to, bool selects);
    void MoveToLine(int line, bool selects);     // keeps its distance from the left
    std::size_t Before(std::size_t place) const; // one letter, not one byte
    std::size_t After(std::size_t place) const;
    void Compose(const std::string& text);
    std::string Written() const;              // with what is being composed
    std::string Seen(std::string text) const; // as the label shows it
    std::size_t Caret() const { return _caret + _composing.size(); }

    struct Line {
        std::size_t first, end; // of what is written
    };
    std::vector<Line> Break() const;
    std::size_t FindBreak(const Label& label, std::string_view text) const;
    int LineOf(std::size_t place) const;
    float WidthUpTo(std::size_t place) const; // on its line
    std::size_t EndOf(int line) const;
    std::size_t PlaceAt(int line, float x) const;
    int CountSeenLines() const;
    float TopOf(int line) const; // in the label's own space
    void Changed();
    void Show();

    std::string _text;
    std::string _composing; // stands at the caret and isn't part of the text yet, as a Korean syllable
    std::size_t _caret = 0, _anchor = 0; // what lies between them is selected
    std::vector<Line> _lines{{0, 0}};
    int _firstSeen = 0; // of these
    int _longest = 0;
    bool _isHidden = false, _hasManyLines = false;
    bool _hasFocus = false;
    double _shownSince = 0; // the caret blinks from here
    Connection _pressedElsewhere;
};

} // namespace Purrfold
