#include "HostWidget.h"

#include <algorithm>
#include <cmath>

#include <QApplication>
#include <QBackingStore>
#include <QMouseEvent>
#include <QPointer>
#include <QStyleHints>
#include <QTextDocument>
#include <QToolTip>

#include <Tasks/MainQueue.h>

#include "AccessibleHost.h"
#include "EnvironmentKeys.h"
#include "PainterTools.h"
#include "ViewTree.h"

namespace mac {

static Modifiers modifiersOf(Qt::KeyboardModifiers keys) {
    // On a Mac keyboard Command does what Control does elsewhere.
    return {.shift = keys.testFlag(Qt::ShiftModifier),
            .control = keys.testFlag(Qt::MetaModifier),
            .option = keys.testFlag(Qt::AltModifier),
            .command = keys.testFlag(Qt::ControlModifier)};
}

static Qt::CursorShape shapeOf(Cursor cursor) {
    switch (cursor) {
    case Cursor::arrow: break;
    case Cursor::pointingHand: return Qt::PointingHandCursor;
    case Cursor::text: return Qt::IBeamCursor;
    case Cursor::resizeLeftRight: return Qt::SizeHorCursor;
    case Cursor::resizeUpDown: return Qt::SizeVerCursor;
    case Cursor::crosshair: return Qt::CrossCursor;
    }
    return Qt::ArrowCursor;
}

/// Names of files are no markup, whatever they look like. A short text stays on one line, where the window system would
/// break it.
static QString helpTag(const QString& text) {
    constexpr int longestLine = 60;
    if (text.isEmpty()) return {};
    if (text.size() > longestLine || text.contains('\n')) return Qt::convertFromPlainText(text);
    return "<p style='white-space: pre'>" + text.toHtmlEscaped() + "</p>";
}

HostWidget::HostWidget(View root, QWidget* parent) : QWidget(parent) {
    installAccessibility();
    setMouseTracking(true);
    // A click leaves it to the tree who has the keyboard.
    setFocusPolicy(Qt::TabFocus);
    setAttribute(Qt::WA_OpaquePaintEvent);
    clock_.start();
    tree_ = ViewTree::make(std::move(root), {double(width()), double(height())});
    tree_->window.widget = this;
    tree_->window.repaint = [this](auto& changed) { repaintChanged(changed); };
    tree_->window.setCursor = [this](Cursor cursor) { setCursor(shapeOf(cursor)); };
    tree_->window.showHelp = [this](const std::string& text, Rect) {
        QString help = helpTag(QString::fromStdString(text));
        // One that is up speaks of what the pointer has left.
        if (help != toolTip()) QToolTip::hideText();
        setToolTip(help);
    };
    tree_->window.updated = [this] { tellScreenReaders(*this); };
    QObject::connect(&wheelSteps_, &QTimer::timeout, this, [this] { turnWheel(); });
    frames_.setTimerType(Qt::PreciseTimer);
    QObject::connect(&frames_, &QTimer::timeout, this, [this] { showNextFrame(); });
}

HostWidget::~HostWidget() { tree_->window = {}; }

void HostWidget::setRoot(View root) { tree_->setRoot(std::move(root)); }

void HostWidget::changeEnvironment(const std::function<Environment(const Environment&)>& change) {
    tree_->setEnvironment(change(tree_->environment()));
}

static QSize rounded(Size size) { return {int(std::ceil(size.width)), int(std::ceil(size.height))}; }

QSize HostWidget::sizeHint() const { return rounded(tree_->idealSize()); }
QSize HostWidget::minimumSizeHint() const { return rounded(tree_->idealSize({0, 0})); }

void HostWidget::repaintChanged(const std::vector<Rect>& changed) {
    for (auto& rect : changed) {
        picture_.noteChange(rect);
        update(toQt(rect).toAlignedRect().adjusted(-1, -1, 1, 1));
    }
    double rate = std::max(tree_->drawing().framesPerSecond, liveRate());
    if (rate > 0)
        frames_.start(int(1000 / rate));
    else
        frames_.stop();
}

/// How often the moving layers are shown anew. What moves softly all the time does so in larger steps where there are
/// many pixels, so that it never keeps the processor busy; short quick changes stay smooth.
double HostWidget::liveRate() const {
    constexpr double pixelsPerSecond = 33e6, quick = 30;
    double rate = 0, scale = devicePixelRatioF();
    for (auto& layer : tree_->drawing().live) {
        double pixels = layer.bounds.width * layer.bounds.height * scale * scale;
        bool isQuick = layer.framesPerSecond >= quick;
        double most = isQuick ? infinity : pixelsPerSecond / std::max(pixels, 1.0);
        rate = std::max(rate, std::min(layer.framesPerSecond, most));
    }
    return rate;
}

void HostWidget::showNextFrame() {
    if (!isVisible()) return;
    double now = double(clock_.nsecsElapsed()) / 1e9;
    tree_->advance(now);
    constexpr double lateness = 0.005;
    if (double rate = liveRate(); rate > 0 && now - liveTime_ >= 1 / rate - lateness) {
        liveTime_ = now;
        for (auto& layer : tree_->drawing().live)
            update(toQt(layer.bounds).toAlignedRect());
    }
    if (tree_->drawing().framesPerSecond == 0) repaintChanged({});
}

void HostWidget::paintEvent(QPaintEvent* event) {
    picture_.resize(size(), devicePixelRatioF());
    auto* surface = dynamic_cast<QImage*>(backingStore()->paintDevice());
    if (!surface) return;
    // The same pixels, counted one by one.
    QImage pixels(surface->bits(), surface->width(), surface->height(), surface->bytesPerLine(), surface->format());
    QPoint origin = mapTo(window(), QPoint());
    paintInOneThread([&] { picture_.paint(pixels, origin, event->region(), *tree_, liveTime_); });
}

void HostWidget::resizeEvent(QResizeEvent*) {
    // At once: a window that is being resized must not show the old layout in the new size.
    tree_->resize({double(width()), double(height())});
    tree_->update();
    picture_.noteChange(QRegion(rect()));
}

static PointerEvent pointerEvent(const QMouseEvent* event, int clicks) {
    Point at{event->position().x(), event->position().y()};
    return {.location = at, .windowLocation = at, .clicks = clicks, .modifiers = modifiersOf(event->modifiers())};
}

void HostWidget::mouseMoveEvent(QMouseEvent* event) {
    tree_->pointerMoved(fromQt(event->position()), modifiersOf(event->modifiers()));
}

namespace {

/// Clicks that follow each other quickly at one place of the screen.
struct ClickSeries {
    QPointer<HostWidget> window;
    QPointF at;
    QElapsedTimer last;
    int count = 0;

