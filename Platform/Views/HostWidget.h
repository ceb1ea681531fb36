#pragma once

#include <memory>

#include <QElapsedTimer>
#include <QImage>
#include <QRegion>
#include <QTimer>
#include <QWidget>

#include "Accessibility.h"
#include "View.h"

namespace mac {

class ViewTree;

/// The widget that shows a view. What is drawn above something that moves by itself is kept as a picture, so that only
/// the moving part is painted anew.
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
    void leaveEvent(QEvent* event) override;
    void changeEvent(QEvent* event) override;
    bool focusNextPrevChild(bool isNext) override;

private:
    void repaintChanged(const std::vector<Rect>& changed);
    void refreshContent();
    void press(QMouseEvent* event);
    void showNextFrame();

    std::shared_ptr<ViewTree> tree_;
    QImage content_;
    QRegion outdated_;
    QTimer frames_;
    QElapsedTimer clock_, lastPress_;
    QPointF lastPressAt_;
    int clicks_ = 0;
};

} // namespace mac
