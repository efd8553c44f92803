// What <sprite=0>, <sprite=1> ... mean in labels that have no pictures of their own.
#pragma once

#include <string>
#include <vector>

namespace Purrfold {

struct Sprite;

struct CommonSprites {
    std::string names; // with spaces between
    std::vector<const Sprite*> sprites;
};

} // namespace Purrfold
