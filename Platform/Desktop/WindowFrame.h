#pragma once

// The window as the window system knows it. Only source files here include it.
#include <vector>

#include <QTimer>
#include <QWidget>

#include <Views/HostWidget.h>

#include "Window.h"

namespace mac {

/// Draws its own title bar, so it also moves, resizes and rounds itself.
class Window::Frame : public QWidget {
public:
    Frame(View root, WindowOptions options);
    ~Frame() override;

    HostWidget& host() { return *host_; }
    void setRoot(View root);
    void setTitle(const std::string& title);
    void bringToFront();
    void minimize();
    void zoom();
    void toggleFullScreen();
    bool hasSheet() const;
    /// Light or dark, reduced motion.
    void followAppearance();
    void placeOver(const Frame& other);
    void savePlace();

    /// Those that exist, the one in use last.
    static std::vector<Frame*>& all();
    static Frame* active();

protected:
    void closeEvent(QCloseEvent* event) override;
    void resizeEvent(QResizeEvent* event) override;
    void moveEvent(QMoveEvent* event) override;
    void changeEvent(QEvent* event) override;
    void showEvent(QShowEvent* event) override;
    void hideEvent(QHideEvent* event) override;
    bool eventFilter(QObject* object, QEvent* event) override;

private:
    void dress();
    /// Without a compositor nobody else draws the shadows of windows over windows.
    static void castShadows();
    /// The smallest size is never larger than the free room of the screen that the window is on.
    void followScreen();
    /// A little after the screen's size or the desktop's scale has changed.
    void fitChangedScreen();
    void placeFirst();
    /// The last that the person chose, as far as the screens allow.
    std::optional<QRect> ownPlace() const;
    Qt::Edges edgesAt(const QPointF& at) const;
    bool press(QMouseEvent* event);
    bool drag(QMouseEvent* event);
    void refuse();

    WindowOptions options_;
    View root_;
    /// The windows over this one, in its coordinates.
    Observed<std::vector<Rect>> covered_;
    std::unique_ptr<HostWidget> host_;
    /// The pressed button that moves the window, or resizes it by these edges.
    struct Hold {
        QPoint start;
        Qt::Edges edges;
    };
    std::optional<Hold> hold_;
    std::string place_; ///< as it is saved: x, y, width, height, then the corner and the name of its screen
    QTimer placeChanged_, screenChanged_;
    QTimer screensSettle_; ///< until then it isn't the person who moves the window
    QMetaObject::Connection roomChanged_;
    bool wasPlaced_ = false;
    bool isPointLarger_ = false; ///< than it was made, as its size can't be changed; see fitChangedScreen
    bool needsPlace_ = false;    ///< its own one, once it is neither maximized nor full screen
};

} // namespace mac
