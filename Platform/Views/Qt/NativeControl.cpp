/*
 * Shows a Qt widget as a picture inside the view tree and passes input on to it. Taking over a
 * widget fills in the shared pointer and focus targets, whose callbacks turn the tree's pointer
 * events into Qt mouse events. Drawing moves the widget to its element, renders it into an image
 * and gives that to the canvas with a hash of its pixels. After input, or when the widget asks to
 * be painted, a posted check compares a new picture with the last drawn one and lays the tree out
 * again if they differ.
 */
#include "NativeControl.h"

#include <cmath>
#include <cstring>

#include <QApplication>
#include <QKeyEvent>
#include <QMouseEvent>
#include <QPainter>

#include <Tasks/MainQueue.h>

#include "Canvas.h"
#include "PainterTools.h"
#include "ViewTree.h"

namespace mac {

NativeControl::~NativeControl() {
    // Whoever still holds these must not reach what is gone.
    *pointer = {};
    *focus = {.takesFocus = false};
    if (!widget_) return;
    widget_->blockSignals(true);
    // Done while the widget still has the focus, since hiding it first would let Qt choose who
    // gets the keys.
    leaveKeysToWindow();
    widget_->hide();
    // It may be in the middle of an event.
    widget_.release()->deleteLater();
}

// The callbacks set here hold a bare this. The targets are shared and can outlive the control,
// which is why the destructor empties them.
void NativeControl::take(Context& context, std::unique_ptr<QWidget> widget) {
    widget_ = std::move(widget);
    tree_ = context.tree().weak_from_this();
    widget_->setFocusPolicy(Qt::ClickFocus);
    widget_->setAttribute(Qt::WA_NoSystemBackground);
    // The tree decides whom the pointer meets.
    widget_->setAttribute(Qt::WA_TransparentForMouseEvents);
    if (auto* host = context.tree().window.widget) {
        widget_->setParent(host);
        // Setting a parent hides a widget in Qt, so it has to be shown again.
        widget_->show();
    }
    pointer->cursor = Cursor::text;
    pointer->press = [this](const PointerEvent& event) { press(event); };
    pointer->release = [this](const PointerEvent& event, bool) {
        sendPointer(QEvent::MouseButtonRelease, event.location, event.modifiers);
    };
    pointer->drag = DragGesture{
        .changed = [this](const DragValue& drag) { sendPointer(QEvent::MouseMove, drag.location, drag.modifiers); },
        .ended =
            [this](const DragValue& drag) { sendPointer(QEvent::MouseButtonRelease, drag.location, drag.modifiers); },
        .minimumDistance = 1};
    // A widget outside a window isn't visible and doesn't ask for Qt's focus, so send() doesn't
    // turn its keys away.
    focus->takeFocus = [this] {
        if (widget_->isVisible()) widget_->setFocus();
    };
}

bool NativeControl::hasKeyboard() const {
    auto tree = tree_.lock();
    return tree && tree->focused() == focus.get();
}

void NativeControl::leaveKeysToWindow() {
    auto tree = tree_.lock();
    if (tree && tree->window.widget && widget_->hasFocus()) tree->window.widget->setFocus();
}

void NativeControl::setEnabled(bool isEnabled) {
    pointer->isEnabled = focus->isEnabled = focus->takesFocus = isEnabled;
    if (widget_->isEnabled() == isEnabled) return;
    // Qt would give the keys of a disabled one to nobody.
    if (!isEnabled) leaveKeysToWindow();
    widget_->setEnabled(isEnabled);
    // If the tree still counts this as focused, the widget gets back the keys it gave up when it
    // was disabled.
    if (isEnabled && hasKeyboard() && widget_->isVisible()) widget_->setFocus();
}

void NativeControl::press(const PointerEvent& event) {
    if (auto tree = tree_.lock()) tree->focus(focus);
    sendPointer(event.clicks == 2 ? QEvent::MouseButtonDblClick : QEvent::MouseButtonPress, event.location,
                event.modifiers);
}

void NativeControl::sendPointer(int type, Point at, const Modifiers& modifiers) {
    Qt::KeyboardModifiers held = modifiers.shift ? Qt::ShiftModifier : Qt::NoModifier;
    // The widget begins margin_ to the left of the element: with a margin of 4, a click at x = 10
    // is at 14 in the widget.
    QPointF local(at.x + margin_, at.y);
    bool isHeld = type != QEvent::MouseButtonRelease;
    QMouseEvent event(QEvent::Type(type), local, widget_->mapToGlobal(local),
                      type == QEvent::MouseMove ? Qt::NoButton : Qt::LeftButton, isHeld ? Qt::LeftButton : Qt::NoButton,
                      held);
    QApplication::sendEvent(widget_.get(), &event);
    wantsPainting();
}

bool NativeControl::send(const KeyEvent& event) {
    // The window system already offered it the key.
    if (widget_->hasFocus()) return false;
    static const std::pair<Key, int> codes[] = {{Key::deleteBackward, Qt::Key_Backspace},
                                                {Key::deleteForward, Qt::Key_Delete},
                                                {Key::left, Qt::Key_Left},
                                                {Key::right, Qt::Key_Right},
                                                {Key::home, Qt::Key_Home},
                                                {Key::end, Qt::Key_End},
                                                {Key::space, Qt::Key_Space}};
    // Qt's codes for letters are those of the capitals, so 'a' (97) becomes 65, Qt::Key_A. Keys in
    // the table replace this value.
    int code = int(std::toupper(int(event.chord.character)));
    for (auto& [key, known] : codes)
        if (event.chord.key == key) code = known;
    auto& held = event.chord.modifiers;
    Qt::KeyboardModifiers modifiers;
    modifiers.setFlag(Qt::ShiftModifier, held.shift);
    modifiers.setFlag(Qt::AltModifier, held.option);
    modifiers.setFlag(Qt::ControlModifier, held.command);
    QKeyEvent sent(QEvent::KeyPress, code, modifiers, QString::fromStdString(event.text));
    // A new event counts as accepted, so that is cleared first; the answer below then comes from
    // the widget.
    sent.ignore();
    // To it alone: what it doesn't use must not travel back up to the window.
    static_cast<QObject*>(widget_.get())->event(&sent);
    wantsPainting();
    return sent.isAccepted();
}

QImage NativeControl::picture(double scale) const {
    QSize size = widget_->size() * scale;
    if (size.isEmpty()) return {};
    QImage image(size, QImage::Format_ARGB32_Premultiplied);
    image.setDevicePixelRatio(scale);
    image.fill(Qt::transparent);
    // Quiet widgets paint only while this is set; otherwise they would ask for painting and leave
    // the image empty.
    isTakingPicture = true;
    widget_->render(&image, {}, {}, QWidget::DrawChildren);
    isTakingPicture = false;
    if (retouch) retouch(image);
    return image;
}

void NativeControl::wantsPainting() {
    // Requests that come before the posted check has run are covered by it.
    if (std::exchange(isChecking_, true)) return;
    // The window paints it again whenever the picture changes, which ends here because the next one is the same.
    MainQueue::post([weak = weak_from_this(), this] {
        // The control may be gone by now, so this is tested before any member is touched.
        if (weak.expired()) return;
        isChecking_ = false;
        auto tree = tree_.lock();
        // Taken at the scale of the last drawing, since a picture of another size would count as
        // changed.
        if (tree && !drawn_.isNull() && picture(drawn_.devicePixelRatio()) != drawn_) tree->layOutAgain();
    });
}

void NativeControl::draw(Canvas& canvas, const Element& element, double margin) {
    margin_ = margin;
    auto tree = tree_.lock();
    if (!tree) return;
    Point corner = element.toWindow({0, 0});
    Rect area = element.bounds();
    QRect place(int(std::round(corner.x - margin)), int(std::round(corner.y)), int(std::ceil(area.width + 2 * margin)),
                int(std::ceil(area.height)));
    if (widget_->geometry() != place) widget_->setGeometry(place);

    constexpr double scaleWithoutWindow = 2;
    drawn_ = picture(tree->window.widget ? tree->window.widget->devicePixelRatioF() : scaleWithoutWindow);
    if (drawn_.isNull()) return;
    Hash hash;
    hash.add(std::uint64_t(drawn_.width()));
    // Eight zero bytes are two transparent pixels and add nothing. The offset goes in with the
    // others, so that the same pixels at another place change the hash.
    for (qsizetype i = 0; i + 8 <= drawn_.sizeInBytes(); i += 8) {
        std::uint64_t bytes;
        std::memcpy(&bytes, drawn_.constBits() + i, 8);
        if (bytes) hash.add(bytes).add(std::uint64_t(i));
    }
    Rect shown{-margin, 0, area.width + 2 * margin, area.height};
    canvas.add(hash.value(), shown, [image = drawn_, margin](QPainter& painter) {
        // Pixel for pixel where the scale allows it, so that the text stays crisp.
        QTransform device = painter.deviceTransform();
        if (device.type() > QTransform::TxScale || device.m11() != image.devicePixelRatio())
            return painter.drawImage(QPointF(-margin, 0), image);
        // The corner is rounded in device pixels, say from 20.6 to 21, then mapped back because
        // drawImage expects the painter's own coordinates.
        QPointF at = device.map(QPointF(-margin, 0));
        QPointF snapped(std::round(at.x()), std::round(at.y()));
        painter.drawImage(device.inverted().map(snapped), image);
    });
}

} // namespace mac
