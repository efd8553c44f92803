// A picture that a table names. The atlases hold the picture itself; it is looked up when somebody draws it.
#pragma once

#include <string>

namespace Purrfold {

struct Sprite;

class SpriteHolder {
public:
    SpriteHolder() = default;
    explicit SpriteHolder(std::string name)
        : _name(std::move(name)) {}

    const std::string& Name() const { return _name; }
    explicit operator bool() const { return !_name.empty(); }

    // None for an empty holder and for a name that no atlas has.
    const Sprite* GetSprite() const;
    // Without any atlas (tools, tests) every name passes: a game without art still knows its items.
    bool HasValidContent() const;

private:
    std::string _name;
};

} // namespace Purrfold
