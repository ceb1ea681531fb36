/*
 * Shows plain text that can be selected but not edited, by hosting a native QLabel. Selectable
 * holds the label and its control and is remembered across builds, so a selection can outlive a
 * rebuild. Each build brings text, font and palette up to date and wraps the same control in a new
 * SelectableElement, which measures the text itself with the label's font.
 */
#include <cmath>

#include <QLabel>

#include "Describe.h"
#include "EnvironmentKeys.h"
#include "NativeControl.h"
#include "NativePalette.h"
#include "TextBlock.h"
#include "TextField.h"
#include "ViewTree.h"

namespace mac {
namespace {

struct Selectable {
    std::shared_ptr<NativeControl> control = std::make_shared<NativeControl>();
    Quiet<QLabel>* label = nullptr;

    void begin(Context& context) {
        auto made = std::make_unique<Quiet<QLabel>>();
        label = made.get();
        label->setTextFormat(Qt::PlainText);
        label->setWordWrap(true);
        label->setAlignment(Qt::AlignLeft | Qt::AlignTop);
        label->setTextInteractionFlags(Qt::TextSelectableByMouse | Qt::TextSelectableByKeyboard);
        label->setContextMenuPolicy(Qt::NoContextMenu);
        // The raw pointer avoids a cycle: the label is handed to this control just below.
        label->wantsPainting = [raw = control.get()] { raw->wantsPainting(); };
        control->adopt(context, std::move(made));
        control->focus->takesFocus = false;
        control->focus->key = [raw = control.get()](const KeyEvent& event) { return raw->send(event); };
        control->focus->changed = [this] {
            // Runs on gaining and losing the keyboard alike. On losing it the selection goes, and
            // Qt's own focus moves to the parent so that the label gets no more keys.
            if (control->hasKeyboard()) return;
            label->setSelection(0, 0);
            if (label->hasFocus() && label->parentWidget()) label->parentWidget()->setFocus();
        };
    }
};

struct SelectableElement : NativeElement {
    using NativeElement::NativeElement;
    Size sizeThatFits(const Proposal& offered) override {
        auto* label = static_cast<QLabel*>(widget());
        QFontMetricsF metrics(label->font());
        // Without a finite width, 1e6 stands for unlimited room, and lines end only where the text
        // breaks them.
        double room = offered.width && std::isfinite(*offered.width) ? *offered.width : 1e6;
        QRectF lines = metrics.boundingRect(QRectF(0, 0, room, 1e6), Qt::TextWordWrap, label->text());
        return {std::min(room, std::ceil(lines.width()) + 1), std::ceil(lines.height())};
    }
    double baseline(Size, bool) override { return QFontMetricsF(widget()->font()).ascent(); }
};

} // namespace

SelectableText::SelectableText(std::string text) :
    View(describe([text = std::move(text)](Context& context) {
        auto selectable = context.remember<Selectable>();
        // The label is null only before the first build, so it is adopted once.
        if (!selectable->label) selectable->begin(context);
        auto& label = *selectable->label;
        QString shown = QString::fromStdString(text);
        if (label.text() != shown) label.setText(shown);
        label.setFont(toQt(context[env::font]));
        label.setPalette(nativePalette(context));
        return std::make_unique<SelectableElement>(selectable->control,
                                                   Accessibility{.role = Role::text, .label = text});
    })) {}

} // namespace mac
