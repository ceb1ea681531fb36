/*
 * Puts a Qt line edit into the view tree and keeps its text and keyboard focus in step with
 * bindings. The remembered `Editing` owns the handlers and outlives single builds; each build
 * refreshes its bindings, options and look, and hands it to a new element for layout. Typing goes
 * from Qt's change signal to the binding, while outside changes go from the binding into the line
 * during a build. Both directions compare first, which ends the circle between them. The bordered
 * variant wraps the plain field and watches its focus to draw the ring.
 */
#include "TextField.h"

#include <cmath>

#include <QKeyEvent>
#include <QLineEdit>
#include <QPointer>

#include "Describe.h"
#include "EnvironmentKeys.h"
#include "Menu.h"
#include "MenuLayer.h"
#include "NativeControl.h"
#include "NativePalette.h"
#include "Shape.h"
#include "TextBlock.h"
#include "ViewTree.h"
#include "WindowLayers.h"

namespace mac {
namespace {

struct Line : Quiet<QLineEdit> {
    Line() {
        setFrame(false);
        setAttribute(Qt::WA_MacShowFocusRect, false);
        setContextMenuPolicy(Qt::NoContextMenu);
    }
    /// Whether a menu is open, which gets the keys though this line has the window system's keyboard.
    std::function<bool()> hasToWait;

    // While a menu is open, key and input method events are left ignored and don't reach the line,
    // so typing can't change the text under the menu.
    bool event(QEvent* event) override {
        bool isInput = event->type() == QEvent::KeyPress || event->type() == QEvent::ShortcutOverride ||
                       event->type() == QEvent::InputMethod;
        if (isInput && hasToWait && hasToWait()) {
            event->ignore();
            return false;
        }
        // Qt would drop the selection, as the window may hand it the keys without giving it the focus.
        return event->type() == QEvent::WindowActivate ? QWidget::event(event) : QLineEdit::event(event);
    }
    void keyPressEvent(QKeyEvent* event) override {
        // These are the view's business.
        for (int key :
             {Qt::Key_Return, Qt::Key_Enter, Qt::Key_Escape, Qt::Key_Tab, Qt::Key_Backtab, Qt::Key_Up, Qt::Key_Down})
            if (event->key() == key) return event->ignore();
        QLineEdit::keyPressEvent(event);
    }
    /// Qt draws the cursor by inverting what is below it. On a picture without background that gives a white without
    /// opacity, which nothing else has.
    void colorCursor(QImage& image) const {
        // The picture's pixels are compared and replaced as premultiplied ones, so the colour has
        // to be in the same form.
        QRgb color = qPremultiply(palette().color(QPalette::Text).rgba());
        for (int y = 0; y < image.height(); ++y) {
            auto* line = reinterpret_cast<QRgb*>(image.scanLine(y));
            // In a premultiplied pixel no colour part exceeds the opacity, so more red than alpha
            // marks the cursor. White without opacity, 255 over 0, is replaced; the half-clear
            // edge of a letter, at most 128 over 128, stays.
            std::replace_if(line, line + image.width(), [](QRgb pixel) { return qRed(pixel) > qAlpha(pixel); }, color);
        }
    }
};

/// Qt's own free room at both ends of the text.
constexpr double lineMargin = 2;

struct TextFieldElement : NativeElement {
    double height;
    TextFieldElement(std::shared_ptr<NativeControl> control, Accessibility words, double lineHeight) :
        NativeElement(std::move(control), std::move(words)), height(lineHeight) {
        margin = lineMargin;
    }
    // Takes the offered width but not less than 20: an offer of 10 gives 20, and none or an
    // infinite one gives 160. The height is fixed by the font's line.
    Size sizeThatFits(const Proposal& offered) override {
        constexpr double ideal = 160, smallest = 20;
        double width = offered.width && std::isfinite(*offered.width) ? std::max(smallest, *offered.width) : ideal;
        return {width, height};
    }
    // Assumes that the text is centred in the height: with height 20, a font height of 16 and an
    // ascent of 12, the baseline is at 2 + 12 = 14.
    double baseline(Size size, bool) override {
        QFontMetricsF metrics(widget()->font());
        return (size.height - metrics.height()) / 2 + metrics.ascent();
    }
};

// The state behind one field, kept from build to build. `line` is null until `begin` has run, and
// `text` and `redraw` have to be set before that, as the handlers use them without asking.
struct Editing : NativeControl {
    Line* line = nullptr;
    std::optional<Binding<std::string>> text;
    TextFieldOptions options;
    std::function<void()> redraw;

    // Runs once for each `Editing`: it makes the line, hands it over to `adopt` and connects the
    // handlers. `line` stays a plain pointer for access after ownership has moved.
    void begin(Context& context) {
        auto made = std::make_unique<Line>();
        line = made.get();
        // Held weakly, so that the line doesn't keep the tree alive; once the tree is gone, no
        // menu counts as open.
        line->hasToWait = [tree = context.tree().weak_from_this()] {
            auto alive = tree.lock();
            return alive && alive->layers().menus->isOpen();
        };
        retouch = [raw = line](QImage& image) { raw->colorCursor(image); };
        adopt(context, std::move(made));
        QObject::connect(line, &QLineEdit::textChanged, line, [this](const QString& now) {
            // `setText` during a build raises this signal too. The text then equals the binding,
            // so nothing is written back.
            if (text->get() != now.toStdString()) text->set(now.toStdString());
        });
        // Wraps the earlier `takeFocus` instead of replacing it: that one runs first, then the
        // text is selected.
        focus->takeFocus = [this, take = focus->takeFocus] {
            take();
            // What is typed replaces it; a click puts the cursor elsewhere.
            line->selectAll();
        };
        focus->key = [this](const KeyEvent& event) { return key(event); };
        focus->changed = [this] { focusChanged(); };
        pointer->contextMenu = [this, tree = context.tree().weak_from_this()](const PointerEvent& event) {
            auto alive = tree.lock();
            if (!alive) return false;
            // The field gets the focus before the menu opens, so that the commands work on the
            // field that shows it.
            alive->focus(focus);
            showMenu(*alive, menu(), event.windowLocation);
            return true;
        };
    }

