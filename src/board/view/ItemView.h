// The picture of an item with its shadow, in the pose that its motion gives it.
#pragma once

#include "engine/draw/WorldView.h"

#include <string>

namespace Purrfold {

struct ItemData;
struct Sprite;

struct ItemPose {
    Vec2 shift;       // over the ground, from its place
    float height = 0; // above the ground; the shadow stays below
    float turn = 0;
    Vec2 stretch{1, 1}; // from its foot upwards
    float size = 1;
    float alpha = 1;
    float shine = 0;
};

class ItemView final : public Drawable {
public:
    ItemPose pose;
    float fullness = 1; // how large it is now, beside its picture

    void SetItem(const ItemData& data);
    void SetPicture(std::string_view sprite); // instead of the record's own
    void SetDeadLook(Color tint);
    void SetLivingLook() { _isDead = false; }
    // Below a cloud, or still on its way: it takes no part in anything yet.
    void SetHidden(bool isHidden) { _isHidden = isHidden; }
    bool IsHidden() const { return _isHidden; }
    Vec2 Footprint() const { return _footprint; }
    const Sprite* Picture() const { return _sprite; }

protected:
    void Paint(Painter& painter, const Transform& toFrame, float alpha) override;

private:
    const Sprite* _sprite = nullptr;
    Vec2 _footprint{1, 1};
    float _rise = 0; // of the picture, so that its lowest point stands on the ground
    Color _deadTint;
    bool _isDead = false, _isHidden = false;
};

// How large a picture must be drawn to fill an area of this size.
float ScaleToFit(const Sprite& sprite, float size);

} // namespace Purrfold
