/*
 * Turns the share of time that has passed into the share of a movement that is done. Eased finds a
 * family function and its mirroring by counting in the enum, so the order of Ease and the order of
 * the families belong together. CurveThrough builds a callable from points instead, and WordsOf
 * pairs names with eases. Nothing here keeps state between calls but the fixed table of words.
 */
#include "engine/motion/Ease.h"

namespace Purrfold {

namespace {

// Each family is written once, as its slow beginning; "Out" and "InOut" are mirrored from it.
using Family = float (*)(float);

float Sine(float t) {
    return 1 - std::cos(t * Pi / 2);
}
float Quad(float t) {
    return t * t;
}
float Cubic(float t) {
    return t * t * t;
}
float Quart(float t) {
    return t * t * t * t;
}
float Quint(float t) {
    return t * t * t * t * t;
}
// The power alone gives about 0.001 at 0, so 0 is answered apart and the movement starts without a
// small jump.
float Expo(float t) {
    return t <= 0 ? 0 : std::pow(2.f, 10 * (t - 1));
}
float Circ(float t) {
    return 1 - std::sqrt(std::max(0.f, 1 - t * t));
}
float Back(float t) {
    constexpr float reach = 1.70158f; // goes a tenth too far
    return t * t * ((reach + 1) * t - reach);
}
float Elastic(float t) {
    if (t <= 0 || t >= 1) return t <= 0 ? 0.f : 1.f;
    constexpr float period = 0.3f;
    return -std::pow(2.f, 10 * (t - 1)) * std::sin((t - 1 - period / 4) * 2 * Pi / period);
}
float Bounce(float t) {
    // Four hops, each a parabola with its top in the middle; from the end, because this is the mirrored half.
    constexpr float strength = 7.5625f, width = 2.75f;
    struct Hop {
        float until, middle, height;
    };
    // At t = 0.5, left is 0.5 and falls in the second hop (0.364 to 0.727), whose middle is 0.545;
    // the result is 1 - (0.016 + 0.75), about 0.234.
    const float left = 1 - t;
    for (const Hop hop :
         {Hop{1, 0, 0}, Hop{2, 1.5f, 0.75f}, Hop{2.5f, 2.25f, 0.9375f}, Hop{3, 2.625f, 0.984375f}})
        if (left < hop.until / width) {
            const float fromMiddle = left - hop.middle / width;
            return 1 - (strength * fromMiddle * fromMiddle + hop.height);
        }
    return 0;
}

} // namespace

float Eased(Ease ease, float time) {
    if (ease == Ease::Linear) return time;
    if (ease == Ease::SmoothStep) return time * time * (3 - 2 * time);
    constexpr Family families[] = {Sine, Quad, Cubic, Quart, Quint, Expo, Circ, Back, Elastic, Bounce};
    // Counts from InSine in threes: OutBack is 22, so 22 / 3 = 7 picks Back and 22 % 3 = 1 picks
    // the mirrored end. Linear and SmoothStep stand before InSine and must be answered above.
    const int index = int(ease) - int(Ease::InSine);
    const Family slowStart = families[index / 3];
    switch (index % 3) {
    case 0:
        return slowStart(time);
    case 1:
        return 1 - slowStart(1 - time);
    default:
        // Both halves give a half at 0.5, so they meet there; InOutQuad at 0.75 gives 1 - 0.25 / 2
        // = 0.875.
        return time < 0.5f ? slowStart(time * 2) / 2 : 1 - slowStart(2 - time * 2) / 2;
    }
}

Curve CurveThrough(std::vector<Vec2> points) {
    return [points = std::move(points)](float time) {
        if (points.empty()) return time;
        if (time <= points.front().x) return points.front().y;
        if (time >= points.back().x) return points.back().y;
        // Time is below the last point's here, so the search stops inside the list without a check
        // of its own.
        std::size_t next = 1;
        while (points[next].x < time)
            ++next;
        // The first and last points are flat, so the curve sets out and arrives gently; between
        // them the slope is that of the line joining both neighbours.
        const auto slope = [&](std::size_t i) {
            if (i == 0 || i + 1 == points.size()) return 0.f;
            return (points[i + 1].y - points[i - 1].y) / std::max(1e-6f, points[i + 1].x - points[i - 1].x);
        };
        // A cubic Hermite piece; the slopes are multiplied by the width because t runs from 0 to 1
        // within it. Through (0, 0), (0.5, 0.8), (1, 1), time 0.25 gives 0.4 - 0.0625 = 0.3375.
        const Vec2 a = points[next - 1], b = points[next];
        const float width = std::max(1e-6f, b.x - a.x), t = (time - a.x) / width, t2 = t * t, t3 = t2 * t;
        return (2 * t3 - 3 * t2 + 1) * a.y + (t3 - 2 * t2 + t) * width * slope(next - 1) +
               (3 * t2 - 2 * t3) * b.y + (t3 - t2) * width * slope(next);
    };
}

const std::vector<std::pair<std::string_view, Ease>>& WordsOf(Ease) {
    static const std::vector<std::pair<std::string_view, Ease>> words{
        {"linear", Ease::Linear},           {"smooth-step", Ease::SmoothStep},
        {"in-sine", Ease::InSine},          {"out-sine", Ease::OutSine},
        {"in-out-sine", Ease::InOutSine},   {"in-quad", Ease::InQuad},
        {"out-quad", Ease::OutQuad},        {"in-out-quad", Ease::InOutQuad},
        {"in-cubic", Ease::InCubic},        {"out-cubic", Ease::OutCubic},
        {"in-out-cubic", Ease::InOutCubic}, {"in-back", Ease::InBack},
        {"out-back", Ease::OutBack},        {"in-out-back", Ease::InOutBack},
        {"in-elastic", Ease::InElastic},    {"out-elastic", Ease::OutElastic},
        {"in-bounce", Ease::InBounce},      {"out-bounce", Ease::OutBounce},
    };
    return words;
}

} // namespace Purrfold
