#pragma once

// For controls of the window system, such as text fields. Only source files include it.
#include <functional>
#include <memory>

#include <QImage>
#include <QWidget>

#include "Context.h"
#include "Element.h"

namespace mac {

/// A control of the window system that brings its behaviour only. Its look is taken as a picture and drawn with the
/// views around it, so that it scrolls, fades and lies behind sheets as they do; pointer and keys reach it through the
/// tree. Remembered at its place.
class NativeControl : public std::enable_shared_from_this<NativeControl> {
public:
    NativeControl() : pointer(std::make_shared<PointerTarget>()), focus(std::make_shared<FocusTarget>()) {}
    ~NativeControl();

    /// Once, before anything else.
    template <class Widget>
    void adopt(Context& context, std::unique_ptr<Widget> widget) {
        widget->wantsPainting = [weak = weak_from_this()] {
            if (auto control = weak.lock()) control->wantsPainting();
        };
        take(context, std::move(widget));
    }
    QWidget* widget() const { return widget_.get(); }
    bool hasKeyboard() const;
    /// The window hands them to whoever has the keyboard now.
    void leaveKeysToWindow();
    void setEnabled(bool isEnabled);

    /// Sends a key to a control that isn't in a window, or to one whose window has the keyboard for it.
    bool send(const KeyEvent& event);
    /// Puts it there and takes its picture. `margin` is what the widget keeps free at its left and right.
    void draw(Canvas& canvas, const Element& element, double margin);
    /// Its picture may have changed by itself, as with a blinking cursor.
    void wantsPainting();

    std::shared_ptr<PointerTarget> pointer;
    std::shared_ptr<FocusTarget> focus;
    /// Corrects its picture.
    std::function<void(QImage&)> retouch;
    static inline bool isTakingPicture = false;

private:
    void take(Context& context, std::unique_ptr<QWidget> widget);
    QImage picture(double scale) const;
    void press(const PointerEvent& event);
    void sendPointer(int type, Point at, const Modifiers& modifiers);

    std::unique_ptr<QWidget> widget_;
    std::weak_ptr<ViewTree> tree_;
    QImage drawn_;
    double margin_ = 0;
    bool isChecking_ = false;
};

/// A widget that draws nothing on the screen by itself and tells when it wants to.
template <class Widget>
class Quiet : public Widget {
public:
    using Widget::Widget;
    std::function<void()> wantsPainting;

protected:
    void paintEvent(QPaintEvent* event) override {
        if (NativeControl::isTakingPicture)
            Widget::paintEvent(event);
        else if (wantsPainting)
            wantsPainting();
    }
    bool focusNextPrevChild(bool) override { return false; }
};

/// Draws the control, and answers for it.
class NativeElement : public Element {
public:
    NativeElement(std::shared_ptr<NativeControl> control, Accessibility words) :
        control_(std::move(control)), words_(std::move(words)) {}

    bool isHit(Point at) const override { return bounds().contains(at); }
    std::shared_ptr<PointerTarget> pointerTarget() const override { return control_->pointer; }
    std::shared_ptr<FocusTarget> focusTarget() const override { return control_->focus; }
    const Accessibility* accessibility() const override { return &words_; }
    QWidget* widget() const override { return control_->widget(); }

protected:
    void paint(Canvas& canvas) const override { control_->draw(canvas, *this, margin); }
    double margin = 0;

    std::shared_ptr<NativeControl> control_;
    Accessibility words_;
};

} // namespace mac
