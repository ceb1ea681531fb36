/*
 * Fades views in and out when the identity in a place changes, and slides views between places
 * that share a key. For a transition, the build takes the child out of the old element and sets up
 * two opacities in a Crossfade, which the new element's paint then reads. For matched geometry,
 * the elements share one moving rectangle in window coordinates, and each paint sets its goal
 * before placing the child.
 */
#include "Describe.h"
#include "Moving.h"

namespace mac {
namespace {

class TransitionElement;

/// What a place shows now, and what is fading out of it.
struct Crossfade {
    // Not owned: the constructor of an element sets it and the destructor clears it. Null means
    // that no element stands in this place.
    TransitionElement* current = nullptr;
    std::uint64_t shown = 0;
    std::unique_ptr<Element> leaving;
    Moving<double> presence, absence;
};

class TransitionElement : public Element {
public:
    TransitionElement(std::unique_ptr<Element> inner, std::shared_ptr<Crossfade> fade) :
        Element(std::move(inner)), fade_(std::move(fade)) {
        fade_->current = this;
    }
    ~TransitionElement() override {
        // A new element may be made before the old one is destroyed. Then `current` already points
        // to the new one and must be left alone.
        if (fade_->current == this) fade_->current = nullptr;
    }

    std::unique_ptr<Element> giveAway() { return releaseChild(); }
    // The child is missing after giveAway, or when the content was built to nothing.
    bool isNothing() const override { return !child() || child()->isNothing(); }

    void paint(Canvas& canvas) const override {
        // The old child is let go by the first paint after its fade has ended; until then it is
        // drawn first and so lies under the new one.
        if (fade_->leaving && !fade_->absence.isMoving(canvas.time())) fade_->leaving = nullptr;
        if (fade_->leaving) canvas.layer({.opacity = fade_->absence.at(canvas)}, [&] { fade_->leaving->draw(canvas); });
        double opacity = fade_->presence.at(canvas);
        if (opacity >= 1) return paintChildren(canvas);
        canvas.layer({.opacity = opacity}, [&] { paintChildren(canvas); });
    }

private:
    std::shared_ptr<Crossfade> fade_;
};

/// Slides between the places where its namesakes are drawn.
struct MatchedElement : Element {
    std::shared_ptr<Moving<Rect>> place_;
    /// Only the first drawing after a change moves; a resized window doesn't.
    mutable std::optional<Transaction> transaction;

    MatchedElement(std::unique_ptr<Element> inner, std::shared_ptr<Moving<Rect>> shared,
                   std::optional<Transaction> change) :
        Element(std::move(inner)), place_(std::move(shared)), transaction(change) {}

    void paint(Canvas& canvas) const override {
        Point corner = toWindow({0, 0});
        place_->set({corner.x, corner.y, frame().width, frame().height}, std::exchange(transaction, std::nullopt),
                    canvas.time());
        // From window coordinates to this element's own: if the movement has got to x = 200 and
        // the element begins at 300, the child is placed at -100.
        Rect now = place_->at(canvas).moved({-corner.x, -corner.y});
        child()->place(now);
        paintChildren(canvas);
    }
};

} // namespace

View View::transition(Transition transition) const {
    if (transition == Transition::none) return *this;
    return describe([content = *this](Context& context) -> std::unique_ptr<Element> {
        auto fade = context.remember<Crossfade>();
        auto inner = context.build(content);
        auto identity = inner ? inner->identity() : 0;
        // Has to be read before the new TransitionElement is made below, as its constructor sets
        // `current`.
        bool isFirst = !fade->current;
        if (identity != fade->shown) {
            auto& change = context[env::transaction];
            double time = context.tree().time();
            bool isChanging = change && change->isChanging;
            if (fade->current && isChanging) {
                fade->leaving = fade->current->giveAway();
                fade->absence = {};
                // A fresh Moving gets its start first and its goal second: 1 and then 0 for what
                // leaves.
                fade->absence.set(1, change, time);
                fade->absence.set(0, change, time);
            }
            fade->presence = {};
            // In a changing transaction a successor starts at 0 and fades in. The first element of
            // a place, or one that comes without animation, starts at 1 and so is fully there at
            // once.
            fade->presence.set(isChanging && !isFirst ? 0 : 1, change, time);
            fade->presence.set(1, change, time);
            fade->shown = identity;
        }
        return std::make_unique<TransitionElement>(std::move(inner), fade);
    });
}

View View::matchedGeometry(std::string id, const void* group) const {
    // The address of the group serves only as a number in the key, so equal ids in different
    // groups have separate places.
    return describe([content = *this, key = Context::mix(std::hash<std::string>{}(id),
                                                         reinterpret_cast<std::uintptr_t>(group))](Context& context) {
        auto place = context.rememberInWindow<Moving<Rect>>(key);
        return wrap<MatchedElement>(context.build(content), place, context[env::transaction]);
    });
}

} // namespace mac
