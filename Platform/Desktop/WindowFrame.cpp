#include "WindowFrame.h"

#include <algorithm>
#include <sstream>

#include <QApplication>
#include <QCloseEvent>
#include <QMouseEvent>
#include <QPainterPath>
#include <QScreen>
#include <QWindow>

#include <Services/Settings.h>
#include <Services/Workspace.h>
#include <Views/SheetQueue.h>
#include <Views/ViewTree.h>
#include <Views/Views.h>
#include <Views/WindowLayers.h>

#include "Application.h"
#include "TitleBarView.h"

namespace mac {

static constexpr double cornerRadius = 10;

std::vector<Window::Frame*>& Window::Frame::all() {
    static std::vector<Frame*> frames;
    return frames;
}

Window::Frame* Window::Frame::active() {
    auto visible = std::ranges::find_if(all().rbegin(), all().rend(), &Frame::isVisible);
    return visible == all().rend() ? nullptr : *visible;
}

Window::Frame::Frame(View root, WindowOptions options) :
    options_(std::move(options)), root_(std::move(root)), host_(std::make_unique<HostWidget>(View(), this)) {
    setWindowFlags(Qt::Window | Qt::FramelessWindowHint);
    setWindowTitle(QString::fromStdString(options_.title));
    setFocusProxy(host_.get());
    host_->installEventFilter(this);
    host_->otherKeys = [](const KeyEvent& event) {
        auto& menu = Application::mainMenu();
        // A panel or an alert waits for its answer: the app behind it can't be used, nor go out of sight.
        return menu && !QApplication::activeModalWidget() && runMenuShortcut(menu(), event);
    };
    host_->tree().window.move = [this] {
        if (!isFullScreen()) hold_ = Hold{QCursor::pos(), {}};
    };
    // A new size can come two seconds before its scale. It runs until `savePlace`, which asks whether there is news.
    placeChanged_.setInterval(3000);
    QObject::connect(&placeChanged_, &QTimer::timeout, this, [this] { savePlace(); });
    screenChanged_.setSingleShot(true);
    screenChanged_.setInterval(300);
    QObject::connect(&screenChanged_, &QTimer::timeout, this, [this] { fitChangedScreen(); });
    screensSettle_.setSingleShot(true);
    screensSettle_.setInterval(3500); // so a place from just before isn't saved either
    for (auto change : {&QGuiApplication::screenAdded, &QGuiApplication::screenRemoved})
        QObject::connect(qApp, change, this, [this] {
            screensSettle_.start();
            // The window manager takes it to another screen, but not to its place there.
            if (!isMaximized() && !isFullScreen()) screenChanged_.start();
        });
    all().push_back(this);
    followAppearance();
    dress();
    create(); // only then does the window system tell which screen it is on
    QObject::connect(windowHandle(), &QWindow::screenChanged, this, [this] { followScreen(); });
    followScreen();
    if (options_.size)
        resize(int(options_.size->width), int(options_.size->height));
    else
        resize(host_->sizeHint());
    if (!options_.isResizable) setFixedSize(size());
}

Window::Frame::~Frame() {
    std::erase(all(), this);
    castShadows();
}

namespace {

/// The line around the window, and the shadows of those above it.
struct Surface {
    const Observed<std::vector<Rect>>& covered;

