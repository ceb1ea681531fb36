/*
 * Asks the X11 clipboard manager to take over the copied text before the program ends, and waits
 * for its answer in a small event loop. A tiny window stands as the asker, a native filter ends
 * the loop when the reply to that window arrives, and a timer ends it otherwise. The loop must
 * run, since the manager fetches the text from this program meanwhile.
 */
#include "CopiedText.h"

#include <cstdlib>
#include <memory>
#include <string_view>

#include <QAbstractNativeEventFilter>
#include <QClipboard>
#include <QEventLoop>
#include <QGuiApplication>
#include <QTimer>

#include <xcb/xcb.h>

namespace mac {
namespace {

// Waits for the server's reply, which xcb allocates with malloc, hence `std::free`. Without a
// reply it gives `XCB_ATOM_NONE`.
xcb_atom_t atom(xcb_connection_t* screen, std::string_view name) {
    const auto question = xcb_intern_atom(screen, false, std::uint16_t(name.size()), name.data());
    const std::unique_ptr<xcb_intern_atom_reply_t, decltype(&std::free)> reply(
        xcb_intern_atom_reply(screen, question, nullptr), &std::free);
    return reply ? reply->atom : xcb_atom_t(XCB_ATOM_NONE);
}

xcb_window_t makeAsker(xcb_connection_t* screen) {
    const auto window = xcb_generate_id(screen);
    const auto* root = xcb_setup_roots_iterator(xcb_get_setup(screen)).data;
    xcb_create_window(screen, XCB_COPY_FROM_PARENT, window, root->root, 0, 0, 1, 1, 0, XCB_WINDOW_CLASS_INPUT_ONLY,
                      XCB_COPY_FROM_PARENT, 0, nullptr);
    return window;
}

/// Ends the loop when the answer to this window comes.
struct AnswerFilter : QAbstractNativeEventFilter {
    QEventLoop& loop;
    const xcb_window_t asker;

    AnswerFilter(QEventLoop& waiting, xcb_window_t window) : loop(waiting), asker(window) {}
    bool nativeEventFilter(const QByteArray&, void* message, qintptr*) override {
        const auto* event = static_cast<const xcb_selection_notify_event_t*>(message);
        // The top bit marks events sent by another client, as this reply is: 31 arrives as 159,
        // and masking with 0x7f gives 31 again. The type is tested first, because `requestor` has
        // meaning only in this kind of event.
        const bool isAnswer = (event->response_type & 0x7f) == XCB_SELECTION_NOTIFY && event->requestor == asker;
        if (isAnswer) loop.quit();
        return isAnswer;
    }
};

} // namespace

void leaveCopiedText() {
    const auto* x11 = qApp->nativeInterface<QNativeInterface::QX11Application>();
    // Nothing to do outside X11, or when another program owns the clipboard.
    if (!x11 || !QGuiApplication::clipboard()->ownsClipboard()) return;
    auto* screen = x11->connection();
    QEventLoop loop;
    AnswerFilter filter(loop, makeAsker(screen));
    qApp->installNativeEventFilter(&filter);
    // Where the desktop has no such service, the answer comes at once. Otherwise it first asks for the text, as any
    // program does that pastes.
    const auto saveAll = atom(screen, "SAVE_TARGETS");
    xcb_convert_selection(screen, filter.asker, atom(screen, "CLIPBOARD_MANAGER"), saveAll, saveAll, XCB_CURRENT_TIME);
    // xcb buffers requests; unflushed, this one might not leave before the wait.
    xcb_flush(screen);
    QTimer::singleShot(500, &loop, &QEventLoop::quit);
    loop.exec(QEventLoop::ExcludeUserInputEvents);
}

} // namespace mac
