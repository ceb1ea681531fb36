#pragma once

#include <memory>

#include <QElapsedTimer>
#include <QTimer>
#include <QWidget>

#include "Accessibility.h"
#include "View.h"
#include "WindowPicture.h"

namespace mac {

class ViewTree;

/// The widget that shows a view.
class HostWidget : public QWidget {
public:
    explicit HostWidget(View root, QWidget* parent = nullptr);
    ~HostWidget() override;

    ViewTree& tree() const { return *tree_; }
    void setRoot(View root);
    /// Light or dark, reduced motion and the like, for everything inside.
    template <class T>
    void setEnvironment(const EnvironmentKey<T>& key, std::type_identity_t<T> value) {
        changeEnvironment([&](const Environment& outer) { return outer.with(key, std::move(value)); });
    }
    void changeEnvironment(const std::function<Environment(const Environment&)>& change);

    /// Gets the keys that nothing in the view wanted; answers whether it used them.
    std::function<bool(const KeyEvent&)> otherKeys;

    QSize sizeHint() const override;
    QSize minimumSizeHint() const override;

protected:
    void paintEvent(QPaintEvent* event) override;
    void resizeEvent(QResizeEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;
    void mouseDoubleClickEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;
    void wheelEvent(QWheelEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;
    void keyReleaseEvent(QKeyEvent* event) override;
    void focusInEvent(QFocusEvent* event) override;
    void leaveEvent(QEvent* event) override;
    void changeEvent(QEvent* event) override;
    bool focusNextPrevChild(bool isNext) override;

private:
    void repaintChanged(const std::vector<Rect>& changed);
    void press(QMouseEvent* event);
    void showNextFrame();
    double liveRate() const;
    void turnWheel();

    std::shared_ptr<ViewTree> tree_;
    WindowPicture picture_;
    /// The moment that all parts of the moving layers show.
    double liveTime_ = 0;
    QTimer frames_, wheelSteps_;
    /// What the wheel was turned by and the content has yet to follow.
    Point wheel_, wheelAt_;
    QElapsedTimer clock_;
};

} // namespace mac
