/*
 * Ties closures and values to the life of a view. The modifiers describe content whose function
 * runs at each build, and those that need a memory keep it in an object from context.remember.
 * Comparing that object with the incoming value tells a first build from a repeated or a changed
 * one. onAppear and reaction hand their actions to the tree's react instead of calling them in the
 * middle of a build.
 */
#include <Tasks/MainQueue.h>

#include "AppActivity.h"
#include "Describe.h"
#include "EnvironmentKeys.h"
#include "Moving.h"
#include "ViewTree.h"

namespace mac {
namespace {

struct Identified final : Description {
    View content;
    std::uint64_t id;
    Identified(View view, std::uint64_t given) : content(std::move(view)), id(given) {}
    std::unique_ptr<Element> build(Context& context) const override { return context.identifiedBy(id).build(content); }
};

struct Appearance {
    bool hasAppeared = false;
};

// Its destruction is the event: when the remembered object goes, the action is moved to the main
// queue. An empty action posts nothing.
struct Disappearance {
    std::function<void()> action;
    ~Disappearance() {
        // Not inside the rebuilding that removed the view.
        if (action) MainQueue::post(std::move(action));
    }
};

struct RunningWork {
    // Empty until the first build, so that any id, 0 included, differs from it and starts the
    // work.
    std::optional<std::uint64_t> id;
    TaskHandle<void> handle;
    ~RunningWork() { handle.cancel(); }
};

// An empty value means that nothing was built before, so a first build never counts as a change.
struct LastDrawn {
    std::any value;
};

// Only a difference in this number matters: onAppActive gives it to onChange as the value to
// watch.
Observed<int> timesActive = 0;

} // namespace

void noteAppActive() { timesActive = timesActive + 1; }

View View::withIdentity(std::uint64_t id) const {
    // Nothing stays nothing, without a wrapper that carries an id.
    return isNothing() ? View() : View(std::make_shared<const Identified>(*this, id));
}

View View::onAppear(std::function<void()> action) const {
    return describe([content = *this, action = std::move(action)](Context& context) {
        auto life = context.remember<Appearance>();
        // The exchange sets the flag and returns what it was: false at the first build, which
        // queues the action, and true at later ones.
        if (!std::exchange(life->hasAppeared, true)) context.tree().react(action);
        return context.build(content);
    });
}

View View::onDisappear(std::function<void()> action) const {
    return describe([content = *this, action = std::move(action)](Context& context) {
        // Replaced at each build, so the action that finally runs is the one from the latest
        // build.
        context.remember<Disappearance>()->action = action;
        return context.build(content);
    });
}

View View::onAppActive(std::function<void()> action) const {
    return describe([content = *this, action = std::move(action)](Context& context) {
        return context.build(content.onChange(timesActive.get(), action));
    });
}

View View::taskWithId(std::uint64_t id, std::function<Task<void>()> work) const {
    return describe([content = *this, id, work = std::move(work)](Context& context) {
        auto running = context.remember<RunningWork>();
        // Going from id 3 to 3 leaves the work alone, even if `work` is another function now;
        // going to 4 cancels the work for 3 before its handle is overwritten.
        if (running->id != id) {
            running->id = id;
            running->handle.cancel();
            running->handle = start(work);
        }
        return context.build(content);
    });
}

View View::reaction(std::any value, bool (*areEqual)(const std::any&, const std::any&),
                    std::function<void(const std::any&, const std::any&)> action) const {
    return describe(
        [content = *this, value = std::move(value), areEqual, action = std::move(action)](Context& context) {
            auto last = context.remember<LastDrawn>();
            if (last->value.has_value() && !areEqual(last->value, value))
                context.tree().react([action, before = last->value, value] { action(before, value); });
            // Stored after the comparison, and at the first build too. The action above has its
            // own copy of the old value, which is overwritten here before the build ends.
            last->value = value;
            return context.build(content);
        });
}

View View::animationFor(Animation animation, std::any value, bool (*areEqual)(const std::any&, const std::any&)) const {
    return describe([content = *this, animation, value = std::move(value), areEqual](Context& context) {
        auto last = context.remember<LastDrawn>();
        bool isChanging = last->value.has_value() && !areEqual(last->value, value);
        last->value = value;
        // An outer change goes on for what this one doesn't watch.
        auto& outer = context[env::transaction];
        // Reduced motion gives a transaction that isn't changing, even when the value differs. The
        // next line tests the local isChanging, so the outer animation doesn't slip in for such a
        // change either.
        Transaction transaction{animation, isChanging && !context[env::reduceMotion]};
        if (!isChanging && outer && outer->isChanging) transaction = *outer;
        return context.with(env::transaction, transaction).build(content);
    });
}

} // namespace mac
