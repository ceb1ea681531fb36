/*
 * Paints a mesh gradient by working out few colours exactly and running evenly between them.
 * Points and colours become nodes, smooth curves through these give a finer net, and its triangles
 * set the colours at the corners of cells. As 16-bit whole numbers these are then mixed down the
 * lines and across each cell, where a dither threshold is added before the cut to bytes. Cell
 * size, colour scale and threshold range together just fill 16 bits, so none can grow alone.
 */
#include "MeshGradient.h"

#include <array>
#include <cmath>
#include <cstring>

#include <QImage>

namespace mac {

namespace {

/// Colours are worked out at the corners of cells this wide, and run evenly across a cell.
constexpr int cellSize = 16;

/// Blue, green, red and alpha of two neighbours, worked on at once.
using TwoPixels = std::uint16_t __attribute__((vector_size(16)));
using TwoPixelsInBytes = std::uint8_t __attribute__((vector_size(8)));

/// A place and its colour: x, y, then blue, green, red and alpha as they lie in memory, multiplied by the opacity.
using Node = std::array<float, 6>;

// Lays the colour over the background first, so that later steps mix finished colours.
// Half-transparent red over opaque blue has 0.5 for `behind`, hence red 0.5, blue 0.5 and alpha 1.
Node nodeOf(Point point, RGBA color, RGBA background) {
    float behind = background.alpha * (1 - color.alpha);
    return {float(point.x),
            float(point.y),
            color.blue * color.alpha + background.blue * behind,
            color.green * color.alpha + background.green * behind,
            color.red * color.alpha + background.red * behind,
            color.alpha + behind};
}

/// The smooth curve through evenly spaced nodes; `position` counts nodes.
Node along(const Node* nodes, int count, int stride, float position) {
    // At the last node `from` stays one below it and t becomes 1, so the curve ends exactly there.
    // This needs at least two nodes.
    int from = std::min(int(position), count - 2);
    float t = position - float(from);
    auto node = [&](int i) -> const Node& { return nodes[std::clamp(i, 0, count - 1) * stride]; };
    const Node &before = node(from - 1), &a = node(from), &b = node(from + 1), &after = node(from + 2);
    Node result;
    for (size_t i = 0; i < result.size(); ++i) {
        // The slope at an inner node is half the way between its neighbours, at an end the way to
        // the only one. With two nodes the curve is a straight line.
        float enter = from == 0 ? b[i] - a[i] : (b[i] - before[i]) / 2;
        float leave = from + 2 >= count ? b[i] - a[i] : (after[i] - a[i]) / 2;
        float u = t * t, v = u * t;
        result[i] = a[i] * (2 * v - 3 * u + 1) + b[i] * (3 * u - 2 * v) + enter * (v - 2 * u + t) + leave * (v - u);
    }
    return result;
}

/// The colours at the corners of all cells, found by laying a fine net of triangles over them.
class CornerColors {
public:
    // `across` and `down` count corners, the scales are the picture's size in cells and may be
    // fractions. Corners that no triangle covers stay zero.
    CornerColors(int across, int down, double scaleX, double scaleY) :
        width_(across),
        height_(down),
        scaleX_(float(scaleX)),
        scaleY_(float(scaleY)),
        colors_(size_t(across) * size_t(down)) {}

    void fill(const MeshGradient& mesh, ColorScheme scheme) {
        std::vector<Node> given;
        for (size_t i = 0; i < mesh.points.size(); ++i)
            given.push_back(nodeOf(mesh.points[i], mesh.colors[i].in(scheme), mesh.background.in(scheme)));

        // Three given columns make 21 in the net. Curves run along the given rows first, then down
        // through their results.
        constexpr int steps = 10;
        int columns = (mesh.columns - 1) * steps + 1, rows = (mesh.rows - 1) * steps + 1;
        std::vector<Node> net(size_t(columns) * size_t(rows));
        std::vector<Node> column(size_t(mesh.rows));
        for (int x = 0; x < columns; ++x) {
            for (int row = 0; row < mesh.rows; ++row)
                column[size_t(row)] = along(&given[size_t(row * mesh.columns)], mesh.columns, 1, float(x) / steps);
            for (int y = 0; y < rows; ++y)
                net[size_t(y * columns + x)] = along(column.data(), mesh.rows, 1, float(y) / steps);
        }
        for (int y = 0; y + 1 < rows; ++y)
            for (int x = 0; x + 1 < columns; ++x) {
                const Node* corner = &net[size_t(y * columns + x)];
                fillTriangle(corner[0], corner[1], corner[columns]);
                fillTriangle(corner[columns + 1], corner[columns], corner[1]);
            }
    }

