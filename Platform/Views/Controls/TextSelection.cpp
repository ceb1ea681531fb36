/*
 * Lets the pointer and keyboard mark and copy a text that is drawn elsewhere. A press takes the
 * focus and sets the anchor, a drag moves the other end, and a release without a selection counts
 * as a click. The selection is shared by the handlers and remembered between builds; changes to it
 * go through one function that also asks for a redraw. Places are indexes into the text of the
 * block shown at that moment, which is why the handlers ask for it anew.
 */
#include "TextSelection.h"

#include <QClipboard>
#include <QGuiApplication>
#include <QTextBoundaryFinder>

#include "Context.h"
#include "TextBlock.h"
#include "ViewTree.h"

namespace mac {

static TextSelection wordAt(const QString& text, int place) {
    QTextBoundaryFinder finder(QTextBoundaryFinder::Word, text);
    // One further than the place, since searching back from a word's first letter would find the
    // word before. In "one two", place 4 starts from 5 and gives 4 to 7.
    finder.setPosition(std::min<qsizetype>(place + 1, text.size()));
    int start = int(finder.toPreviousBoundary());
    int end = int(finder.toNextBoundary());
    // The finder answers -1 when there is no further boundary; the limits turn that into the
    // text's own ends.
    return {std::max(start, 0), end < 0 ? int(text.size()) : end};
}

SelectableText::SelectableText(Context& context, std::function<std::shared_ptr<const TextBlock>()> block,
                               std::function<void(const PointerEvent&)> click) :
    selection(context.remember<TextSelection>()),
    pointer(context.remember<PointerTarget>()),
    focus(context.remember<FocusTarget>()) {
    auto redraw = context.invalidation();
    auto tree = context.tree().weak_from_this();
    auto select = [selection = selection, redraw](TextSelection next) {
        *selection = next;
        redraw();
    };
    pointer->cursor = Cursor::text;
    pointer->press = [=, focus = focus](const PointerEvent& event) {
        if (auto alive = tree.lock()) alive->focus(focus);
        auto shown = block();
        int place = shown->placeAt(event.location);
        if (event.clicks >= 3) return select({0, int(shown->text.size())});
        select(event.clicks == 2 ? wordAt(shown->text, place) : TextSelection{place, place});
    };
    pointer->release = [selection = selection, click](const PointerEvent& event, bool isInside) {
        // After a drag or a double click on a word the selection isn't empty, so `click` is not
        // called.
        if (isInside && selection->isEmpty() && click) click(event);
    };
    pointer->drag = DragGesture{.changed =
                                    [=, selection = selection](const DragValue& drag) {
                                        // Keeps the anchor from the press. The end may lie before
                                        // it, which `first` and `last` sort out.
                                        select({selection->anchor, block()->placeAt(drag.location)});
                                    },
                                .minimumDistance = 1};

    focus->takesFocus = false;
    // The focus target owns this handler, so it refers back to it weakly. The selection goes once
    // something else, or nothing, has the focus.
    focus->changed = [=, focus = std::weak_ptr(focus)] {
        auto alive = tree.lock();
        if (alive && alive->focused() != focus.lock().get()) select({});
    };
    focus->key = [=, selection = selection](const KeyEvent& event) {
        auto shown = block();
        if (event.chord == KeyChord(U'a', {.command = true})) {
            select({0, int(shown->text.size())});
            return true;
        }
        if (event.chord != KeyChord(U'c', {.command = true}) || selection->isEmpty()) return false;
        QString marked = shown->text.mid(selection->first(), selection->last() - selection->first());
        // Qt's line separator is exchanged for an ordinary line break, which other programs
        // understand.
        QGuiApplication::clipboard()->setText(marked.replace(QChar::LineSeparator, '\n'));
        return true;
    };
}

} // namespace mac