    void add(HostWidget* host, const QMouseEvent& event) {
        constexpr double reach = 5;
        bool isNext = last.isValid() && last.elapsed() < QGuiApplication::styleHints()->mouseDoubleClickInterval() &&
                      (event.globalPosition() - at).manhattanLength() < reach;
        count = isNext ? count + 1 : 1;
        if (!isNext) window = host;
        at = event.globalPosition();
        last.start();
    }
} clicks;

} // namespace

void HostWidget::press(QMouseEvent* event) {
    if (event->button() == Qt::RightButton) {
        tree_->contextMenu(pointerEvent(event, 1));
        return;
    }
    if (event->button() != Qt::LeftButton) return event->ignore();
    clicks.add(this, *event);
    // The first click opened this window under the pointer.
    if (clicks.window != this) return;
    // A text field keeps the keyboard until the tree gives it to something else.
    if (!isAncestorOf(QApplication::focusWidget())) setFocus(Qt::MouseFocusReason);
    if (!tree_->pointerPressed(pointerEvent(event, clicks.count))) event->ignore();
}

void HostWidget::mousePressEvent(QMouseEvent* event) { press(event); }
void HostWidget::mouseDoubleClickEvent(QMouseEvent* event) { press(event); }

void HostWidget::mouseReleaseEvent(QMouseEvent* event) {
    // What is done may close this window.
    auto tree = tree_;
    if (event->button() == Qt::LeftButton) tree->pointerReleased(pointerEvent(event, clicks.count));
}

void HostWidget::wheelEvent(QWheelEvent* event) {
    wheelAt_ = fromQt(event->position());
    event->accept();
    if (!event->pixelDelta().isNull()) {
        tree_->scrolled(wheelAt_, {-double(event->pixelDelta().x()), -double(event->pixelDelta().y())});
        return;
    }
    constexpr double pointsPerNotch = 60, unitsPerNotch = 120;
    QPointF turned = QPointF(event->angleDelta()) / unitsPerNotch * pointsPerNotch;
    wheel_ = wheel_ - fromQt(turned);
    if (!wheelSteps_.isActive()) {
        wheelSteps_.start(16);
        turnWheel();
    }
}

/// A notch of the wheel glides instead of jumping.
void HostWidget::turnWheel() {
    auto share = [](double left) {
        return std::abs(left) < 1 ? left : std::copysign(std::max(1.0, std::abs(left) * 0.3), left);
    };
    Point part{share(wheel_.x), share(wheel_.y)};
    wheel_ = wheel_ - part;
    bool hasMoved = tree_->scrolled(wheelAt_, part);
    if (!hasMoved || wheel_ == Point{}) {
        wheel_ = {};
        wheelSteps_.stop();
    }
}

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
                                                  {Qt::Key_PageDown, Key::pageDown},
                                                  {Qt::Key_Menu, Key::menu}};
    Modifiers held = modifiersOf(event->modifiers());
    std::string text = event->text().toStdString();
    for (auto& [code, key] : special)
        if (event->key() == code) return {KeyChord(key, held), text};
    if (event->key() == Qt::Key_F10 && held == Modifiers{.shift = true}) return {KeyChord(Key::menu), text};
    if (event->key() >= 0x1000000) return {KeyChord(U'\0', held), text};
    char32_t character = QChar::toLower(char32_t(event->key()));
    // Of a sign such as "?" the Shift key is a part already.
    if (!QChar::isLetter(character)) held.shift = false;
    return {KeyChord(character, held), text};
}

