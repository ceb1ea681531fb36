/*
 * Draws the file icons from shapes, gradients and symbols, without image files. Each icon is laid
 * out on a sheet of 32 by 32 units that is scaled to fit the given size, so coordinates and font
 * sizes inside the sheet are in units, not points. Later fills cover earlier ones, which makes the
 * order of the calls part of each picture. Words are the exception: they are set outside the sheet
 * and work out their own place.
 */
#include "FileIconDrawing.h"

namespace mac {

namespace {

// The shorter side decides: 64 by 48 gives 1.5, a sheet 48 wide with 8 left free on either side.
double unit(Size size) { return std::min(size.width, size.height) / 32; }

/// Draws on a sheet of 32 by 32 units, centred in the room there is.
template <class Draw>
void onSheet(Canvas& canvas, Size size, Draw draw) {
    double scale = unit(size), side = 32 * scale;
    // Scaled first and moved second, so the offset stays in real coordinates.
    Transform toPlace = Transform::scale(scale, scale)
                            .then(Transform::translation({(size.width - side) / 2, (size.height - side) / 2}));
    canvas.transformed(toPlace, draw);
}

/// Letters are set at their real size, where they are sharpest.
void drawWord(Canvas& canvas, Size size, const std::string& word, const Font& font, const Color& color, Point center) {
    double scale = unit(size);
    Font real = font;
    real.size *= scale;
    // Does by hand what the sheet's transform does, measured from the centre 16, 16. At 64 by 64
    // the scale is 2, so the centre {16, 25.6} lands on {32, 51.2}.
    Point middle{size.width / 2 + (center.x - 16) * scale, size.height / 2 + (center.y - 16) * scale};
    canvas.text(word, real, color, middle, UnitPoint::center);
}

LinearGradient shaded(std::uint32_t top, std::uint32_t bottom) { return {{Color(top), Color(bottom)}}; }

constexpr Color edge = Color::black.opacity(0.16);
constexpr Color ink{0x7C8596};

Color tintOf(const std::string& symbol) {
    constexpr std::pair<std::string_view, Color> tints[] = {{"archivebox", Color(0xC98A2B)},
                                                            {"film", Color(0x8A63E8)},
                                                            {"music.note", Color(0xF0457A)},
                                                            {"photo", Color(0x2F9BE6)}};
    // Only the exact name matches: "photo" is blue, while "photo.stack" falls through to the grey
    // ink.
    for (auto& [name, tint] : tints)
        if (name == symbol) return tint;
    return ink;
}

} // namespace

void drawFolderIcon(Canvas& canvas, Size size, const std::string& mark) {
    onSheet(canvas, size, [&] {
        // The back with its tab ends at 20, behind the front, which spans 10.2 to 26.8 and hides
        // that lower edge. It must be filled first.
        ShapePath back;
        back.move({2, 8}).curve({2, 6.2}, {3, 5.2}, {4.8, 5.2}).line({11, 5.2});
        back.curve({12.6, 5.2}, {13, 7.6}, {14.8, 7.6}).line({27.2, 7.6});
        back.curve({29, 7.6}, {30, 8.6}, {30, 10.4}).line({30, 20}).line({2, 20}).close();
        canvas.fill(back, shaded(0x3FA4E0, 0x3592CF));
        ShapePath front = ShapePath::roundedRect({2, 10.2, 28, 16.6}, 2.8);
        canvas.fill(front, shaded(0x86D3FA, 0x55B4EE));
        canvas.fill(ShapePath::rect({4.4, 10.2, 23.2, 0.7}), Color::white.opacity(0.55));
        if (!mark.empty())
            canvas.symbol(mark, Font::system(9.5, Weight::semibold), Color(0x2478B4).opacity(0.75), {10, 12.5, 12, 12});
    });
}

void drawDocumentIcon(Canvas& canvas, Size size, const std::string& symbol, const std::string& label) {
    onSheet(canvas, size, [&] {
        ShapePath page, corner;
        page.move({8.2, 2}).line({19.4, 2}).line({26, 8.6}).line({26, 28});
        page.curve({26, 29.3}, {25.3, 30}, {24, 30}).line({8, 30}).curve({6.7, 30}, {6, 29.3}, {6, 28}).line({6, 4.2});
        page.curve({6, 2.7}, {6.7, 2}, {8.2, 2}).close();
        // The folded corner follows the page's slanted edge from {19.4, 2} to {26, 8.6}, so the
        // two have to change together.
        corner.move({19.4, 2}).line({19.4, 7}).curve({19.4, 8}, {20, 8.6}, {21, 8.6}).line({26, 8.6}).close();
        canvas.fill(page, shaded(0xFFFFFF, 0xEEF1F6));
        canvas.stroke(page, edge, {.width = 0.6});
        canvas.fill(corner, shaded(0xDDE2EB, 0xC6CDD9));
        // With a label the content moves up by 2 to make room for the word at 25.6. The four lines
        // of "doc.text" then start at 10.5, 13.2, 15.9 and 18.6 instead of 12.5 to 20.6, the last
        // one shorter, like the end of a paragraph.
        double middle = label.empty() ? 17 : 15;
        if (symbol == "doc.text")
            for (int line = 0; line < 4; ++line)
                canvas.fill(ShapePath::roundedRect({10, middle - 4.5 + 2.7 * line, line == 3 ? 7.0 : 12.0, 1.2}, 0.6),
                            ink.opacity(0.55));
        else if (!symbol.empty())
            canvas.symbol(symbol, Font::system(11, Weight::semibold), tintOf(symbol), {10, middle - 6, 12, 12});
    });
    // Counted in bytes. Five get the smaller size 4.2, fewer get 4.8, and a longer label is not
    // drawn.
    constexpr size_t longest = 5;
    if (!label.empty() && label.size() <= longest)
        drawWord(canvas, size, label, Font::system(label.size() > 4 ? 4.2 : 4.8, Weight::bold), ink, {16, 25.6});
}

void drawLinkIcon(Canvas& canvas, Size size) {
    drawDocumentIcon(canvas, size, "", "");
    onSheet(canvas, size, [&] {
        // Size 16 makes a symbol 19.2 units wide, centred on {16, 19}, a little below the middle
        // of the page.
        canvas.symbol("arrowshape.turn.up.right.fill", Font::system(16, Weight::semibold), ink, {6, 9, 20, 20});
    });
}

void drawAppIcon(Canvas& canvas, Size size) {
    onSheet(canvas, size, [&] {
        ShapePath plate = ShapePath::roundedRect({3, 3, 26, 26}, 6);
        canvas.fill(plate, shaded(0xF7F9FC, 0xD3DAE6));
        canvas.stroke(plate, edge, {.width = 0.5});
        canvas.symbol("square.grid.2x2", Font::system(13, Weight::medium), Color(0x8A94A8), {8, 8, 16, 16});
    });
}

void drawDriveIcon(Canvas& canvas, Size size) {
    onSheet(canvas, size, [&] {
        ShapePath box = ShapePath::roundedRect({3, 6, 26, 20}, 4);
        canvas.fill(box, shaded(0xEDF0F5, 0xB4BCCA));
        canvas.stroke(box, edge, {.width = 0.5});
        // The front band ends at 26 like the box, whose lower part it covers. The small light
        // comes last, on top of it.
        canvas.fill(ShapePath::roundedRect({3, 19, 26, 7}, 3.4), shaded(0xC9D0DB, 0xA3ACBC));
        canvas.fill(ShapePath::ellipse({24, 21.4, 2.2, 2.2}), Color(0x3DDC84));
    });
}

void drawExecutableIcon(Canvas& canvas, Size size) {
    onSheet(canvas, size, [&] {
        ShapePath screen = ShapePath::roundedRect({3, 4.5, 26, 23}, 3.4);
        canvas.fill(screen, shaded(0x3A4150, 0x1B1F29));
        canvas.stroke(screen, Color(0x9AA4B6), {.width = 0.9});
    });
    // Set after the sheet, so that it lies on the filled screen, in its upper left part like a
    // line in a terminal.
    drawWord(canvas, size, "exec", Font::system(5.6, Weight::bold, FontDesign::monospaced), Color(0x5CF08A),
             {12.6, 10.8});
}

} // namespace mac
