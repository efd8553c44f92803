// A line that the player writes, or several. Its child "Text" is the label that shows it, "Placeholder" shows
// while it is empty.
#pragma once

#include "engine/base/Signal.h"
#include "engine/input/Touch.h"
#include "engine/ui/UiPart.h"
#include "engine/ui/WrittenLines.h"

#include <string>

namespace Purrfold {

class Label;
struct KeyEvent;

class TextField final : public UiPart, public IPointerClick {
public:
    Signal<const std::string&> changed;
    Signal<const std::string&> submitted; // with Enter, which begins a new line where there are several

    void SetText(std::string text);
    const std::string& Text() const { return _text; }
    void SetLongest(int letters) { _longest = letters; } // 0: no limit

    void SetHasLines(bool hasLines) { _hasLines = hasLines; }
    void SetHidden(bool isHidden) { _isHidden = isHidden; } // shown as dots, for passwords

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
    std::size_t PlaceAt(std::size_t line, float x) const; // the nearest one
    std::size_t InNextLine(int step) const;
    std::size_t Before(std::size_t place) const; // one letter, not one byte
    std::size_t After(std::size_t place) const;
    void Compose(const std::string& text);
    std::string Written() const;              // with what is being composed
    std::string Seen(std::string text) const; // as the label shows it
    float WidthUpTo(std::size_t place) const; // of what is written in its line
    std::size_t LinesInView() const;
    void ShowLines(Label& label);
    std::size_t Caret() const { return _caret + _composing.size(); }
    void Changed();
    void Show();

    std::string _text;
    std::string _composing; // stands at the caret and isn't part of the text yet, as a Korean syllable
    std::size_t _caret = 0, _anchor = 0; // what lies between them is selected
    std::vector<WrittenLine> _lines{{}};
    std::size_t _firstInView = 0; // of them
    int _longest = 0;
    bool _isHidden = false, _hasLines = false;
    bool _hasFocus = false;
    double _shownSince = 0; // the caret blinks from here
    Connection _pressedElsewhere;
};

} // namespace Purrfold
