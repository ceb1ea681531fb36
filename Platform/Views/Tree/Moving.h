#pragma once

#include <memory>
#include <optional>

#include "Canvas.h"
#include "Context.h"
#include "ViewTree.h"

namespace mac {

/// What `.animation(…)` says to the views inside.
struct Transaction {
    Animation animation;
    /// Whether the value that it watches just changed.
    bool isChanging = false;
};
namespace env {
inline const EnvironmentKey<std::optional<Transaction>> transaction{std::nullopt};
}

inline double mix(double a, double b, double t) { return a + (b - a) * t; }
inline Point mix(Point a, Point b, double t) { return {mix(a.x, b.x, t), mix(a.y, b.y, t)}; }
inline Rect mix(const Rect& a, const Rect& b, double t) {
    return {mix(a.x, b.x, t), mix(a.y, b.y, t), mix(a.width, b.width, t), mix(a.height, b.height, t)};
}
Paint mix(const Paint& a, const Paint& b, double t);

/// A drawn value that moves to its new one inside `.animation(…)` and simply changes elsewhere.
template <class T>
class Moving {
public:
    static std::shared_ptr<Moving> make(Context& context, T target, std::uint64_t key = 0) {
        auto& transaction = context[env::transaction];
        if (!transaction) {
            auto still = std::make_shared<Moving>();
            still->to_ = std::move(target);
            return still;
        }
        auto moving = context.remember<Moving>(key);
        moving->set(std::move(target), transaction, context.tree().time());
        return moving;
    }

    /// Moves to another value when the transaction says so, else jumps.
    void set(T target, const std::optional<Transaction>& transaction, double time) {
        if (to_ && *to_ == target) return;
        if (to_ && transaction && transaction->isChanging) {
            from_ = at(time);
            start_ = time;
            animation_ = transaction->animation;
        } else {
            from_.reset();
        }
        to_ = std::move(target);
    }

    const T& target() const { return *to_; }
    bool isMoving(double time) const { return from_ && !animation_.isOver(time - start_); }
    T at(double time) const { return isMoving(time) ? mix(*from_, *to_, animation_.progress(time - start_)) : *to_; }
    T at(Canvas& canvas) const {
        if (isMoving(canvas.time())) canvas.animates();
        return at(canvas.time());
    }

private:
    std::optional<T> from_, to_;
    Animation animation_;
    double start_ = 0;
};

} // namespace mac
