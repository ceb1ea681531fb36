#include "Describe.h"
#include "EnvironmentKeys.h"
#include "Moving.h"
#include "PreviewLayer.h"
#include "ScrollArea.h"
#include "Shape.h"
#include "SheetQueue.h"
#include "Stack.h"
#include "ViewTree.h"
#include "WindowLayers.h"

namespace mac {
namespace {

/// Weak, as the queue itself keeps the environment of the sheet that it shows.
const EnvironmentKey<std::weak_ptr<SheetQueue>> sheets{{}};

/// A sheet may take nearly all the height of a low window below the title bar. If that isn't enough, it scrolls.
constexpr double cornerRadius = 14, titleBar = 28;
constexpr Padding margins{.horizontal = 28, .top = titleBar, .bottom = 2};
constexpr Color surface{RGBA{0.96f, 0.96f, 0.97f, 1}, RGBA{0.16f, 0.16f, 0.18f, 1}};
constexpr Color edge{RGBA{0, 0, 0, 0.12f}, RGBA{1, 1, 1, 0.14f}};
constexpr Color dimming{RGBA{0, 0, 0, 0.22f}, RGBA{0, 0, 0, 0.45f}};

/// Gives the keyboard back to who had it before the sheet came, unless something else has taken it since.
struct KeyboardLoan {
    std::weak_ptr<ViewTree> tree;
    /// Who had it, then who gets it if that one goes meanwhile: the list around a row, who had it before a preview.
    std::vector<std::weak_ptr<FocusTarget>> before;
    ~KeyboardLoan() {
        auto alive = tree.lock();
        if (!alive || alive->focusedElement()) return;
        auto there = std::ranges::find_if(before, [](auto& one) { return !one.expired(); });
        alive->focus(there == before.end() ? nullptr : there->lock());
    }
};

void lendKeyboard(Context& context) {
    auto loan = context.remember<KeyboardLoan>();
    if (!loan->tree.expired()) return;
    loan->tree = context.tree().weak_from_this();
    loan->before = context.tree().focusedTargets();
    auto& previews = *context.tree().layers().previews;
    if (previews.request()) loan->before.push_back(previews.keyboardBefore());
    context.tree().react([&tree = context.tree()] {
        if (!tree.focusedElement()) tree.focus(nullptr);
    });
}

/// Shows what its content was built as last, once that is frozen: a sheet that leaves keeps its texts and its state,
/// whatever has become of what they speak of.
class Freezable : public Element {
public:
    struct Memory {
        Freezable* shown = nullptr;
    };

    Freezable(std::unique_ptr<Element> inner, std::shared_ptr<Memory> memory, bool isFrozen) :
        Element(std::move(inner)), memory_(std::move(memory)), isFrozen_(isFrozen) {
        memory_->shown = this;
    }
    ~Freezable() override {
        if (memory_->shown == this) memory_->shown = nullptr;
    }
    bool isFrozen() const override { return isFrozen_; }
    std::unique_ptr<Element> giveAway() { return releaseChild(); }

private:
    std::shared_ptr<Memory> memory_;
    bool isFrozen_;
};

View freezable(View content, bool isFrozen) {
    return describe([content = std::move(content), isFrozen](Context& context) {
        auto memory = context.remember<Freezable::Memory>();
        bool isKept = isFrozen && memory->shown;
        return wrap<Freezable>(isKept ? memory->shown->giveAway() : context.build(content), memory, isFrozen);
    });
}

struct SheetPanel {
    std::shared_ptr<SheetQueue> queue;

    View body(Context& context) const {
        const Environment& given = queue->environment();
        auto inherit = [given](const Environment& here) {
            return given.with(env::transaction, std::optional<Transaction>())
                .with(env::stackAxis, std::optional<Axis>())
                .with(env::isFocused, false)
                .with(sheets, here[sheets]);
        };
        auto inner = context.remember<SheetQueue>();
        RoundedRectangle outline(cornerRadius);
        View panel = ScrollArea({.fitsContent = true}, queue->content())
                         .clipShape(outline)
                         .background(outline.fill(surface).shadow(Color::black.opacity(0.35), 28, 0, 14))
                         .overlay(outline.strokeBorder(edge).hitTesting(false))
                         .colorScheme(given[env::colorScheme])
                         .transformEnvironment(inherit)
                         .accessibility({.role = Role::dialog, .isContainer = true});
        return withSheets(panel.padding(margins).frame({.maxWidth = infinity, .maxHeight = infinity}), inner);
    }
};

struct SheetLayer {
    std::shared_ptr<SheetQueue> queue;

    View body(Context& context) const {
        queue->changed = context.invalidation();
        if (queue->phase() == SheetQueue::Phase::none) return {};
        if (queue->isUp()) lendKeyboard(context);
        bool isUp = queue->phase() == SheetQueue::Phase::up;
        View panel = freezable(SheetPanel{queue}, queue->phase() == SheetQueue::Phase::leaving);
        View placed = panel.offset(0, isUp ? 0 : -36).opacity(isUp ? 1 : 0).id(queue->number());
        View dimmed = View(dimming).opacity(isUp ? 1 : 0);
        View all = ZStack{Alignment::center, dimmed, placed}
                       .animation(Animation::easeOut(0.22), isUp)
                       .environment(env::reduceMotion, queue->environment()[env::reduceMotion]);
        return reachable(all, [queue = queue] { return queue->isUp(); });
    }
};

} // namespace

View withSheets(View content, std::shared_ptr<SheetQueue> queue) {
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
        if (request->isWanted) {
            request->content = content();
            request->environment = context.environment();
        }
        if (queue) queue->update(request);
        return context.build(*this);
    });
}

} // namespace mac
