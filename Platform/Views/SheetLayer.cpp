/*
 * Shows sheets over a window's content, one queue for each layer. View::sheet files a request with
 * the queue that it finds in its environment, and withSheets puts that queue there and lays a
 * SheetLayer over the content. The layer follows the queue's phase, dims what is behind and shows
 * a SheetPanel, which wraps its own content in withSheets again, so a sheet opened from a sheet
 * lands on top of it.
 */
#include "Describe.h"
#include "EnvironmentKeys.h"
#include "Moving.h"
#include "Shape.h"
#include "SheetQueue.h"
#include "Stack.h"
#include "ViewTree.h"
#include "WindowLayers.h"

namespace mac {
namespace {

/// Weak, as the queue itself keeps the environment of the sheet that it shows.
const EnvironmentKey<std::weak_ptr<SheetQueue>> sheets{{}};

constexpr double cornerRadius = 14, margin = 28;
constexpr Color surface{RGBA{0.96f, 0.96f, 0.97f, 1}, RGBA{0.16f, 0.16f, 0.18f, 1}};
constexpr Color edge{RGBA{0, 0, 0, 0.12f}, RGBA{1, 1, 1, 0.14f}};
constexpr Color dimming{RGBA{0, 0, 0, 0.22f}, RGBA{0, 0, 0, 0.45f}};

/// Gives the keyboard back to who had it before the sheet came.
struct KeyboardLoan {
    // Weak, so that a loan keeps no tree alive; while it is unset, the loan has not been taken
    // yet.
    std::weak_ptr<ViewTree> tree;
    std::weak_ptr<FocusTarget> before;
    // Runs when the panel's remembered state is dropped. Nothing happens if the tree or the
    // earlier target is gone by then.
    ~KeyboardLoan() {
        auto alive = tree.lock();
        if (auto target = before.lock(); target && alive) alive->focus(target);
    }
};

struct SheetPanel {
    std::shared_ptr<SheetQueue> queue;

    View body(Context& context) const {
        auto loan = context.remember<KeyboardLoan>();
        // True only on the first build. Taking the loan again on a rebuild would record a target
        // inside the sheet as the one to go back to.
        if (loan->tree.expired()) {
            loan->tree = context.tree().weak_from_this();
            context.tree().react([loan, &tree = context.tree()] {
                loan->before = tree.focusedTarget();
                tree.focus(nullptr);
            });
        }
        const Environment& given = queue->environment();
        // The content sees the environment of the view that asked for the sheet, except for what
        // belongs to that view's place: transaction, stack axis and focus. The sheet queue comes
        // from here, or nested sheets would go to the queue that already shows this one.
        auto inherit = [given](const Environment& here) {
            return given.with(env::transaction, std::optional<Transaction>())
                .with(env::stackAxis, std::optional<Axis>())
                .with(env::isFocused, false)
                .with(sheets, here[sheets]);
        };
        auto inner = context.remember<SheetQueue>();
        RoundedRectangle outline(cornerRadius);
        View panel = queue->content()
                         .clipShape(outline)
                         .background(outline.fill(surface).shadow(Color::black.opacity(0.35), 28, 0, 14))
                         .overlay(outline.strokeBorder(edge).hitTesting(false))
                         .colorScheme(given[env::colorScheme])
                         .transformEnvironment(inherit)
                         .accessibility({.role = Role::dialog, .isContainer = true});
        return withSheets(panel.padding(margin).frame({.maxWidth = infinity, .maxHeight = infinity}), inner);
    }
};

struct SheetLayer {
    std::shared_ptr<SheetQueue> queue;

    View body(Context& context) const {
        queue->changed = context.invalidation();
        if (queue->phase() == SheetQueue::Phase::none) return {};
        bool isUp = queue->phase() == SheetQueue::Phase::up;
        // Unless up, the panel is transparent and 36 points higher, so a change of isUp slides and
        // fades it. The id ties remembered state, such as the keyboard loan, to one sheet.
        View panel = View(SheetPanel{queue}).offset(0, isUp ? 0 : -36).opacity(isUp ? 1 : 0).id(queue->identity());
        View dimmed = View(dimming).opacity(isUp ? 1 : 0);
        return ZStack{Alignment::center, dimmed, panel}
            .animation(Animation::easeOut(0.22), isUp)
            .environment(env::reduceMotion, queue->environment()[env::reduceMotion])
            .accessibilityHidden(!queue->isUp())
            .hitTesting(queue->isUp());
    }
};

} // namespace

View withSheets(View content, std::shared_ptr<SheetQueue> queue) {
    // The environment holds the queue weakly; the layer and this condition share ownership of it.
    View behind = reachable(content.environment(sheets, queue), [queue] { return !queue->isUp(); });
    return layered(behind, {SheetLayer{queue}});
}

View View::sheet(Binding<bool> isPresented, std::function<View()> content, std::function<void()> onDismiss) const {
    return describe([=, *this](Context& context) {
        auto queue = context[sheets].lock();
        auto request = context.remember<SheetQueue::Request>();
        request->identity = context.identity();
        request->isWanted = queue && isPresented.get();
        request->onDismiss = onDismiss;
        request->queue = queue;
        // Refreshed only while wanted, so a sheet on its way out still has its last content and
        // environment.
        if (request->isWanted) {
            request->content = content();
            request->environment = context.environment();
        }
        // Also called when the sheet is not wanted, as this is how the queue learns of it.
        if (queue) queue->update(request);
        return context.build(*this);
    });
}

} // namespace mac
