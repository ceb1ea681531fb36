/*
 * Shows one file preview over a window for whichever view asked last. A view with .filePreview
 * keeps a Request and passes it to update() whenever it is described; the layer holds that request
 * weakly and draws its panel from it. Closing and stepping only write to the request's path
 * binding, and the panel follows when update() sees the new value. The layer also borrows the
 * keyboard while the panel is open and gives it back in hide().
 */
#include "PreviewLayer.h"

#include <Data/Utf8.h>
#include <Files/Path.h>

#include "Button.h"
#include "Describe.h"
#include "EnvironmentKeys.h"
#include "FilePreview.h"
#include "Shape.h"
#include "Stack.h"
#include "Symbol.h"
#include "Text.h"
#include "TitleButtonStyle.h"
#include "ViewTree.h"
#include "WindowLayers.h"

namespace mac {

// Runs when the asking view's place is gone. If another view has taken over the panel meanwhile,
// request_ still points to that view's live request and the panel stays.
PreviewLayer::Request::~Request() {
    auto shown = layer.lock();
    // The panel's own pointer to this is already empty.
    if (shown && shown->keyboard_ && shown->request_.expired()) shown->hide();
}

void PreviewLayer::update(ViewTree& tree, const std::shared_ptr<Request>& request) {
    bool isWanted = request->path->get().has_value(), isShown = request_.lock() == request;
    if (!isWanted) {
        // Only the request that is shown may hide the panel. Other views with an empty path come
        // through here too and must not close it.
        if (isShown) hide();
        return;
    }
    if (!isShown) {
        request_ = request;
        tree_ = tree.weak_from_this();
        // When one request replaces another, the panel already has the keyboard. Storing the focus
        // again would then remember the panel itself instead of what had it before.
        if (!keyboard_) before_ = tree.focusedTarget();
        keyboard_ = std::make_shared<FocusTarget>();
        keyboard_->key = [this](const KeyEvent& event) { return key(event); };
        // Left to react() because no element carries the new target yet: PreviewPanel has to be
        // built with it first.
        tree.react([keyboard = keyboard_, &tree] { tree.focus(keyboard); });
    }
    if (changed) changed();
}

void PreviewLayer::hide() {
    bool hadKeyboard = false;
    auto tree = tree_.lock();
    // Must be read before keyboard_ is cleared. If the focus has moved elsewhere since, it is left
    // there.
    if (tree) hadKeyboard = tree->focusedTarget() == keyboard_;
    request_.reset();
    keyboard_ = nullptr;
    if (tree && hadKeyboard) tree->focus(before_.lock());
    if (changed) changed();
}

// Doesn't hide anything itself: it empties the path, and the panel goes when the view that asked
// is described again and calls update().
void PreviewLayer::close() {
    auto shown = request();
    auto tree = tree_.lock();
    if (!shown || !tree) return;
    // A button of the panel would take the keyboard with it: only the panel itself gives it back.
    auto* element = tree->focusedElement();
    // Climbs from the focused element to the panel. If it gets there, the focus was inside and
    // moves to the panel's own target, which is what hide() compares with. If not, the element
    // ends up null and the focus isn't touched.
    while (element && element->focusTarget() != keyboard_)
        element = element->parent();
    if (element) tree->focus(keyboard_);
    shown->path->set(std::nullopt);
}

void PreviewLayer::step(int by) {
    auto shown = request();
    if (!shown || shown->among.empty()) return;
    auto& all = shown->among;
    auto place = std::ranges::find(all, shown->path->get().value_or(""));
    // A path that isn't in the list leads to the first file, in whichever direction the step goes.
    int next = place == all.end() ? 0 : int(place - all.begin()) + by;
    // Stepping stops at both ends: with three files, a step of 1 from index 2 gives 3 and changes
    // nothing.
    if (next >= 0 && next < int(all.size())) shown->path->set(all[std::size_t(next)]);
}

bool PreviewLayer::key(const KeyEvent& event) {
    switch (event.chord.key) {
    case Key::escape:
    case Key::space: close(); return true;
    case Key::left:
    case Key::up: step(-1); return true;
    case Key::right:
    case Key::down: step(1); return true;
    default: return false;
    }
}

namespace {

constexpr Color surface{RGBA{0.97f, 0.97f, 0.975f, 1}, RGBA{0.145f, 0.145f, 0.16f, 1}};
constexpr Color edge{RGBA{0, 0, 0, 0.14f}, RGBA{1, 1, 1, 0.16f}}, line{RGBA{0, 0, 0, 0.08f}, RGBA{1, 1, 1, 0.1f}};

View iconButton(const std::string& symbol, const std::string& name, std::function<void()> action) {
    View icon = View(Symbol(symbol)).font(Font::system(12, Weight::bold)).foreground(Color::secondary).frame(24, 24);
    return View(Button(icon, std::move(action)))
        .buttonStyle(TitleButtonStyle{.ring = {}})
        .accessibilityLabel(name)
        .help(name);
}

struct PreviewPanel {
    std::shared_ptr<PreviewLayer> layer;

