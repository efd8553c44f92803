// A text in its area. It shows what it is given: whoever sets it has it translated already.
#pragma once

#include "engine/draw/Text.h"
#include "engine/ui/UiPart.h"

#include <string>
#include <string_view>

namespace Purrfold {

// The game's looks of text.
enum class TextLook { Title, Button, Heading, Body, Note, Count };

class Label : public UiPart {
public:
    void SetText(std::string text);
    const std::string& Text() const { return _text; }

    void SetStyle(TextLook look);
    void SetSize(float size);
    float Size() const { return _style.size; }
    void SetBold(bool bold);
    void SetColor(Color color); // of what the text's own marks don't colour
    void SetAlign(TextAlign align);
    void SetVertical(TextVertical vertical);
    void SetLineSpacing(float spacing);
    void SetOutline(Color outline);
    void SetSmallestSize(float size); // it shrinks down to this when it does not fit
    void SetWraps(bool wraps);
    // What <sprite=0>, <sprite=1> ... mean in this label: names with spaces between.
    void SetSprites(std::string_view names);

    // How wide a text would be on one line here, with the spaces at its end.
    float WidthOf(const std::string& text) const;
    float LineHeight() const;
    // Moves the text inside its area, which cuts it off then.
    void SetShift(float shift) { _shift = shift; }
    float Shift() const { return _shift; }

    void SetTint(Color tint) { _tint = tint; }
    Color Tint() const { return _tint; }
    void SetAlpha(float alpha) { _tint.a = alpha; }

    void SetCatchesTouch(bool catches) { _catchesTouch = catches; }
    bool CatchesTouch() const override { return _catchesTouch; }
    // The id of the link at a frame point; empty when there is none.
    std::string LinkAt(Vec2 framePoint) const;

    void Wish(Axis axis, SizeWish& wish) const override;
    void Paint(Brush& brush, const Transform& toFrame) override;

private:
    void Changed();
    void Lay() const;

    std::string _text;
    TextStyle _style;
    Color _tint{};
    std::vector<const Sprite*> _sprites;
    float _shift = 0;
    bool _catchesTouch = false;

    mutable TextBlock _block;
    mutable Vec2 _laidFor;
    mutable unsigned _version = 0;
    mutable bool _isStale = true;
};

const std::vector<std::pair<std::string_view, TextLook>>& WordsOf(TextLook);
const std::vector<std::pair<std::string_view, TextAlign>>& WordsOf(TextAlign);
const std::vector<std::pair<std::string_view, TextVertical>>& WordsOf(TextVertical);

} // namespace Purrfold
