// A number of the HUD with its picture. A change bounces, and floats away as "+5".
#pragma once

#include "engine/scene/Object.h"

namespace Purrfold {

class Label;
struct Sprite;

class Counter : public Component {
public:
    void SetPicture(const Sprite* picture);
    void SetFill(float part);          // how full the purse is
    void Show(int amount);             // without a word
    void ChangeTo(int amount, int by); // `by` floats away
    void Bounce();

    void OnCreated() override;

private:
    void Write(int amount);
    void FloatAway(int by);

    Label* _text = nullptr;
    int _shown = 0;
};

} // namespace Purrfold
