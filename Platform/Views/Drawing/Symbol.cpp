/*
 * Turns symbol names into outlines and paints them at a size that follows the font. A name is
 * looked up in the symbol table and becomes either a glyph of the icon font or lines parsed from a
 * short drawing text and, unless filled, stroked to suit the weight. Both kinds share one 24-unit
 * grid and are cached, so painting only scales and places them. The views take font and ink from
 * the environment when their element is built.
 */
#include "Symbol.h"

#include <algorithm>
#include <charconv>
#include <unordered_map>

#include <QPainter>
#include <QRawFont>

#include "Canvas.h"
#include "Describe.h"
#include "EnvironmentKeys.h"
#include "PainterTools.h"
#include "Stack.h"
#include "SymbolTable.h"
#include "Text.h"

namespace mac {
namespace {

constexpr double grid = 24;
constexpr const char* iconFont =
    "/usr/share/fonts/truetype/materialdesignicons-webfont/materialdesignicons-webfont.ttf";

const SymbolEntry* find(std::string_view name) {
    // Binary search, so the table has to stay sorted. It gives the first name not below the one
    // asked for: "lock.f" lands on "lock.fill", which the comparison below rejects.
    auto entry = std::ranges::lower_bound(symbolTable, name, {}, &SymbolEntry::name);
    return entry != std::end(symbolTable) && entry->name == name ? entry : nullptr;
}

QPainterPath glyphOutline(char32_t code) {
    static const QRawFont font(QString(iconFont), grid, QFont::PreferNoHinting);
    auto glyphs = font.glyphIndexesForString(QString::fromUcs4(&code, 1));
    // Glyph outlines have their origin on the baseline, with negative y above it. Moving them down
    // by the ascent puts the top of the line at 0, where drawn symbols start too.
    return glyphs.isEmpty() ? QPainterPath() : font.pathForGlyph(glyphs.front()).translated(0, font.ascent());
}

/// Lines as thick as the letters of that weight.
double lineWidth(Weight weight) { return 1.1 + (int(weight) - 100) * 0.0025; }

QPainterPath drawnOutline(std::string_view lines, Weight weight) {
    ShapePath path;
    QPainterPath extra;
    bool isFilled = false, isDashed = false;
    auto number = [&] {
        while (!lines.empty() && lines.front() == ' ')
            lines.remove_prefix(1);
        double value = 0;
        // Stops at the next space or letter. Where no number stands, nothing is consumed and the
        // value stays 0.
        auto end = std::from_chars(lines.data(), lines.data() + lines.size(), value).ptr;
        lines.remove_prefix(std::size_t(end - lines.data()));
        return value;
    };
    auto point = [&] {
        double x = number();
        return Point{x, number()};
    };
    while (!lines.empty()) {
        char command = lines.front();
        lines.remove_prefix(1);
        if (command == 'M') path.move(point());
        if (command == 'L') path.line(point());
        if (command == 'C') {
            // Read ahead of the call, since the order in which function arguments are evaluated is
            // not fixed.
            Point a = point(), b = point();
            path.curve(a, b, point());
        }
        if (command == 'Z') path.close();
        if (command == 'F') isFilled = true;
        if (command == 'D') isDashed = true;
        if (command == 'O') {
            Point center = point();
            double radius = number();
            extra.addPath(toQt(ShapePath::ellipse({center.x - radius, center.y - radius, 2 * radius, 2 * radius})));
        }
        if (command == 'R') {
            Point corner = point(), size = point();
            extra.addPath(toQt(ShapePath::roundedRect({corner.x, corner.y, size.x, size.y}, number())));
        }
    }
    QPainterPath all = toQt(path);
    all.addPath(extra);
    if (isFilled) return all;
    QPainterPathStroker stroker;
    stroker.setWidth(lineWidth(weight));
    stroker.setCapStyle(Qt::RoundCap);
    stroker.setJoinStyle(Qt::RoundJoin);
    // Counted in line widths: at weight 400 the line is 1.1 + 300 * 0.0025 = 1.85 wide, so a dash
    // is 2.96 and a gap 3.7 long. The round caps take half a width from each end of the gap.
    if (isDashed) stroker.setDashPattern({1.6, 2});
    QPainterPath outline = stroker.createStroke(all);
    // Strokes that cross, as in "plus", stay solid at the crossing; the odd-even rule would leave
    // a hole there.
    outline.setFillRule(Qt::WindingFill);
    return outline;
}

/// The symbol's outline on the grid.
const QPainterPath& outlineOf(const std::string& name, Weight weight) {
    static std::unordered_map<std::string, QPainterPath> outlines;
    auto* entry = find(name);
    // Only drawn symbols depend on the weight, so "plus" at 400 is kept as "plus400" and a glyph
    // under its bare name. An unknown name keeps an empty outline.
    std::string key = name + (entry && !entry->glyph ? std::to_string(int(weight)) : "");
    auto [place, isNew] = outlines.try_emplace(key);
    if (isNew && entry) place->second = entry->glyph ? glyphOutline(entry->glyph) : drawnOutline(entry->lines, weight);
    return place->second;
}

struct SymbolElement : Element {
    std::string name;
    Font font;
    Paint ink;
    SymbolElement(std::string given, Font f, Paint p) : name(std::move(given)), font(f), ink(std::move(p)) {}

    Size sizeThatFits(const Proposal&) override { return {font.size * 1.2, font.size * 1.2}; }
    double baseline(Size size, bool) override { return size.height * 0.84; }
    void paint(Canvas& canvas) const override { canvas.symbol(name, font, ink, bounds()); }
    bool isHit(Point p) const override { return bounds().contains(p); }
};

} // namespace

bool hasSymbol(const std::string& name) { return find(name) != nullptr; }

void Canvas::symbol(const std::string& name, const Font& font, const Paint& paint, const Rect& inside) {
    double side = font.size * 1.2, scale = side / grid;
    Point corner{inside.x + (inside.width - side) / 2, inside.y + (inside.height - side) / 2};
    Hash hash;
    hash.add(std::uint64_t(8)).add(std::uint64_t(std::hash<std::string>{}(name))).add(side).add(corner);
    hash.add(std::uint64_t(font.weight)).add(paint).add(std::uint64_t(scheme));
    // The paint is laid out on the grid, because the painter is already scaled when it fills.
    auto brush = toQt(paint, {0, 0, grid, grid}, scheme);
    add(hash.value(), {corner.x, corner.y, side, side},
        [outline = outlineOf(name, font.weight), brush, corner, scale](QPainter& painter) {
            painter.save();
            // Moved before scaling, or the corner itself would be multiplied by the scale.
            painter.translate(corner.x, corner.y);
            painter.scale(scale, scale);
            painter.fillPath(outline, brush);
            painter.restore();
        });
}

Symbol::Symbol(std::string name) :
    View(describe([name = std::move(name)](Context& context) -> std::unique_ptr<Element> {
        return std::make_unique<SymbolElement>(name, context[env::font], context[env::foreground]);
    })) {}

Label::Label(std::string title, std::string symbol) :
    View(HStack({.spacing = 6}, {Symbol(std::move(symbol)), Text(std::move(title))})) {}

} // namespace mac
