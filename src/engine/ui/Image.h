// A picture stretched over its area. Sprites with a border keep their corners.
#pragma once

#include "engine/draw/Sprites.h"
#include "engine/ui/UiPart.h"

#include <string_view>

namespace Purrfold {

class Image : public UiPart {
public:
    void SetSprite(std::string_view name);
    void SetSprite(const Sprite* sprite); // nullptr shows nothing
    const Sprite* Shown() const { return _sprite; }
    // The picture's own shape, as large as the area allows.
    void SetKeepsAspect(bool keeps) { _keepsAspect = keeps; }

    void SetTint(Color tint) { _tint = tint; }
    Color Tint() const { return _tint; }
    void SetAlpha(float alpha) { _tint.a = alpha; }
    void SetGrey(bool grey) { _isGrey = grey; }
    void SetFlip(bool flipped) { _isFlipped = flipped; }

    void SetFill(float amount) { _fill = amount; }
    float Fill() const { return _fill; }
    void SetFillMethod(FillMethod method) { _fillMethod = method; }

    void SetCatchesTouch(bool catches) { _catchesTouch = catches; }
    bool CatchesTouch() const override { return _catchesTouch; }

    void Wish(Axis axis, SizeWish& wish) const override;
    void Paint(Brush& brush, const Transform& toFrame) override;

private:
    const Sprite* _sprite = nullptr;
    Color _tint{};
    float _fill = 1;
    FillMethod _fillMethod = FillMethod::Horizontal;
    bool _keepsAspect = false, _isGrey = false, _isFlipped = false, _catchesTouch = true;
};

const std::vector<std::pair<std::string_view, FillMethod>>& WordsOf(FillMethod);

} // namespace Purrfold
