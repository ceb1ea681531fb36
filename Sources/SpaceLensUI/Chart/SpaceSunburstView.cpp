/*
 * Draws the open folder's ring chart and answers the pointer. The arcs are drawn under a version
 * number, apart from the highlights, which follow the hovered arc and the selection. Hover, click
 * and double click turn a point into an arc through SunburstRings, built from the same size and
 * depth as the drawing, so that what is hit is what is seen. The number of the hovered arc is view
 * state, shared by the highlight and the text about it.
 */
#include "SpaceSunburstView.h"

#include "SunburstColors.h"
#include "SunburstLabel.h"
#include "SunburstRings.h"

#include <CommonUI/FileActions.h>
#include <CommonUI/Theme.h>
#include <Text/Localized.h>
#include <Views/ClickOrDoubleClick.h>
#include <Views/Drawing.h>
#include <Views/GeometryReader.h>
#include <Views/KeptDrawing.h>

namespace norvale {

namespace {

using Hovered = std::optional<std::size_t>;

/// What the chart shows: everything that changes the picture has a part in it.
std::uint64_t version(const SpaceLensSession& session) {
    std::uint64_t version = Context::mix(session.map()->number(), static_cast<std::uint64_t>(session.folder().index));
    // A sum, so the order of the marks makes no difference. Each hash is mixed before it is added,
    // which makes it unlikely that different sets of marks give the same sum.
    std::uint64_t marks = 0;
    for (const SpaceSelection& item : session.marks().items())
        marks += Context::mix(std::hash<SpaceSelection>()(item), 1);
    return Context::mix(version, marks);
}

bool isMarked(const SpaceLensSession& session, const SunburstSegment& segment) {
    return segment.item() && session.isMarked(*segment.item());
}

// The version leaves out the pointer and the selection, as highlights() draws what depends on
// them. Anything new that changes the arcs has to become a part of version().
View arcs(const SpaceLensSession& session) {
    return KeptDrawing(version(session), [&session](Canvas& canvas, Size size) {
        if (!session.map()) return;
        const SunburstLayout& layout = session.map()->chart(session.folder());
        const SunburstRings rings(size, layout.depth);
        // All arcs of one colour are painted at once, which is many times faster.
        std::vector<std::pair<Color, ShapePath>> arcs;
        for (const SunburstSegment& segment : layout.segments) {
            const Color color = SunburstColors::fill(segment, isMarked(session, segment));
            auto same = std::ranges::find(arcs, color, &std::pair<Color, ShapePath>::first);
            if (same == arcs.end()) same = arcs.insert(same, {color, {}});
            same->second.add(rings.outline(segment));
        }
        for (const auto& [color, outlines] : arcs)
            canvas.fill(outlines, color);
    });
}

/// What changes with the pointer and the selection.
View highlights(const SpaceLensSession& session, Hovered hovered) {
    return Drawing([&session, hovered](Canvas& canvas, Size size) {
        if (!session.map()) return;
        const SunburstLayout& layout = session.map()->chart(session.folder());
        const SunburstRings rings(size, layout.depth);
        // The number may stem from a chart that has changed since, hence the check against the
        // current arcs.
        if (hovered && *hovered < layout.segments.size()) {
            const SunburstSegment& segment = layout.segments[*hovered];
            canvas.fill(rings.outline(segment), SunburstColors::highlighted(segment, isMarked(session, segment)));
        }
        const auto selection = session.selection();
        // The selection is an item, not a number, so its arc is looked up anew for each drawing.
        // Without an arc of its own it gets no outline.
        const auto selected = selection ? layout.segmentIndex(*selection) : std::nullopt;
        if (selected)
            canvas.stroke(rings.outline(layout.segments[*selected]), Theme::textPrimary,
                          {.width = 2.5, .join = StrokeStyle::Join::round});
    });
}

// Gives nothing for the centre as well as for points beside the arcs.
Hovered segmentAt(Point point, Size size, const SunburstLayout& layout) {
    const auto hit = SunburstRings(size, layout.depth).hit(point, layout);
    const auto* segment = std::get_if<std::size_t>(&hit);
    return segment ? Hovered(*segment) : std::nullopt;
}

// A point beside the arcs, or on an arc that stands for no single item, clears the selection.
void click(SpaceLensSession& session, Point point, Size size) {
    if (!session.map()) return;
    const SunburstLayout& layout = session.map()->chart(session.folder());
    const auto hit = SunburstRings(size, layout.depth).hit(point, layout);
    if (std::holds_alternative<SunburstRings::Center>(hit)) return session.goUp();
    const auto* segment = std::get_if<std::size_t>(&hit);
    const auto* item = segment ? layout.segments[*segment].item() : nullptr;
    session.select(item ? std::optional(*item) : std::nullopt);
}

// Acts only on arcs of a single item; the centre, the smaller items and the unscanned space are
// passed over.
void doubleClick(SpaceLensSession& session, Point point, Size size) {
    if (!session.map()) return;
    const SunburstLayout& layout = session.map()->chart(session.folder());
    const auto segment = segmentAt(point, size, layout);
    if (segment && layout.segments[*segment].item()) session.activate(SpaceRow::of(*layout.segments[*segment].item()));
}

// The size sets the frame and is also what the pointer's positions are resolved against, so both
// have to use the same one.
View rings(SpaceLensSession& session, State<Hovered> hovered, Size size, View label) {
    return ZStack({arcs(session), highlights(session, *hovered), label})
        .frame(size.width, size.height)
        .contentShape(Rectangle())
        .onPointerMove([&session, hovered, size](std::optional<Point> point) {
            const bool canHit = point && session.map();
            hovered = canHit ? segmentAt(*point, size, session.map()->chart(session.folder())) : std::nullopt;
        })
        .modifier(ClickOrDoubleClick{[&session, size](Point at) { click(session, at, size); },
                                     [&session, size](Point at) { doubleClick(session, at, size); }})
        .accessibility({.role = Role::image,
                        .label = localized("Space map of %@", session.folderName(session.folder())),
                        .isWhole = true});
}

View chart(SpaceLensSession& session, State<Hovered> hovered, Size size) {
    // The text gets 1.6 times the inner radius, four fifths of the hole's width. In a view of 500
    // by 500 the outer radius is 246, the inner one 73.8 and the text about 118 wide.
    const double middle = SunburstRings(size, SunburstLayout::defaultDepth).inner * 1.6;
    if (middle >= SunburstLabel::leastWidth)
        return rings(session, hovered, size, SunburstLabel{session, *hovered, middle});
    constexpr double captionHeight = 26, gap = 12;
    // At 88 the outer radius is 88 / 2 - 4 = 40, just the least that SunburstRings uses.
    constexpr double leastRings = 88; // smaller ones would be cut off
    if (size.height < leastRings + captionHeight)
        return HStack{{.spacing = gap},
                      rings(session, hovered, {leastRings, leastRings}, {}),
                      SunburstLabel{session, *hovered, size.width - leastRings - gap}}
            .frame(size.width, size.height);
    return VStack{
        {.spacing = 0},
        rings(session, hovered, {size.width, size.height - captionHeight}, {}),
        View(SunburstCaption{session, *hovered}).frame({.height = captionHeight, .alignment = Alignment::bottom}),
    };
}

} // namespace

View SpaceSunburstView::body(Context& context) const {
    if (!session.map()) return {};
    // The number counts arcs in the chart of one folder, so it is cleared when another folder is
    // opened.
    auto hovered = context.state(Hovered());
    // Lets the closure refer to the session itself instead of to this view.
    auto& shared = session;
    return GeometryReader([&shared, hovered](Size size) { return chart(shared, hovered, size); })
        .padding(16)
        .onChange(session.folder().index, [hovered] { hovered = std::nullopt; })
        .help(localized("Click to select · Double-click a folder to open it · Click the center to go up"));
}

} // namespace norvale
