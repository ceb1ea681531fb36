/*
 * Turns the seconds since an animation began into how far its value has come. `progress()` settles
 * the start and the end first, then computes a spring directly from the time; other curves get the
 * elapsed part of the duration, folded into a single run if they repeat.
 */
#include "Animation.h"

#include <cmath>
#include <numbers>

namespace mac {

/// The cubic timing curve through (0, 0) and (1, 1) with two control points.
static double bezier(double x1, double y1, double x2, double y2, double x) {
    auto at = [](double a, double b, double t) {
        return ((1 - 3 * b + 3 * a) * t + (3 * b - 6 * a)) * t * t + 3 * a * t;
    };
    // The curve gives x and y by a parameter, so the parameter for x is searched by halving. That
    // needs x to grow steadily, which holds for control points with x from 0 to 1; 24 halvings
    // leave an error below 0.0000001.
    double low = 0, high = 1;
    for (int i = 0; i < 24; ++i) {
        double middle = (low + high) / 2;
        (at(x1, x2, middle) < x ? low : high) = middle;
    }
    return at(y1, y2, low);
}

// From a damping of 1 on, the formula without oscillation is used: the other would divide by a
// frequency of zero.
static double sprung(double response, double damping, double t) {
    double omega = 2 * std::numbers::pi / response;
    if (damping >= 1) return 1 - std::exp(-omega * t) * (1 + omega * t);
    double damped = omega * std::sqrt(1 - damping * damping);
    return 1 -
           std::exp(-damping * omega * t) * (std::cos(damped * t) + damping * omega / damped * std::sin(damped * t));
}

double Animation::progress(double seconds) const {
    if (seconds <= 0) return 0;
    // Ends at exactly 1, where the spring formula would only come close.
    if (isOver(seconds)) return 1;
    if (curve == Curve::spring) return sprung(duration, damping, seconds);
    double part = seconds / duration;
    if (repeatsForever) {
        // Odd runs go backwards: a part of 1.25 is a quarter into the second run and becomes 0.75.
        bool isReturning = autoreverses && std::fmod(part, 2) >= 1;
        part = std::fmod(part, 1);
        if (isReturning) part = 1 - part;
    }
    switch (curve) {
    case Curve::easeIn: return bezier(0.42, 0, 1, 1, part);
    case Curve::easeOut: return bezier(0, 0, 0.58, 1, part);
    case Curve::easeInOut: return bezier(0.42, 0, 0.58, 1, part);
    default: return part;
    }
}

bool Animation::isOver(double seconds) const {
    if (repeatsForever) return false;
    if (duration <= 0) return seconds >= 0;
    // A spring is at rest once it is within a thousandth of its goal.
    double end = curve == Curve::spring ? duration * 1.1 / std::min(damping, 1.0) + 0.05 : duration;
    return seconds >= end;
}

} // namespace mac
