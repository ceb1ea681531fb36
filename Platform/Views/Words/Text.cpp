/*
 * Shows styled runs as a view whose look comes from its environment. Changing a Text makes a new
 * one from changed runs; when the view is built, runs and environment become one TextRequest
 * inside an element. The element asks TextBlock for a layout when it is measured, painted or
 * clicked, with the same search for a fitting size and line count, so the answers agree for the
 * same width and height. Links open on release where text isn't selectable, and through
 * accessibility actions; selectable text leaves pointer and focus to SelectableText.
 */
#include "Text.h"

#include <cmath>

#include "Canvas.h"
#include "Describe.h"
#include "EnvironmentKeys.h"
#include "TextBlock.h"
#include "TextSelection.h"

namespace mac {
namespace {

// Runs with a font of their own don't use the request's, so theirs must shrink too.
TextRequest scaled(TextRequest request, double scale) {
    request.font.size *= scale;
    for (auto& run : request.runs)
        if (run.font) run.font->size *= scale;
    return request;
}

struct TextElement : Element {
    TextRequest request;
    double minimumScale = 1;
    Paint ink;
    Accessibility words;
    std::shared_ptr<PointerTarget> pointer;
    std::shared_ptr<FocusTarget> focus;
    std::shared_ptr<TextSelection> selection;

    TextElement(TextRequest given, Paint paint) : request(std::move(given)), ink(std::move(paint)) {
        std::string all;
        for (auto& run : request.runs)
            all += run.text;
        words = {.role = Role::text, .label = std::move(all)};
    }

    std::shared_ptr<const TextBlock> block(std::optional<double> width, std::optional<double> height = {}) const {
        constexpr double step = 0.1;
        auto shown = blockOf(request, width, height);
        // Half a step of slack keeps rounding errors from skipping the last size: with a minimum
        // of 0.8 the scales tried are 1, 0.9 and 0.8. With the default of 1 the loop doesn't run.
        for (double scale = 1 - step; shown->isCut && scale > minimumScale - step / 2; scale -= step)
            shown = blockOf(scaled(request, scale), width, height);
        return shown;
    }

    static std::shared_ptr<const TextBlock> blockOf(TextRequest wanted, std::optional<double> width,
                                                    std::optional<double> height) {
        auto natural = TextBlock::make(wanted);
        // Sums of measures may fall short of themselves by a hair.
        if (!width || *width >= natural->size.width - 0.01) return natural;
        wanted.width = *width;
        auto wrapped = TextBlock::make(wanted);
        // What is too high loses its last lines.
        double line = wrapped->size.height / std::max(1, wrapped->lineCount);
        if (!height || wrapped->size.height <= *height + 0.5 || wrapped->lineCount <= 1) return wrapped;
        // Five lines that are 80 high make 16 each; an offer of 50 leaves room for int(50.5 / 16)
        // = 3. At least one line stays.
        wanted.lineLimit = std::max(1, int((*height + 0.5) / line));
        return TextBlock::make(wanted);
    }

    Size sizeThatFits(const Proposal& proposal) override {
        // Without width there is nothing to lay out, but the height of one line is still claimed.
        if (proposal.width && *proposal.width <= 0) return {0, lineHeight(request.font)};
        Size size = block(proposal.width, proposal.height)->size;
        // Block widths are rounded up to half a point and could exceed the offer.
        if (proposal.width) size.width = std::min(size.width, *proposal.width);
        return size;
    }
    double baseline(Size size, bool isFirst) override {
        auto shown = block(size.width, size.height);
        return isFirst ? shown->firstBaseline : shown->lastBaseline;
    }
    void paint(Canvas& canvas) const override {
        if (frame().width <= 0) return;
        auto shown = this->shown();
        // The fill goes first so that the letters stand on top of it.
        if (selection)
            for (auto& area : shown->areas(selection->first(), selection->last()))
                canvas.fill(ShapePath::rect(area), Color::blue.opacity(0.28));
        canvas.text(shown, ink, {});
    }
    std::shared_ptr<const TextBlock> shown() const { return block(frame().width, frame().height); }
    bool isHit(Point p) const override { return bounds().contains(p); }
    std::shared_ptr<PointerTarget> pointerTarget() const override { return pointer; }
    std::shared_ptr<FocusTarget> focusTarget() const override { return focus; }
    const Accessibility* accessibility() const override { return &words; }
};

View textView(std::vector<TextRun> runs) {
    return describe([runs = std::move(runs)](Context& context) -> std::unique_ptr<Element> {
        Font font = context[env::font];
        if (context[env::monospacedDigits]) font.hasMonospacedDigits = true;
        TextRequest request{.runs = runs,
                            .font = font,
                            .lineLimit = context[env::lineLimit],
                            .truncation = context[env::truncation],
                            .alignment = context[env::multilineAlignment],
                            .lineSpacing = context[env::lineSpacing]};
        bool hasLinks = false;
        for (auto& run : request.runs) {
            if (run.link.empty()) continue;
            hasLinks = true;
            // A colour set on the run itself wins over the tint.
            if (!run.color) run.color = context[env::tint];
        }
        request.isSelectable = context[env::isTextSelectable];
        // Kept aside, as the request is moved into the element next.
        bool isSelectable = request.isSelectable;
        auto element = std::make_unique<TextElement>(std::move(request), context[env::foreground]);
        element->minimumScale = context[env::minimumScale];
        // The raw pointer doesn't keep the element alive, so this may only be called while the
        // element exists.
        auto openLink = [raw = element.get(), open = context[env::openURL]](const PointerEvent& event) {
            if (auto* link = raw->shown()->linkAt(event.location); link && open) open(*link);
        };
        // Reads the captured `runs`, since those of the request have been moved away.
        for (auto& run : runs)
            if (auto open = context[env::openURL]; open && !run.link.empty())
                element->words.actions.emplace_back(run.text, [open, link = run.link] { open(link); });
        if (isSelectable) {
            SelectableText selectable(context, [raw = element.get()] { return raw->shown(); }, openLink);
            element->pointer = selectable.pointer;
            element->focus = selectable.focus;
            element->selection = selectable.selection;
        } else if (hasLinks) {
            element->pointer = context.remember<PointerTarget>();
            element->pointer->press = [](const PointerEvent&) {};
            element->pointer->release = [openLink](const PointerEvent& event, bool) { openLink(event); };
        }
        return element;
    });
}

} // namespace

// The base is initialized before `runs_`, so the view gets its copy of the runs before they are
// moved.
Text::Text(std::vector<TextRun> runs) : View(textView(runs)), runs_(std::move(runs)) {}

Text Text::markdown(const std::string& source) { return Text(parseInlineMarkdown(source)); }

// The view was built from the runs in the constructor, so changing `runs_` in place would not
// show; a new Text is made from a changed copy.
template <class Change>
Text Text::changed(Change change) const {
    auto runs = runs_;
    for (auto& run : runs)
        change(run);
    return Text(std::move(runs));
}

Text Text::bold() const {
    return changed([](TextRun& run) { run.isBold = true; });
}
Text Text::italic() const {
    return changed([](TextRun& run) { run.isItalic = true; });
}
Text Text::color(Color color) const {
    return changed([&](TextRun& run) { run.color = color; });
}

Text Text::operator+(const Text& next) const {
    auto runs = runs_;
    runs.insert(runs.end(), next.runs_.begin(), next.runs_.end());
    return Text(std::move(runs));
}

} // namespace mac
