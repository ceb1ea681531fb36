/*
 * Connects a ViewTree to Qt: input events are translated and handed to the tree, and the tree asks
 * for repaints, cursors and help through its window callbacks. A paint puts three levels on top of
 * each other: what lies below, the live layers, and the content above them, which is kept in
 * `content_`. repaintChanged collects areas in `outdated_`, refreshContent redraws just those, and
 * the `frames_` timer advances the tree while something moves. `outdated_` counts in widget
 * points, `content_` in device pixels.
 */
#include "HostWidget.h"

#include <cmath>

#include <QApplication>
#include <QMouseEvent>
#include <QPainter>
#include <QStyleHints>

#include "AccessibleHost.h"
#include "EnvironmentKeys.h"
#include "LayerPainter.h"
#include "PainterTools.h"
#include "ViewTree.h"

namespace mac {

// On macOS Qt reports the Command key as ControlModifier and the Control key as MetaModifier,
// hence the crossed assignment.
static Modifiers modifiersOf(Qt::KeyboardModifiers keys) {
    // On a Mac keyboard Command does what Control does elsewhere.
    return {.shift = keys.testFlag(Qt::ShiftModifier),
            .control = keys.testFlag(Qt::MetaModifier),
            .option = keys.testFlag(Qt::AltModifier),
            .command = keys.testFlag(Qt::ControlModifier)};
}

// The table is indexed by the enum's value, so its order must follow that of Cursor, and a new
// cursor needs an entry at the same place.
static Qt::CursorShape shapeOf(Cursor cursor) {
    constexpr Qt::CursorShape shapes[] = {Qt::ArrowCursor,   Qt::PointingHandCursor, Qt::IBeamCursor,
                                          Qt::SizeHorCursor, Qt::SizeVerCursor,      Qt::CrossCursor};
    return shapes[int(cursor)];
}

HostWidget::HostWidget(View root, QWidget* parent) : QWidget(parent) {
    installAccessibility();
    // Without tracking, Qt sends move events only while a button is held, and the tree would not
    // hear of a pointer that just passes over.
    setMouseTracking(true);
    setFocusPolicy(Qt::StrongFocus);
    // Promises Qt that each paint covers its whole area, so Qt doesn't clear it first. paintEvent
    // keeps the promise by filling every area with an opaque color.
    setAttribute(Qt::WA_OpaquePaintEvent);
    clock_.start();
    tree_ = ViewTree::make(std::move(root), {double(width()), double(height())});
    tree_->window.repaint = [this](auto& changed) { repaintChanged(changed); };
    tree_->window.setCursor = [this](Cursor cursor) { setCursor(shapeOf(cursor)); };
    tree_->window.showHelp = [this](const std::string& text, Rect) { setToolTip(QString::fromStdString(text)); };
    frames_.setTimerType(Qt::PreciseTimer);
    QObject::connect(&frames_, &QTimer::timeout, this, [this] { showNextFrame(); });
}

// The tree is shared and may outlive the widget. Its callbacks hold `this`, so they must go first.
HostWidget::~HostWidget() { tree_->window = {}; }

void HostWidget::setRoot(View root) { tree_->setRoot(std::move(root)); }

// The change is worked out from the tree's present environment, so values it doesn't touch are
// kept.
void HostWidget::changeEnvironment(const std::function<Environment(const Environment&)>& change) {
    tree_->setEnvironment(change(tree_->environment()));
}

// Rounds up, since a fraction of a point less could cut off the view: 100.2 becomes 101.
static QSize rounded(Size size) { return {int(std::ceil(size.width)), int(std::ceil(size.height))}; }

QSize HostWidget::sizeHint() const { return rounded(tree_->idealSize()); }
// An offer of 0 by 0 asks the view for the least size it can do with.
QSize HostWidget::minimumSizeHint() const { return rounded(tree_->idealSize({0, 0})); }

void HostWidget::repaintChanged(const std::vector<Rect>& changed) {
    for (auto& rect : changed) {
        // Cutting to the widget first keeps endless rectangles from overflowing the integers of
        // QRect. The area then grows to whole points and by one more on each side.
        QRect area =
            toQt(rect.intersected({0, 0, double(width()), double(height())})).toAlignedRect().adjusted(-1, -1, 1, 1);
        outdated_ += area;
        update(area);
    }
    // The fastest of the tree and its live layers sets the pace: 60 frames per second give
    // int(1000 / 60) = 16 ms. When nothing moves the timer stops, so an idle view costs no
    // wakeups.
    double rate = tree_->drawing().framesPerSecond;
    for (auto& layer : tree_->drawing().live)
        rate = std::max(rate, layer.framesPerSecond);
    if (rate > 0)
        frames_.start(int(1000 / rate));
    else
        frames_.stop();
}

void HostWidget::showNextFrame() {
    // The timer keeps running while the widget is hidden, but the tree isn't advanced. The time
    // comes from a clock instead of counted frames, so after a pause it is right again at once.
    if (!isVisible()) return;
    tree_->advance(double(clock_.nsecsElapsed()) / 1e9);
    // These areas are only painted anew and not added to `outdated_`, because the picture of the
    // content above a layer doesn't change when the layer moves.
    for (auto& layer : tree_->drawing().live)
        if (layer.framesPerSecond > 0) update(toQt(layer.bounds).toAlignedRect());
    // Called without areas, this only sets the timer again: it slows to the pace of the live
    // layers or stops once the tree's own motion has ended.
    if (tree_->drawing().framesPerSecond == 0) repaintChanged({});
}

/// Brings the picture of what lies above the moving layers up to date.
void HostWidget::refreshContent() {
    double scale = devicePixelRatioF();
    // The picture has the screen's own resolution: 401 points at a scale of 1.5 are 601.5, rounded
    // up to 602 pixels.
    QSize pixels(int(std::ceil(width() * scale)), int(std::ceil(height() * scale)));
    if (content_.size() != pixels) {
        // A new QImage holds undefined pixels, so everything must be drawn again.
        content_ = QImage(pixels, QImage::Format_ARGB32_Premultiplied);
        outdated_ = rect();
    }
    if (outdated_.isEmpty()) return;
    QPainter painter(&content_);
    painter.setRenderHints(QPainter::Antialiasing | QPainter::SmoothPixmapTransform | QPainter::TextAntialiasing);
    // From here on the painter takes widget points, the unit of `outdated_` and of the tree's
    // drawing.
    painter.scale(scale, scale);
    for (const QRect& area : outdated_) {
        painter.setClipRect(area);
        // Source mode replaces the pixels. With SourceOver, filling with a transparent color would
        // change nothing and the old drawing would shine through.
        painter.setCompositionMode(QPainter::CompositionMode_Source);
        painter.fillRect(area, Qt::transparent);
        painter.setCompositionMode(QPainter::CompositionMode_SourceOver);
        paintList(painter, tree_->drawing().content);
    }
    outdated_ = {};
}

void HostWidget::paintEvent(QPaintEvent* event) {
    // This must come first, since the loop below copies from `content_`.
    refreshContent();
    QPainter painter(this);
    painter.setRenderHints(QPainter::Antialiasing | QPainter::SmoothPixmapTransform | QPainter::TextAntialiasing);
    auto& drawing = tree_->drawing();
    bool isDark = tree_->environment()[env::colorScheme] == ColorScheme::dark;
    double scale = devicePixelRatioF();
    for (const QRect& area : event->region()) {
        painter.setClipRect(area);
        painter.fillRect(area, isDark ? QColor(30, 30, 30) : QColor(236, 236, 236));
        paintList(painter, drawing.below);
        for (auto& layer : drawing.live) {
            // The opacity stays set on the painter, so it has to return to 1 before the content is
            // drawn over the layers.
            painter.setOpacity(layer.opacity);
            layer.draw(painter, layer.bounds, tree_->time());
        }
        painter.setOpacity(1);
        // The source rectangle is in the picture's pixels, the target in points: an x of 10 at a
        // scale of 2 reads from pixel 20.
        QRectF source(area.x() * scale, area.y() * scale, area.width() * scale, area.height() * scale);
        painter.drawImage(QRectF(area), content_, source);
    }
}

void HostWidget::resizeEvent(QResizeEvent*) {
    // At once: a window that is being resized must not show the old layout in the new size.
    tree_->resize({double(width()), double(height())});
    tree_->update();
    // The new layout may move anything, so the kept picture is outdated as a whole, even where its
    // pixel size has stayed the same.
    outdated_ = rect();
}

static PointerEvent pointerEvent(const QMouseEvent* event, int clicks) {
    Point at{event->position().x(), event->position().y()};
    return {.location = at, .windowLocation = at, .clicks = clicks, .modifiers = modifiersOf(event->modifiers())};
}

void HostWidget::mouseMoveEvent(QMouseEvent* event) {
    tree_->pointerMoved(fromQt(event->position()), modifiersOf(event->modifiers()));
}

void HostWidget::press(QMouseEvent* event) {
    if (event->button() == Qt::RightButton) {
        tree_->contextMenu(pointerEvent(event, 1));
        return;
    }
    if (event->button() != Qt::LeftButton) return event->ignore();
    // A press counts as repeated if it comes within the system's double-click interval after the
    // last one and less than 5 points away, measured as |dx| + |dy|. Every press restarts the
    // interval, so a third quick one counts as 3.
    bool isRepeated = lastPress_.isValid() &&
                      lastPress_.elapsed() < QGuiApplication::styleHints()->mouseDoubleClickInterval() &&
                      (event->position() - lastPressAt_).manhattanLength() < 5;
    clicks_ = isRepeated ? clicks_ + 1 : 1;
    lastPress_.start();
    lastPressAt_ = event->position();
    setFocus(Qt::MouseFocusReason);
    // An ignored mouse event goes on to the parent widget.
    if (!tree_->pointerPressed(pointerEvent(event, clicks_))) event->ignore();
}

void HostWidget::mousePressEvent(QMouseEvent* event) { press(event); }
// Qt sends this in place of a second quick press. Handled like any press, it lets press do the
// counting itself.
void HostWidget::mouseDoubleClickEvent(QMouseEvent* event) { press(event); }

void HostWidget::mouseReleaseEvent(QMouseEvent* event) {
    // Carries the count of the press that it ends.
    if (event->button() == Qt::LeftButton) tree_->pointerReleased(pointerEvent(event, clicks_));
}

void HostWidget::wheelEvent(QWheelEvent* event) {
    // Trackpads report pixels, which are used as they are. Wheels report angles, where 120 is one
    // notch, so a notch scrolls by 48 points. The signs are turned around because Qt's positive y
    // means towards the top, while y grows downwards here.
    QPointF delta =
        event->pixelDelta().isNull() ? QPointF(event->angleDelta()) / 120 * 48 : QPointF(event->pixelDelta());
    event->setAccepted(tree_->scrolled(fromQt(event->position()), {-delta.x(), -delta.y()}));
}

// Named keys are looked up first, because Space has an ordinary character code and would otherwise
// pass as a letter. Shift+Tab arrives from Qt as Backtab and becomes Tab, with Shift still among
// the held keys.
static KeyEvent keyEvent(const QKeyEvent* event) {
    static const std::pair<int, Key> special[] = {{Qt::Key_Return, Key::returnKey},
                                                  {Qt::Key_Enter, Key::returnKey},
                                                  {Qt::Key_Escape, Key::escape},
                                                  {Qt::Key_Tab, Key::tab},
                                                  {Qt::Key_Backtab, Key::tab},
                                                  {Qt::Key_Space, Key::space},
                                                  {Qt::Key_Backspace, Key::deleteBackward},
                                                  {Qt::Key_Delete, Key::deleteForward},
                                                  {Qt::Key_Up, Key::up},
                                                  {Qt::Key_Down, Key::down},
                                                  {Qt::Key_Left, Key::left},
                                                  {Qt::Key_Right, Key::right},
                                                  {Qt::Key_Home, Key::home},
                                                  {Qt::Key_End, Key::end},
                                                  {Qt::Key_PageUp, Key::pageUp},
                                                  {Qt::Key_PageDown, Key::pageDown}};
    Modifiers held = modifiersOf(event->modifiers());
    std::string text = event->text().toStdString();
    for (auto& [code, key] : special)
        if (event->key() == code) return {KeyChord(key, held), text};
    // Qt's codes from 0x1000000 on are keys without a character; they give an empty chord. Letters
    // are reported in upper case whether Shift is held or not, so they are lowered: A gives "a",
    // and Shift shows only in `held`.
    bool isLetter = event->key() < 0x1000000;
    return {KeyChord(isLetter ? QChar::toLower(char32_t(event->key())) : U'\0', held), text};
}

void HostWidget::keyPressEvent(QKeyEvent* event) {
    // The base class ignores the key, so that a parent widget can have it.
    if (!tree_->keyPressed(keyEvent(event))) QWidget::keyPressEvent(event);
}

// Qt asks this on Tab before it delivers the key. The answer false keeps the focus here and lets
// Tab reach keyPressEvent, and with it the tree.
bool HostWidget::focusNextPrevChild(bool) { return false; }

void HostWidget::leaveEvent(QEvent*) { tree_->pointerLeft(); }

void HostWidget::changeEvent(QEvent* event) {
    // Activation belongs to the window, but Qt tells each widget in it, so the views inside can
    // follow it through the environment.
    if (event->type() == QEvent::ActivationChange) setEnvironment(env::isWindowActive, isActiveWindow());
    QWidget::changeEvent(event);
}

} // namespace mac
