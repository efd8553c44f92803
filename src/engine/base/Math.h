// Points, rectangles, colours and flat transforms.
#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>

namespace Purrfold {

constexpr float Pi = 3.14159265358979f;

struct Vec2 {
    float x = 0, y = 0;

    constexpr Vec2 operator+(Vec2 o) const { return {x + o.x, y + o.y}; }
    constexpr Vec2 operator-(Vec2 o) const { return {x - o.x, y - o.y}; }
    constexpr Vec2 operator-() const { return {-x, -y}; }
    constexpr Vec2 operator*(float f) const { return {x * f, y * f}; }
    constexpr Vec2 operator*(Vec2 o) const { return {x * o.x, y * o.y}; }
    constexpr Vec2 operator/(float f) const { return {x / f, y / f}; }
    constexpr Vec2& operator+=(Vec2 o) { return *this = *this + o; }
    constexpr Vec2& operator-=(Vec2 o) { return *this = *this - o; }
    constexpr Vec2& operator*=(float f) { return *this = *this * f; }
    // Compares exactly, with no tolerance for rounding.
    constexpr bool operator==(const Vec2&) const = default;

    float Length() const { return std::sqrt(x * x + y * y); }
    // Saves the square root when only comparing: {3, 4} gives 25, to be held against a squared
    // distance.
    constexpr float LengthSquared() const { return x * x + y * y; }
};

// t is not clamped: from 10 to 20, a t of 1.5 gives 25.
constexpr float Lerp(float from, float to, float t) {
    return from + (to - from) * t;
}
constexpr Vec2 Lerp(Vec2 from, Vec2 to, float t) {
    return from + (to - from) * t;
}
inline float Distance(Vec2 a, Vec2 b) {
    return (a - b).Length();
}

// An upright rectangle, counted from its bottom left.
struct Rect {
    float x = 0, y = 0, width = 0, height = 0;

    constexpr bool operator==(const Rect&) const = default;
    constexpr float Right() const { return x + width; }
    constexpr float Top() const { return y + height; }
    constexpr Vec2 Min() const { return {x, y}; }
    constexpr Vec2 Size() const { return {width, height}; }
    constexpr Vec2 Center() const { return {x + width / 2, y + height / 2}; }
    // Left and bottom edges belong to the rectangle, right and top do not. Of two that share an
    // edge, only one contains a point on it, and an empty one contains none.
    constexpr bool Contains(Vec2 p) const { return p.x >= x && p.x < Right() && p.y >= y && p.y < Top(); }
    // Touching edges do not count: x from 0 to 10 and x from 10 to 15 fail at 10 < 10.
    constexpr bool Overlaps(const Rect& o) const {
        return x < o.Right() && o.x < Right() && y < o.Top() && o.y < Top();
    }
    // Sizes stop at zero instead of going negative. For x from 0 to 4 and x from 6 to 10, left is
    // 6 and the width max(0, 4 - 6) = 0, though the height may still be positive.
    constexpr Rect Intersection(const Rect& o) const {
        const float left = std::max(x, o.x), bottom = std::max(y, o.y);
        return {left, bottom, std::max(0.f, std::min(Right(), o.Right()) - left),
                std::max(0.f, std::min(Top(), o.Top()) - bottom)};
    }
};

// Straight colour and opacity, each from 0 to 1.
struct Color {
    float r = 1, g = 1, b = 1, a = 1;

    constexpr bool operator==(const Color&) const = default;
    constexpr Color operator*(Color o) const { return {r * o.r, g * o.g, b * o.b, a * o.a}; }
    constexpr Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
    // Values are not clamped: 255 becomes 1, and anything above it goes past 1.
    static constexpr Color FromBytes(int r, int g, int b, int a = 255) {
        return {float(r) / 255, float(g) / 255, float(b) / 255, float(a) / 255};
    }
};

constexpr Color Lerp(Color from, Color to, float t) {
    return {Lerp(from.r, to.r, t), Lerp(from.g, to.g, t), Lerp(from.b, to.b, t), Lerp(from.a, to.a, t)};
}

// Scale, turn and shift in one: first column, second column, offset.
struct Transform {
    // The defaults change nothing: x and y keep their scale, and the offset is zero.
    float a = 1, b = 0, c = 0, d = 1;
    Vec2 offset;

    static Transform Make(Vec2 position, float degrees, Vec2 scale) {
        // Without a turn the cross terms are exactly zero and no sine or cosine is needed.
        if (degrees == 0) return {scale.x, 0, 0, scale.y, position};
        const float radians = degrees * Pi / 180, cos = std::cos(radians), sin = std::sin(radians);
        // Scale comes first, then the turn, then the shift. With position {5, 0}, 90 degrees and
        // scale {2, 1}, the point {1, 0} becomes {2, 0}, then {0, 2}, then {5, 2}, apart from
        // rounding.
        return {cos * scale.x, sin * scale.x, -sin * scale.y, cos * scale.y, position};
    }
    constexpr Vec2 Apply(Vec2 p) const { return Vec2{a * p.x + c * p.y, b * p.x + d * p.y} + offset; }
    // The right side acts first: (outer * inner).Apply(p) equals outer.Apply(inner.Apply(p)),
    // apart from rounding. Swapping the two generally gives another result.
    constexpr Transform operator*(const Transform& inner) const {
        return {a * inner.a + c * inner.b, b * inner.a + d * inner.b, a * inner.c + c * inner.d,
                b * inner.c + d * inner.d, Apply(inner.offset)};
    }
    // A transform flattened to nothing has no way back: everything maps to the origin.
    constexpr Transform Inverse() const {
        // Zero when either scale is zero. Only an exact zero is caught below; a tiny value still
        // gives a very large inverse.
        const float determinant = a * d - b * c;
        if (determinant == 0) return {0, 0, 0, 0, {}};
        Transform inverse{d / determinant, -b / determinant, -c / determinant, a / determinant, {}};
        // Apply must run while the inverse's own offset is still zero. For scale 2 and offset {6,
        // 0}, it halves the offset and negates it to {-3, 0}; then 1 goes to 8 and back as 4 - 3 =
        // 1.
        inverse.offset = -inverse.Apply(offset);
        return inverse;
    }
};

} // namespace Purrfold