    View body(Context&) const {
        constexpr Color edge{RGBA{0, 0, 0, 0.2f}, RGBA{1, 1, 1, 0.18f}};
        View shadows = Drawing([areas = covered.get()](Canvas& canvas, Size) {
            LayerEffects shadow{.shadow = Color::black.opacity(0.4), .shadowRadius = 24, .shadowOffset = {0, 12}};
            for (const Rect& area : areas)
                canvas.layer(shadow,
                             [&] { canvas.fill(ShapePath::roundedRect(area.inset(2), cornerRadius), Color::black); });
        });
        return RoundedRectangle(cornerRadius)
            .strokeBorder(edge)
            .background(covered->empty() ? View() : shadows)
            .hitTesting(false)
            .accessibilityHidden();
    }
};

} // namespace

void Window::Frame::dress() {
    bool isTransparent = options_.titleBar == TitleBar::transparent, isBare = options_.titleBar == TitleBar::none;
    TitleBarView bar{.title = options_.title,
                     .hasMenus = options_.hasMainMenu,
                     .hasBackground = !isTransparent,
                     .isResizable = options_.isResizable,
                     .canMinimize = !options_.isPanel,
                     .close = [this] { close(); },
                     .minimize = [this] { minimize(); },
                     .zoom = [this] { zoom(); }};
    View content = isBare          ? root_
                   : isTransparent ? root_.environment(env::titleBarHeight, TitleBarView::height)
                                   : root_.padding({.top = TitleBarView::height});
    View top = isBare ? View() : View(bar);
    host_->tree().layers().chrome = ZStack{Alignment::top, top, Surface{covered_}}.frame(
        {.maxWidth = infinity, .maxHeight = infinity, .alignment = Alignment::top});
    host_->setRoot(content);
}

void Window::Frame::setRoot(View root) {
    root_ = std::move(root);
    dress();
}

void Window::Frame::setTitle(const std::string& title) {
    options_.title = title;
    setWindowTitle(QString::fromStdString(title));
    dress();
}

void Window::Frame::followAppearance() {
    host_->changeEnvironment([](const Environment& outer) {
        return outer.with(env::colorScheme, Application::colorScheme())
            .with(env::reduceMotion, Application::reducesMotion())
            .with(env::openURL, std::function([](const std::string& url) { Workspace::shared().openURL(url); }));
    });
}

bool Window::Frame::hasSheet() const { return host_->tree().layers().sheets->isUp(); }

void Window::Frame::bringToFront() {
    placeFirst();
    setWindowState(windowState() & ~Qt::WindowMinimized);
    show();
    raise();
    activateWindow();
    if (!host_->isAncestorOf(focusWidget())) host_->setFocus();
}

// Afterwards the window has no place of its own to save.

void Window::Frame::minimize() {
    savePlace();
    showMinimized();
}

void Window::Frame::zoom() {
    savePlace();
    isMaximized() || isFullScreen() ? showNormal() : showMaximized();
}

void Window::Frame::toggleFullScreen() {
    savePlace();
    isFullScreen() ? showNormal() : showFullScreen();
}

// Closing

void Window::Frame::refuse() {
    QApplication::beep();
    bringToFront();
}

void Window::Frame::closeEvent(QCloseEvent* event) {
    event->ignore();
    if (hasSheet()) return refuse();
    if (options_.shouldClose && !options_.shouldClose()) return;
    savePlace();
    event->accept();
    hide();
    // Opened again, a maximized window would take this size for its own.
    if (const Qt::WindowStates state = windowState(); isMaximized() || isFullScreen()) {
        const QRect own = normalGeometry();
        setWindowState(Qt::WindowNoState);
        setGeometry(own);
        setWindowState(state);
    }
    if (auto closed = options_.closed) closed();
    bool isLast =
        std::ranges::none_of(all(), [](Frame* frame) { return frame->isVisible() && !frame->options_.isPanel; });
    // Without its menu bar the app could hardly be used, nor its window be found again.
    if (options_.hasMainMenu || (isLast && !options_.isPanel)) Application::lastWindowClosed();
}

// Place

/// The screen without the desktop's panels. Some window managers name only half of that on a scaled desktop.
static QRect freeRoom(const QScreen& screen) {
    constexpr double believable = 0.7;
    const QRect room = screen.availableGeometry(), whole = screen.geometry();
    return room.height() < believable * whole.height() ? whole : room;
}

/// How far a window may reach. Beside a screen of a larger scale, GNOME names only a part of the others; and it takes a
/// window that is as large as its screen for one in full screen.
static QRect possibleRoom(const QScreen& screen) {
    const QRect room = freeRoom(screen);
    if (QGuiApplication::screens().size() == 1) return room;
    return {room.topLeft(), room.size() * screen.devicePixelRatio() - QSize(0, 1)};
}

void Window::Frame::followScreen() {
    const auto limitMinimumSize = [this] {
        if (!options_.minimumSize) return;
        const QSize minimum(int(options_.minimumSize->width), int(options_.minimumSize->height));
        setMinimumSize(minimum.boundedTo(freeRoom(*screen()).size()));
    };
    QObject::disconnect(roomChanged_);
    // KDE tells of a new scale in no other way.
    roomChanged_ = QObject::connect(screen(), &QScreen::availableGeometryChanged, this, [this, limitMinimumSize] {
        limitMinimumSize();
        screenChanged_.start();
    });
    limitMinimumSize();
}

void Window::Frame::fitChangedScreen() {
    screensSettle_.start();
    needsPlace_ = isMaximized() || isFullScreen(); // until it leaves that
    // GNOME passes on no size that has as many points as the last one: there must be another in between.
    if (const Qt::WindowStates state = windowState(); needsPlace_ && windowHandle()->size() != size()) {
        setWindowState(state & ~(Qt::WindowMaximized | Qt::WindowFullScreen));
        setWindowState(state);
    }
    if (needsPlace_) return;
    if (!options_.isResizable) {
        isPointLarger_ = !isPointLarger_;
        return setFixedSize(maximumSize() + (isPointLarger_ ? 1 : -1) * QSize(1, 1));
    }
    const auto place = ownPlace();
    const QSize own = place ? place->size() : size();
    resize(own + QSize(1, 1));
    resize(own);
    if (place) windowHandle()->setPosition(place->topLeft()); // `move` compares with numbers of the old scale
}

static std::string placeKey(const WindowOptions& options) { return "NSWindow Frame " + options.autosaveName; }

void Window::Frame::placeFirst() {
    if (std::exchange(wasPlaced_, true)) return;
    if (!options_.autosaveName.empty()) place_ = Settings::standard().text(placeKey(options_)).value_or("");
    // Older versions of Xwayland number the screens anew at each login.
    place_ = place_.substr(0, place_.find("XWAYLAND"));
    if (const auto place = ownPlace()) return setGeometry(*place);
    QRect room = freeRoom(*screen());
    resize(size().boundedTo(room.size()));
    move(room.center() - rect().center());
    // A window of the same size would hide the one below it.
    const auto hidesAnother = [this](Frame* other) {
        return other != this && other->isVisible() && other->pos() == pos();
    };
    while (std::ranges::any_of(all(), hidesAnother))
        move(pos() + QPoint(26, 26));
}

void Window::Frame::placeOver(const Frame& other) {
    constexpr double fromTop = 0.35;
    wasPlaced_ = true;
    QRect behind = other.geometry(), room = freeRoom(*screen());
    QPoint corner(behind.center().x() - width() / 2, behind.y() + int((behind.height() - height()) * fromTop));
    move(std::clamp(corner.x(), room.left(), std::max(room.left(), room.right() - width())),
         std::clamp(corner.y(), room.top(), std::max(room.top(), room.bottom() - height())));
}

std::optional<QRect> Window::Frame::ownPlace() const {
    std::istringstream saved(place_);
    int x = 0, y = 0, width = 0, height = 0, screenX = 0, screenY = 0;
    if (!(saved >> x >> y >> width >> height >> screenX >> screenY)) return {};
    std::string name;
    std::getline(saved >> std::ws, name);
    QPoint corner(x, y);
    const QScreen* on = QGuiApplication::screenAt(corner);
    QRegion inSight;
    for (const QScreen* each : QGuiApplication::screens()) {
        inSight += possibleRoom(*each);
        if (each->name().toStdString() != name) continue;
        on = each;
        corner += each->geometry().topLeft() - QPoint(screenX, screenY);
    }
    const QRect room = possibleRoom(on ? *on : *screen());
    QRect place(corner, QSize(width, height).expandedTo(minimumSize()).boundedTo(room.size()));
    if (QRegion(place).subtracted(inSight).isEmpty()) return place; // also across two screens
    place.moveTo(std::clamp(place.x(), room.left(), std::max(room.left(), room.right() + 1 - place.width())),
                 std::clamp(place.y(), room.top(), std::max(room.top(), room.bottom() + 1 - place.height())));
    return place;
}

void Window::Frame::savePlace() {
    const bool isNew = placeChanged_.isActive() && !screenChanged_.isActive() && !screensSettle_.isActive();
    placeChanged_.stop();
    if (!isNew || !isVisible() || isMaximized() || isFullScreen() || isMinimized()) return;
    const QRect now = windowHandle()->geometry();
    const bool hasScreen = !place_.ends_with(' '); // one from an older version, or an older Xwayland, has none
    if (hasScreen && now == ownPlace()) return;    // its own size may be larger than this screen
    const QPoint corner = screen()->geometry().topLeft();
    std::ostringstream place;
    for (int number : {now.x(), now.y(), now.width(), now.height(), corner.x(), corner.y()})
        place << number << ' ';
    place << screen()->name().toStdString();
    place_ = place.str();
    if (!options_.autosaveName.empty()) Settings::standard().setText(placeKey(options_), place_);
}

void Window::Frame::castShadows() {
    auto& frames = all();
    for (std::size_t i = 0; i < frames.size(); ++i) {
        std::vector<Rect> above;
        for (std::size_t j = i + 1; j < frames.size(); ++j) {
            QRect area = frames[j]->geometry().translated(-frames[i]->pos());
            bool casts = frames[j]->isVisible() && !frames[j]->isMinimized() && !frames[j]->isMaximized();
            if (casts && area.intersects(frames[i]->rect()))
                above.push_back({double(area.x()), double(area.y()), double(area.width()), double(area.height())});
        }
        frames[i]->covered_ = std::move(above);
    }
}

void Window::Frame::showEvent(QShowEvent*) { castShadows(); }
void Window::Frame::hideEvent(QHideEvent*) { castShadows(); }

void Window::Frame::moveEvent(QMoveEvent*) {
    castShadows();
    if (wasPlaced_ && !screensSettle_.isActive()) placeChanged_.start();
}

void Window::Frame::resizeEvent(QResizeEvent*) {
    host_->setGeometry(rect());
    castShadows();
    if (wasPlaced_ && !screensSettle_.isActive()) placeChanged_.start();
    if (isMaximized() || isFullScreen()) return clearMask();
    QPainterPath outline;
    outline.addRoundedRect(rect(), cornerRadius, cornerRadius);
    setMask(QRegion(outline.toFillPolygon().toPolygon()));
}

void Window::Frame::changeEvent(QEvent* event) {
    if (event->type() == QEvent::ActivationChange) {
        if (isActiveWindow()) {
            std::erase(all(), this);
            all().push_back(this);
            castShadows();
            Application::setActive(!options_.isOfOtherApp);
        }
        host_->setEnvironment(env::isWindowActive, isActiveWindow());
    }
    if (event->type() == QEvent::WindowStateChange && needsPlace_ && !isMaximized() && !isFullScreen())
        screenChanged_.start();
    QWidget::changeEvent(event);
}

// Moving and resizing, as there is no frame around the content that would do it

static Qt::Edges edgesWithin(double reach, const QPointF& at, const QSize& window) {
    Qt::Edges edges;
    edges.setFlag(Qt::LeftEdge, at.x() < reach);
    edges.setFlag(Qt::RightEdge, at.x() >= window.width() - reach);
    edges.setFlag(Qt::TopEdge, at.y() < reach);
    edges.setFlag(Qt::BottomEdge, at.y() >= window.height() - reach);
    return edges;
}

static bool isCorner(Qt::Edges edges) {
    return (edges & (Qt::LeftEdge | Qt::RightEdge)) && (edges & (Qt::TopEdge | Qt::BottomEdge));
}

Qt::Edges Window::Frame::edgesAt(const QPointF& at) const {
    constexpr double usual = 5, besideScrollBar = 2, alongCorner = 16;
    if (!options_.isResizable || isMaximized() || isFullScreen()) return {};
    const Qt::Edges edges = edgesWithin(usual, at, size());
    if (!edges) return {};
    // Little of the window is left where both edges are that near, as it is round there.
    if (const Qt::Edges corner = edgesWithin(alongCorner, at, size()); isCorner(corner)) return corner;
    const bool isOnScrollBar = std::ranges::any_of(host_->tree().hits({at.x(), at.y()}), [](const Element* element) {
        const auto target = element->pointerTarget();
        return target && target->drag;
    });
    return isOnScrollBar ? edgesWithin(besideScrollBar, at, size()) : edges;
}

static Qt::CursorShape cursorFor(Qt::Edges edges) {
    if (!isCorner(edges)) return edges & (Qt::LeftEdge | Qt::RightEdge) ? Qt::SizeHorCursor : Qt::SizeVerCursor;
    bool falls = edges == (Qt::LeftEdge | Qt::TopEdge) || edges == (Qt::RightEdge | Qt::BottomEdge);
    return falls ? Qt::SizeFDiagCursor : Qt::SizeBDiagCursor;
}

bool Window::Frame::press(QMouseEvent* event) {
    Qt::Edges edges = edgesAt(event->position());
    if (!edges || event->button() != Qt::LeftButton) return false;
    hold_ = Hold{event->globalPosition().toPoint(), edges};
    return true;
}

bool Window::Frame::drag(QMouseEvent* event) {
    if (!event->buttons()) {
        Qt::Edges edges = edgesAt(event->position());
        if (!edges) return false;
        host_->tree().pointerLeft();
        host_->setCursor(cursorFor(edges));
        return true;
    }
    if (!hold_) return false;
    // Not at once: the window manager would take over after a quick click and never learn of its end.
    if ((event->globalPosition().toPoint() - hold_->start).manhattanLength() < 4) return true;
    auto hold = *std::exchange(hold_, {});
    screensSettle_.stop(); // now it is the person who moves the window
    if (hold.edges)
        windowHandle()->startSystemResize(hold.edges);
    else
        windowHandle()->startSystemMove();
    // It keeps the release for itself.
    host_->tree().pointerReleased({.location = {-1, -1}});
    return true;
}

bool Window::Frame::eventFilter(QObject*, QEvent* event) {
    switch (event->type()) {
    case QEvent::MouseButtonPress: return press(static_cast<QMouseEvent*>(event));
    case QEvent::MouseMove: return drag(static_cast<QMouseEvent*>(event));
    case QEvent::MouseButtonRelease: hold_.reset(); return false;
    default: return false;
    }
}

} // namespace mac
