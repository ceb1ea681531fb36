#pragma once

namespace mac {

/// How a drawn value moves to its new one. With reduced motion on, nothing moves: the new value is there at once.
struct Animation {
    enum class Curve { linear, easeIn, easeOut, easeInOut, spring };
    Curve curve = Curve::easeInOut;
    /// Seconds; for a spring, its response.
    double duration = 0.35;
    double damping = 1;
    bool repeatsForever = false;
    bool autoreverses = false;
    bool operator==(const Animation&) const = default;

    static constexpr Animation linear(double seconds) { return {Curve::linear, seconds}; }
    static constexpr Animation easeIn(double seconds = 0.35) { return {Curve::easeIn, seconds}; }
    static constexpr Animation easeOut(double seconds = 0.35) { return {Curve::easeOut, seconds}; }
    static constexpr Animation easeInOut(double seconds = 0.35) { return {Curve::easeInOut, seconds}; }
    static constexpr Animation spring(double response = 0.5, double damping = 0.825) {
        return {Curve::spring, response, damping};
    }
    constexpr Animation repeatForever(bool autoreverse = true) const {
        Animation result = *this;
        result.repeatsForever = true;
        result.autoreverses = autoreverse;
        return result;
    }

    /// How far the value has come (0 to 1, a spring may overshoot) after `seconds`.
    double progress(double seconds) const;
    bool isOver(double seconds) const;
};

/// How a view comes and goes when it is added or removed inside an animated change.
enum class Transition { none, opacity };

} // namespace mac