    /// Two copies of each corner's colour, in sixteenths of a byte.
    std::vector<TwoPixels> inSixteenths() const {
        std::vector<TwoPixels> result;
        for (const auto& color : colors_) {
            TwoPixels pixels{};
            // Curves can overshoot, hence the clamp. Full is 255 * 16 = 4080; `paintCell`
            // multiplies by 16 to 65280, and the highest threshold makes it 65535, the most that
            // 16 bits hold.
            for (int i = 0; i < 8; ++i)
                pixels[i] = std::uint16_t(std::clamp(color[size_t(i % 4)], 0.0f, 1.0f) * 4080 + 0.5f);
            result.push_back(pixels);
        }
        return result;
    }

private:
    void fillTriangle(const Node& a, const Node& b, const Node& c) {
        float ax = a[0] * scaleX_, ay = a[1] * scaleY_, bx = b[0] * scaleX_, by = b[1] * scaleY_;
        float cx = c[0] * scaleX_, cy = c[1] * scaleY_;
        // Twice the area, signed by the direction of turning. The shares below are divided by it,
        // so both directions work; flat triangles must leave before that.
        float area = (bx - ax) * (cy - ay) - (cx - ax) * (by - ay);
        if (std::abs(area) < 1e-9f) return;
        auto [left, right] = std::minmax({ax, bx, cx});
        auto [top, bottom] = std::minmax({ay, by, cy});
        // Rounding could drop a corner that lies right on the edge between two triangles; with the
        // slack both take it.
        constexpr float slack = 0.001f;
        // The last corners may lie outside the picture: they get the colours of its edge.
        int lastX = right >= scaleX_ - slack ? width_ - 1 : int(right + slack);
        int lastY = bottom >= scaleY_ - slack ? height_ - 1 : int(bottom + slack);
        for (int y = std::max(0, int(std::ceil(top - slack))); y <= std::min(height_ - 1, lastY); ++y)
            for (int x = std::max(0, int(std::ceil(left - slack))); x <= std::min(width_ - 1, lastX); ++x) {
                // A picture 100 pixels wide is 6.25 cells wide, with corners 0 to 7. Corner 7
                // takes the colour at 6.25.
                float dx = std::min(float(x), scaleX_) - ax, dy = std::min(float(y), scaleY_) - ay;
                float u = (dx * (cy - ay) - dy * (cx - ax)) / area, v = (dy * (bx - ax) - dx * (by - ay)) / area;
                if (u < -slack || v < -slack || u + v > 1 + slack) continue;
                for (size_t i = 0; i < 4; ++i)
                    colors_[size_t(y * width_ + x)][i] =
                        a[i + 2] + u * (b[i + 2] - a[i + 2]) + v * (c[i + 2] - a[i + 2]);
            }
    }

    int width_, height_;
    float scaleX_, scaleY_;
    std::vector<std::array<float, 4>> colors_;
};

/// Thresholds from 0 to 255 in an order that the eye doesn't see as a pattern.
constexpr int threshold(unsigned x, unsigned y) {
    // The lowest bits of the place give the highest bits of the value, so neighbours lie far
    // apart: 0 and 128, with 192 and 64 below them.
    unsigned value = 0;
    for (unsigned bit = 0; bit < 4; ++bit)
        value |= ((((x ^ y) >> bit) & 1) << (7 - 2 * bit)) | (((y >> bit) & 1) << (6 - 2 * bit));
    return int(value);
}

using ThresholdLine = std::array<TwoPixels, cellSize / 2>;
// The four parts of a pixel share a threshold, so a part no larger than alpha stays so after
// rounding, as premultiplied pixels require.
const std::array<ThresholdLine, cellSize> thresholds = [] {
    std::array<ThresholdLine, cellSize> result{};
    for (unsigned y = 0; y < cellSize; ++y)
        for (unsigned x = 0; x < cellSize; ++x)
            for (unsigned i = 0; i < 4; ++i)
                result[y][x / 2][x % 2 * 4 + i] = std::uint16_t(threshold(x, y));
    return result;
}();

/// One cell's share of a line: `cellSize` pixels from one colour to the next.
void paintCell(TwoPixels from, TwoPixels to, const ThresholdLine& line, std::uint8_t* pixels) {
    constexpr TwoPixels second{0, 0, 0, 0, 1, 1, 1, 1};
    // A negative difference wraps around, and the sum wraps back: from 4080 to 0, the second pixel
    // is 65280 - 4080 = 61200.
    TwoPixels step = to - from, value = from * cellSize + step * second;
    for (const TwoPixels& limit : line) {
        auto bytes = __builtin_convertvector((value + limit) >> 8, TwoPixelsInBytes);
        std::memcpy(pixels, &bytes, sizeof bytes);
        pixels += sizeof bytes;
        value += step * 2;
    }
}

} // namespace

void paintMesh(const MeshGradient& mesh, ColorScheme scheme, QImage& picture) {
    size_t count = size_t(mesh.columns) * size_t(mesh.rows);
    // The curves need two nodes each way, and reading by row and column needs full lists.
    // Otherwise the picture stays as it was.
    if (picture.isNull() || mesh.columns < 2 || mesh.rows < 2 || mesh.points.size() != count ||
        mesh.colors.size() != count)
        return;
    int width = picture.width(), height = picture.height();
    int cells = (width + cellSize - 1) / cellSize;
    CornerColors corners(cells + 1, (height + cellSize - 1) / cellSize + 1, double(width) / cellSize,
                         double(height) / cellSize);
    corners.fill(mesh, scheme);

    std::vector<TwoPixels> colors = corners.inSixteenths(), line(size_t(cells) + 1);
    std::array<std::uint8_t, 4 * cellSize> last;
    for (int y = 0; y < height; ++y) {
        const TwoPixels* above = &colors[size_t(y / cellSize) * line.size()];
        const TwoPixels* below = above + line.size();
        std::uint16_t share = std::uint16_t(y % cellSize);
        // The weights add up to 16, so the sum is at most 65280 and still fits before the
        // division.
        for (size_t x = 0; x < line.size(); ++x)
            line[x] = (above[x] * std::uint16_t(cellSize - share) + below[x] * share) / cellSize;

        std::uint8_t* pixels = picture.scanLine(y);
        int whole = width / cellSize;
        for (int cell = 0; cell < whole; ++cell)
            paintCell(line[size_t(cell)], line[size_t(cell) + 1], thresholds[share], pixels + 4 * cellSize * cell);
        if (whole < cells) {
            // `paintCell` writes 64 bytes in any case, too many for the rest of this line. At 100
            // pixels, six cells are whole and 16 bytes are copied.
            paintCell(line[size_t(whole)], line[size_t(whole) + 1], thresholds[share], last.data());
            std::copy_n(last.data(), 4 * (width % cellSize), pixels + 4 * cellSize * whole);
        }
    }
}

} // namespace mac