    // Return and Escape are taken here just when there is something to do; otherwise, as with
    // Escape in an empty field, the key goes on to `send` like the others.
    bool key(const KeyEvent& event) {
        auto& chord = event.chord;
        if (chord == KeyChord(Key::returnKey) && options.submit) {
            // Called through a copy, because submitting may lead to a build that assigns `options`
            // anew while the function still runs.
            auto submit = options.submit;
            submit();
            return true;
        }
        if (chord == KeyChord(Key::escape) && options.clearsOnEscape && !line->text().isEmpty()) {
            // Raises the change signal, which empties the binding as well.
            line->clear();
            return true;
        }
        return send(event);
    }

    // Brings the outside in line after the keyboard has come or gone. The binding is written just
    // when it differs, so a change that began there doesn't echo, and `redraw` follows in either
    // case.
    void focusChanged() {
        bool isFocused = hasKeyboard();
        if (!isFocused) leaveKeysToWindow();
        if (options.isFocused && options.isFocused->get() != isFocused) options.isFocused->set(isFocused);
        redraw();
    }

    std::vector<MenuItem> menu() const {
        bool hasSelection = line->hasSelectedText();
        // Makes a menu action from a member function of the line. The `QPointer` becomes null when
        // Qt deletes the line, and the action then does nothing.
        auto does = [field = QPointer(line)](auto edit) -> std::function<void()> {
            // The field may have gone while the menu was open.
            return [=] {
                if (field) std::invoke(edit, *field);
            };
        };
        return {{.title = "Cut", .action = does(&Line::cut), .isEnabled = hasSelection},
                {.title = "Copy", .action = does(&Line::copy), .isEnabled = hasSelection},
                {.title = "Paste", .action = does(&Line::paste)},
                MenuItem::separator(),
                {.title = "Select All", .action = does(&Line::selectAll), .isEnabled = !line->text().isEmpty()}};
    }
};

} // namespace

TextField::TextField(std::string placeholder, Binding<std::string> text, TextFieldOptions options) :
    View(describe([=](Context& context) {
        auto editing = context.remember<Editing>();
        editing->text = text;
        editing->options = options;
        editing->redraw = context.invalidation();
        // Comes after the three assignments above, which the handlers made in `begin` rely on.
        if (!editing->line) editing->begin(context);

        auto& line = *editing->line;
        std::string now = text.get();
        // `setText` moves the cursor to the end and drops selection and undo history. Without the
        // comparison each typed letter would do that in the build that follows it.
        if (line.text().toStdString() != now) line.setText(QString::fromStdString(now));
        line.setFont(toQt(context[env::font]));
        line.setPalette(nativePalette(context));
        line.setPlaceholderText(QString::fromStdString(placeholder));
        editing->setEnabled(context[env::isEnabled]);

        if (options.isFocused && options.isFocused->get() != editing->hasKeyboard())
            context.tree().react([editing, wanted = *options.isFocused, &tree = context.tree()] {
                // Compared again inside the reaction, as either side may have changed since it was
                // handed over. A wish of false takes the focus away by passing null.
                if (wanted.get() != editing->hasKeyboard()) tree.focus(wanted.get() ? editing->focus : nullptr);
            });

        Accessibility words{
            .role = Role::textField, .label = placeholder, .value = now, .isEnabled = context[env::isEnabled]};
        // Both are held weakly, so a press that comes after the field or its tree has gone does
        // nothing.
        words.press = [focus = std::weak_ptr(editing->focus), tree = context.tree().weak_from_this()] {
            auto alive = tree.lock();
            auto field = focus.lock();
            if (alive && field) alive->focus(field);
        };
        return std::make_unique<TextFieldElement>(editing, words, std::ceil(lineHeight(context[env::font])));
    })) {}

namespace {

struct Bordered {
    std::string placeholder;
    Binding<std::string> text;
    TextFieldOptions options;

    View body(Context& context) const {
        constexpr Color face{RGBA{1, 1, 1, 1}, RGBA{1, 1, 1, 0.08f}}, edge{RGBA{0, 0, 0, 0.16f}, RGBA{1, 1, 1, 0.16f}};
        auto isFocused = context.state(false);
        TextFieldOptions inner = options;
        // Uses the caller's binding if there is one and its own state otherwise, so the ring works
        // even when nobody outside asks for the focus.
        Binding<bool> hasKeyboard = options.isFocused.value_or(Binding<bool>(isFocused));
        inner.isFocused = hasKeyboard;
        RoundedRectangle outline(6);
        // Lies 1.5 outside the outline, and takes no clicks, which would otherwise be kept from
        // the field.
        View ring = outline.inset(-1.5).stroke(context[env::tint].opacity(0.5), 3).hitTesting(false);
        return TextField(placeholder, text, inner)
            .padding({.horizontal = 7, .vertical = 4})
            .background(outline.fill(face))
            .overlay(outline.strokeBorder(edge).hitTesting(false))
            .overlay(hasKeyboard.get() && context[env::isWindowActive] ? ring : View())
            .opacity(context[env::isEnabled] ? 1 : 0.45);
    }
};

} // namespace

BorderedTextField::BorderedTextField(std::string placeholder, Binding<std::string> text, TextFieldOptions options) :
    View(Bordered{std::move(placeholder), std::move(text), std::move(options)}) {}

} // namespace mac
