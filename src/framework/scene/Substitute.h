// Switches something of its object by number: a picture, a text. Whoever knows the state sets all substitutes
// below it and need not know what they change.
#pragma once

#include "engine/ui/Image.h"

#include <vector>

namespace Purrfold {

class SubstituteBase : public Component {
public:
    // A number that it has nothing for changes nothing.
    virtual void Set(int index) = 0;
};

template <class Target, class Variable> class Substitute : public SubstituteBase {
public:
    std::vector<Variable> pool;

    void Set(int index) override {
        if (index >= 0 && index < std::ssize(pool)) Setter(Need<Target>(), pool[std::size_t(index)]);
    }

protected:
    virtual void Setter(Target& target, const Variable& variable) = 0;
};

class SpriteSubstitute final : public Substitute<Image, const Sprite*> {
    void Setter(Image& image, const Sprite* const& sprite) override { image.SetSprite(sprite); }
};

} // namespace Purrfold