namespace {

/// How a key follows the one before, in any window, by the window system's clock in milliseconds.
struct KeySeries {
    int key = 0;
    quint64 pressed = 0, released = 0;

    /// Whether it is held down. Qt doesn't say so of the first repetition, which is released and pressed in one moment.
    bool isHeld(const QKeyEvent& event) const {
        constexpr quint64 moment = 10;
        return event.isAutoRepeat() || (event.key() == key && released && event.timestamp() - released < moment);
    }
    /// Answers whether the same key was pressed just before.
    bool add(const QKeyEvent& event) {
        const quint64 before = std::exchange(pressed, event.timestamp());
        const bool isSame = std::exchange(key, event.key()) == event.key();
        return isSame && before &&
               pressed - before < quint64(QGuiApplication::styleHints()->mouseDoubleClickInterval());
    }
} keys;

} // namespace

void HostWidget::keyPressEvent(QKeyEvent* event) {
    // A held key moves on and types, but presses nothing twice: the first press may have opened a question.
    constexpr int pressing[] = {Qt::Key_Return, Qt::Key_Enter, Qt::Key_Space, Qt::Key_Escape};
    if (keys.isHeld(*event) && std::ranges::count(pressing, event->key()) > 0) return;
    const bool isQuickAgain = keys.add(*event);
    auto key = keyEvent(event);
    if (!tree_->keyPressed(key, isQuickAgain && key.chord.key == Key::returnKey) && !(otherKeys && otherKeys(key)))
        QWidget::keyPressEvent(event);
}

void HostWidget::keyReleaseEvent(QKeyEvent* event) {
    keys.released = event->timestamp();
    QWidget::keyReleaseEvent(event);
}

bool HostWidget::focusNextPrevChild(bool) { return false; }

void HostWidget::focusInEvent(QFocusEvent* event) {
    QWidget::focusInEvent(event);
    // The window system speaks of the whole widget now.
    MainQueue::post([widget = QPointer(this)] {
        if (widget) tellScreenReaders(*widget, true);
    });
}

void HostWidget::leaveEvent(QEvent*) { tree_->pointerLeft(); }

void HostWidget::changeEvent(QEvent* event) {
    if (event->type() == QEvent::ActivationChange) setEnvironment(env::isWindowActive, isActiveWindow());
    QWidget::changeEvent(event);
}

} // namespace mac
