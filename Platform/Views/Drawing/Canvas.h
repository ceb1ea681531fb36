#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "Color.h"
#include "Font.h"
#include "Geometry.h"
#include "ShapePath.h"

class QPainter;

namespace mac {

class Picture;
class TextBlock;

struct Transform {
    double a = 1, b = 0, c = 0, d = 1, x = 0, y = 0;
    bool operator==(const Transform&) const = default;

    static Transform translation(Point by) { return {1, 0, 0, 1, by.x, by.y}; }
    static Transform scale(double x, double y) { return {x, 0, 0, y, 0, 0}; }
    static Transform rotation(double degrees);
    /// The same about another point than the origin.
    Transform about(Point center) const;
    /// First this, then the other.
    Transform then(const Transform& next) const;
    Point apply(Point p) const { return {a * p.x + c * p.y + x, b * p.x + d * p.y + y}; }
    Rect apply(const Rect& r) const;
    Transform inverted() const;
};

/// What a group of drawings undergoes as a whole.
struct LayerEffects {
    double opacity = 1, brightness = 0;
    Color shadow = Color::clear;
    double shadowRadius = 0;
    Point shadowOffset;
};

/// One remembered drawing. Equal hashes mean equal pixels, so that only what changed is painted anew.
struct DisplayItem {
    std::uint64_t hash = 0;
    Rect bounds;
    Transform transform;
    std::function<void(QPainter&)> draw;
};
using DisplayList = std::vector<DisplayItem>;

/// A layer that moves by itself beneath everything drawn after it, which is kept as a picture meanwhile.
struct LiveLayer {
    std::uint64_t hash = 0;
    Rect bounds;
    double opacity = 1;
    double framesPerSecond = 0;
    std::function<void(QPainter&, Rect bounds, double time)> draw;
};

/// Takes drawings and remembers them as a list. Coordinates are those of the view that draws.
class Canvas {
public:
    explicit Canvas(ColorScheme colorScheme, double time = 0) : scheme(colorScheme), time_(time) {
        lists_.emplace_back();
    }

    /// Gradients span `area`, by default the path's own bounds.
    void fill(const ShapePath& path, const Paint& paint, std::optional<Rect> area = {});
    void stroke(const ShapePath& path, const Paint& paint, const StrokeStyle& style = {},
                std::optional<Rect> area = {});
    /// Places the text's `anchor` at a point.
    void text(const std::string& text, Font font, const Paint& paint, Point at,
              UnitPoint anchor = UnitPoint::topLeading);
    void text(std::shared_ptr<const TextBlock> block, const Paint& paint, Point topLeading);
    void symbol(const std::string& name, const Font& font, const Paint& paint, const Rect& inside);
    void image(const Picture& picture, const Rect& into, double opacity = 1, double cornerRadius = 0);

    template <class Draw>
    void moved(Point by, Draw draw) {
        transformed(Transform::translation(by), draw);
    }
    template <class Draw>
    void transformed(const Transform& transform, Draw draw) {
        auto outer = transform_;
        transform_ = transform.then(outer);
        draw();
        transform_ = outer;
    }
    template <class Draw>
    void clipped(const ShapePath& path, Draw draw) {
        begin();
        draw();
        endClip(path);
    }
    template <class Draw>
    void layer(const LayerEffects& effects, Draw draw) {
        begin();
        draw();
        endLayer(effects);
    }

    /// Seconds, for drawings that move; ask for the next frame then.
    double time() const { return time_; }
    void animates(double framesPerSecond = 60) { framesPerSecond_ = std::max(framesPerSecond_, framesPerSecond); }

    // For authors of elements.

    /// `bounds` and `draw` are in the current coordinates; `hash` stands for everything that `draw` depends on.
    void add(std::uint64_t hash, const Rect& bounds, std::function<void(QPainter&)> draw);
    void addLive(LiveLayer layer);

    ColorScheme scheme;

    struct Result {
        DisplayList below, content;
        std::vector<LiveLayer> live;
        double framesPerSecond = 0;
    };
    Result finish();

private:
    void begin();
    void endClip(const ShapePath& path);
    void endLayer(const LayerEffects& effects);
    DisplayList end();

    Transform transform_;
    std::vector<Transform> outer_;
    std::vector<DisplayList> lists_;
    std::vector<LiveLayer> live_;
    DisplayList below_;
    double time_ = 0;
    double framesPerSecond_ = 0;
};

} // namespace mac