    View body(Context& context) const {
        // Set even while there is nothing to show, since update() relies on it to bring the panel
        // up.
        layer->changed = context.invalidation();
        auto request = layer->request();
        auto path = request ? request->path->get() : std::nullopt;
        if (!path) return {};
        // Makes an action for a button: the outer call fixes the direction, and the returned
        // function steps when pressed. It shares ownership of the layer.
        auto step = [layer = layer](int by) { return [=] { layer->step(by); }; };
        View arrows = when(request->among.size() > 1, [&] {
            return HStack{{.spacing = 2},
                          iconButton("chevron.left", "Previous", step(-1)),
                          iconButton("chevron.right", "Next", step(1))};
        });
        View bar = HStack{
            {.spacing = 8},
            iconButton("xmark", "Close", [layer = layer] { layer->close(); }),
            arrows,
            View(Text(repairText(lastComponent(*path))))
                .font(Font::system(13, Weight::bold))
                .lineLimit(1)
                .truncation(Truncation::middle),
            Spacer(),
        };
        View content = View(FilePreview{*path}).frame({.maxWidth = infinity, .maxHeight = infinity});
        RoundedRectangle outline(12);
        // The panel is built in the window's layer and not inside the view that asked, so it takes
        // the colour scheme and the focus ring from the environment stored in the request.
        View panel =
            VStack{
                {.spacing = 0},
                bar.padding({.horizontal = 10}).frame({.height = 38}),
                Rectangle().fill(line).frame({.height = 1}),
                content,
            }
                .frame({.maxWidth = 760, .maxHeight = 540})
                .clipShape(outline)
                .background(outline.fill(surface).shadow(Color::black.opacity(0.35), 26, 0, 12))
                .overlay(outline.strokeBorder(edge).hitTesting(false))
                .contentShape(outline)
                // What is behind it doesn't feel the pointer.
                .onTap([] {})
                .colorScheme(request->environment[env::colorScheme])
                .environment(env::focusRing, request->environment[env::focusRing])
                .accessibility({.role = Role::dialog, .label = "Quick Look", .isContainer = true});
        // Wraps the panel in an element that answers with the layer's keyboard target. This is
        // what lets the tree focus the panel and lets close() find it among the parents of a
        // focused button.
        auto keys = [panel, keyboard = layer->keyboard()](Context& inner) {
            struct Listening : Element {
                std::shared_ptr<FocusTarget> target;
                Listening(std::unique_ptr<Element> content, std::shared_ptr<FocusTarget> given) :
                    Element(std::move(content)), target(std::move(given)) {}
                std::shared_ptr<FocusTarget> focusTarget() const override { return target; }
            };
            return wrap<Listening>(inner.build(panel), keyboard);
        };
        return describe(keys).padding(40).frame({.maxWidth = infinity, .maxHeight = infinity});
    }
};

} // namespace

View PreviewLayer::view() { return PreviewPanel{shared_from_this()}; }

View View::filePreview(Binding<std::optional<std::string>> path, std::vector<std::string> among) const {
    return describe([=, *this](Context& context) {
        // Remembered with the view's place, so the same request comes back on later builds and
        // update() can recognise it. Its end with that place is what triggers the destructor
        // above.
        auto request = context.remember<PreviewLayer::Request>();
        auto& layer = context.tree().layers().previews;
        request->path = path;
        request->among = among;
        request->environment = context.environment();
        request->layer = layer;
        // Comes after the fields are filled, as update() reads the path at once and the panel
        // reads the rest when it redraws.
        layer->update(context.tree(), request);
        return context.build(*this);
    });
}

} // namespace mac
