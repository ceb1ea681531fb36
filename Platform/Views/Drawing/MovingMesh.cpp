/*
 * Shows a mesh gradient that moves and fades without its view being built anew for each frame.
 * Each build hands the colours to a remembered `Show` and makes an element, whose `paint` adds a
 * live layer. The layer's closure then advances the clocks, asks for the points of that moment and
 * lets `Show` paint, which reuses its picture while nothing has changed.
 */
#include "MovingMesh.h"

#include <cmath>

#include <QImage>
#include <QPainter>

#include "Canvas.h"
#include "Describe.h"
#include "EnvironmentKeys.h"
#include "PainterTools.h"

namespace mac {

namespace {

using Points = std::function<std::vector<Point>(double)>;

/// What outlives the rebuilding of the view around it: the running colours, the time it has moved, the last picture.
class Show {
public:
    // A change in the middle of a fade starts from the colours seen now, so `colorsNow` must run
    // before the fields it reads are replaced. Without an animation, or with another number of
    // colours, the fade begins at infinity and the new colours hold at once.
    void setColors(const std::vector<Color>& colors, std::optional<Animation> animation) {
        if (colors == colors_) return;
        bool fades = animation && colors.size() == colors_.size();
        earlier_ = fades ? colorsNow() : colors;
        colors_ = colors;
        fade_ = animation.value_or(Animation{});
        fadeSeconds_ = fades ? 0 : infinity;
    }
    /// Time goes on only while it moves, so that it never jumps.
    void setTime(double time, bool isMoving) {
        // The first call counts as no time. After a gap of three seconds the movement goes on by
        // 0.25 and the fade by 0.05 seconds, so neither leaps ahead.
        double passed = lastTime_ ? std::max(0.0, time - *lastTime_) : 0;
        lastTime_ = time;
        if (isMoving) seconds_ += std::min(passed, 0.25);
        fadeSeconds_ += std::min(passed, 0.05);
    }
    bool isFading() const { return !fade_.isOver(fadeSeconds_); }

    /// Seconds that it has moved, in steps of its frames: parts painted in between fit to the rest.
    double frameTime(double framesPerSecond) const { return std::floor(seconds_ * framesPerSecond) / framesPerSecond; }

    void paint(QPainter& painter, const Rect& bounds, MeshGradient mesh, ColorScheme scheme) {
        QTransform toDevice = painter.deviceTransform();
        QRect device = toDevice.mapRect(toQt(bounds)).toAlignedRect();
        if (device.isEmpty()) return;
        mesh.colors = colorsNow();
        // Points that stay within one frame step give an equal mesh, and the last picture is drawn
        // again.
        if (picture_.size() != device.size() || mesh != painted_ || scheme != scheme_) {
            if (picture_.size() != device.size()) picture_ = QImage(device.size(), QImage::Format_RGB32);
            // Without an opaque background the picture needs alpha. It then keeps that format
            // until its size changes.
            if (mesh.background.in(scheme).alpha < 1)
                picture_ = std::move(picture_).convertToFormat(QImage::Format_ARGB32_Premultiplied);
            paintMesh(mesh, scheme, picture_);
            painted_ = std::move(mesh);
            scheme_ = scheme;
        }
        // Pixel for pixel, which is many times faster than any scaling.
        painter.save();
        // Undoes the whole transform down to the device, so that one unit is one device pixel and
        // `device` can be used as it is.
        painter.setWorldTransform(toDevice.inverted() * painter.worldTransform());
        painter.drawImage(device.topLeft(), picture_);
        painter.restore();
    }

private:
    std::vector<Color> colorsNow() const {
        if (!isFading()) return colors_;
        std::vector<Color> result = earlier_;
        // `setColors` keeps both lists equally long, so one index fits both.
        for (size_t i = 0; i < result.size(); ++i)
            result[i] = earlier_[i].blended(fade_.progress(fadeSeconds_), colors_[i]);
        return result;
    }

    std::vector<Color> colors_, earlier_;
    Animation fade_;
    double fadeSeconds_ = infinity, seconds_ = 0;
    std::optional<double> lastTime_;
    QImage picture_;
    MeshGradient painted_;
    ColorScheme scheme_ = ColorScheme::light;
};

struct MovingMeshElement final : Element {
    std::shared_ptr<Show> show;
    MeshGradient mesh;
    Points points;
    double framesPerSecond = 0;
    bool isMoving = false, isStill = false;

    Size sizeThatFits(const Proposal& proposal) override {
        return {proposal.width.value_or(10), proposal.height.value_or(10)};
    }
    void paint(Canvas& canvas) const override {
        constexpr double fadingRate = 30;
        bool isFading = show->isFading();
        LiveLayer layer;
        // Covers what is fixed for this layer, colours included, but not the time, which only the
        // closure gets.
        layer.hash = Hash().add(std::uint64_t(canvas.scheme)).add(std::uint64_t(isMoving)).add(bounds()).value();
        for (const Color& color : mesh.colors)
            layer.hash = Hash().add(layer.hash).add(color).value();
        layer.bounds = bounds();
        layer.framesPerSecond = isFading ? fadingRate : isMoving ? framesPerSecond : 0;
        // The closure holds copies and a share of `show`, so it doesn't depend on this element
        // staying alive.
        layer.draw = [show = show, mesh = mesh, points = points, rate = framesPerSecond, isMoving = isMoving,
                      isStill = isStill, scheme = canvas.scheme](QPainter& painter, Rect bounds, double time) {
            // The clocks come first: both the points and the fading colours are read from them.
            show->setTime(time, isMoving);
            MeshGradient now = mesh;
            now.points = points(isStill ? 0 : show->frameTime(rate));
            show->paint(painter, bounds, std::move(now), scheme);
        };
        canvas.addLive(std::move(layer));
        if (isFading) canvas.animates(fadingRate);
    }
};

} // namespace

MovingMesh::MovingMesh(MeshGradient mesh, Points points, Options options) :
    View(describe([=](Context& context) {
        // Reduced motion gives no fade and the points of time 0. An inactive window only stops the
        // clock, so the points stay where they were.
        bool isStill = context[env::reduceMotion];
        auto element = std::make_unique<MovingMeshElement>();
        element->show = context.remember<Show>();
        element->show->setColors(mesh.colors, isStill ? std::nullopt : std::optional(options.fade));
        element->mesh = mesh;
        element->points = points;
        element->framesPerSecond = options.framesPerSecond;
        element->isMoving = !isStill && context[env::isWindowActive];
        element->isStill = isStill;
        return element;
    })) {}

} // namespace mac
