// A picture that can fall into specks and come together again. It keeps its shape and catches no touch.
#pragma once

#include "engine/ui/Image.h"

namespace Purrfold {

class DissolvingPicture final : public Image {
public:
    static constexpr float Gone = 0.8f;

    DissolvingPicture();
    float DissolveAmount() const { return _amount; }
    void SetDissolveAmount(float amount) { _amount = amount; } // from 0, whole, to Gone
    void Paint(Brush& brush, const Transform& toFrame) override;

private:
    float _amount = 0;
};

} // namespace Purrfold
