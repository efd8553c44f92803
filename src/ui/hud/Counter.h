// A number of the HUD with its picture. A change bounces, and floats away as "+5".
#pragma once

#include "engine/scene/Object.h"

#include <functional>

namespace Purrfold {

class Label;

class Counter : public Component {
public:
    void SetPicture(const std::string& sprite);
    void Show(int amount);             // without a word: how it begins
    void ChangeTo(int amount, int by); // `by` floats away

    void OnCreated() override;

private:
    void FloatAway(int by);

    Label* _text = nullptr;
    int _shown = 0;
};

} // namespace Purrfold
