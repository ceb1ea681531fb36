/*
 * Draws a disk's use as a bar with a legend, and gives a spoken summary of it. The constructor
 * cuts the counts into a consistent set, and the rest relies on that: segments() turns them into
 * the parts that hold bytes, segmentWidths() scales those to the bar, and bar() paints them in the
 * same order. Free space is not a segment but the background left uncovered. Bar and legend both
 * paint through drawPart, so a swatch matches its part.
 */
#include "DiskUsageBar.h"

#include <Text/Localized.h>

#include "ByteText.h"
#include "ModulePaletteStyle.h"
#include "ThemeFont.h"

namespace norvale {

namespace {

// Points between neighbouring segments. segmentWidths() takes them off the width and bar() puts
// them back, so both must use this value.
constexpr double gap = 2;

/// Lines rising to the right at 45 degrees.
void drawStripes(Canvas& canvas, const Rect& area, const Color& color) {
    // Measured along the edge: at 45 degrees, 6 points across the lines make 6 × √2, about 8.485,
    // along x.
    constexpr double step = 8.485281374238571; // 6 points between the lines
    ShapePath lines;
    // Starts one height to the left, because a line rising from there reaches the top just at the
    // left edge. Starting at 0 would leave the top left corner bare.
    for (double x = -area.height; x < area.width + area.height; x += step)
        lines.move({area.x + x, area.bottom()}).line({area.x + x + area.height, area.y});
    // The lines overrun the area on both sides; the clip keeps them out of the neighbouring parts.
    canvas.clipped(ShapePath::rect(area), [&] { canvas.stroke(lines, color, {.width = 3}); });
}

void drawPart(Canvas& canvas, DiskUsageBar::Part part, const Rect& area, const ModulePalette& palette) {
    using Part = DiskUsageBar::Part;
    ShapePath outline = ShapePath::rect(area);
    switch (part) {
    case Part::used: return canvas.fill(outline, Theme::neutral);
    case Part::selected:
        return canvas.fill(outline,
                           LinearGradient{{palette.start, palette.end}, UnitPoint::leading, UnitPoint::trailing});
    case Part::purgeable: return drawStripes(canvas, area, Theme::neutral);
    case Part::free: return canvas.fill(outline, Theme::backgroundDeep);
    }
}

View swatch(DiskUsageBar::Part part, const ModulePalette& palette) {
    using Part = DiskUsageBar::Part;
    View fill =
        Drawing([=](Canvas& canvas, Size size) { drawPart(canvas, part, {0, 0, size.width, size.height}, palette); });
    RoundedRectangle square(2);
    switch (part) {
    case Part::purgeable: return fill.clipShape(square).overlay(square.strokeBorder(Theme::neutral));
    case Part::free: return fill.clipShape(Circle()).overlay(Circle().strokeBorder(Theme::neutral));
    case Part::used:
    case Part::selected: break;
    }
    return fill.clipShape(Circle());
}

View legendItem(DiskUsageBar::Part part, const std::string& label, const ModulePalette& palette) {
    return HStack{{.spacing = 6}, swatch(part, palette).frame(8, 8), Text(label).monospacedDigits()};
}

} // namespace

// Each limit uses members set before it, so the declaration order total_, used_, purgeable_,
// selected_ matters. A total of at least 1 keeps segmentWidths() from dividing by zero. For total
// 100, used 120, purgeable 30 and selected 90, the members become 100, 100, 30 and 70.
DiskUsageBar::DiskUsageBar(std::string name, int64_t total, int64_t used, int64_t purgeable, int64_t selected) :
    name_(std::move(name)),
    total_(std::max<int64_t>(total, 1)),
    used_(std::clamp<int64_t>(used, 0, total_)),
    purgeable_(std::clamp<int64_t>(purgeable, 0, used_)),
    selected_(std::clamp<int64_t>(selected, 0, used_ - purgeable_)) {}

std::vector<DiskUsageBar::Segment> DiskUsageBar::segments() const {
    // The used part is what the other two don't claim, so the three add up to used_.
    std::vector<Segment> result{
        {Part::used, used_ - purgeable_ - selected_}, {Part::selected, selected_}, {Part::purgeable, purgeable_}};
    // An empty part would still cost a gap in the bar.
    std::erase_if(result, [](const Segment& segment) { return segment.bytes <= 0; });
    return result;
}

std::vector<double> DiskUsageBar::segmentWidths(double barWidth) const {
    auto parts = segments();
    // The gaps come off first, so the parts of a full disk fill the bar exactly: three parts in
    // 204 points share 200. The max keeps the unsigned count from wrapping around when there are
    // no parts.
    double shared = barWidth - gap * double(std::max<size_t>(parts.size(), 1) - 1);
    std::vector<double> widths;
    for (const Segment& part : parts)
        widths.push_back(std::max(0.0, shared * (double(part.bytes) / double(total_))));
    return widths;
}

std::string DiskUsageBar::accessibilitySummary() const {
    // Used leaves out purgeable space here, while the summary line in body() counts it.
    return localized("%@: used %@, selected %@, purgeable %@, free %@", name_, ByteText::string(used_ - purgeable_),
                     ByteText::string(selected_), ByteText::string(purgeable_), ByteText::string(total_ - used_));
}

View DiskUsageBar::bar(const ModulePalette& palette) const {
    // Copies this object and the palette, so the drawing doesn't depend on either still being
    // there when it runs.
    auto draw = [parts = segments(), *this, palette](Canvas& canvas, Size size) {
        double x = 0;
        auto widths = segmentWidths(size.width);
        for (size_t i = 0; i < parts.size(); ++i) {
            drawPart(canvas, parts[i].part, {x, 0, widths[i], size.height}, palette);
            x += widths[i] + gap;
        }
    };
    return Drawing(draw).frame({.height = 10}).background(Theme::backgroundDeep).clipShape(Capsule());
}

View DiskUsageBar::legend(const ModulePalette& palette) const {
    auto item = [&](Part part, const std::string& label) { return legendItem(part, label, palette); };
    // Selected and purgeable appear from one byte up; used and free are listed even at zero.
    return HStack(
               {.spacing = 16},
               {
                   item(Part::used, localized("Used")),
                   when(selected_ >= 1,
                        [&] { return item(Part::selected, localized("Selected %@", ByteText::string(selected_))); }),
                   when(purgeable_ >= 1,
                        [&] { return item(Part::purgeable, localized("Purgeable %@", ByteText::string(purgeable_))); }),
                   item(Part::free, localized("Free %@", ByteText::string(total_ - used_))),
               })
        .font(ThemeFont::smallLabel)
        .foreground(Theme::textSecondary);
}

View DiskUsageBar::body(Context& context) const {
    const ModulePalette& palette = context[modulePalette];
    std::string summary = localized("%@ of %@ used", ByteText::string(used_), ByteText::string(total_));
    return VStack(
               {.alignment = HorizontalAlignment::leading, .spacing = 8},
               {
                   HStack(
                       {.alignment = VerticalAlignment::firstTextBaseline},
                       {
                           Text(name_).font(ThemeFont::bodyEmphasized).foreground(Theme::textPrimary),
                           Spacer(),
                           Text(summary).font(ThemeFont::caption).monospacedDigits().foreground(Theme::textSecondary),
                       }),
                   bar(palette),
                   legend(palette),
               })
        .accessibilityElement()
        .accessibilityLabel(accessibilitySummary());
}

} // namespace norvale
