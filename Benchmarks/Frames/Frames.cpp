/*
 * Runs a view in an offscreen window, sends it input and records the longest busy stretch of each
 * action. An action resets the figures of the one application object, does its work and then turns
 * the event loop until things are quiet; the application notes when a stretch begins and ends.
 * Everything happens on the main thread, which the processor clock relies on. The application has
 * to exist before any widget does.
 */
#include "Frames.h"

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <optional>
#include <thread>

#include <QAbstractEventDispatcher>
#include <QApplication>
#include <QKeyEvent>

#include <Tasks/MainQueue.h>
#include <Views/HostWidget.h>
#include <Views/ViewTree.h>

namespace norvale {
namespace {

using Clock = std::chrono::steady_clock;

/// What the main thread has worked so far; other programs on the machine don't add to it.
std::chrono::nanoseconds worked() {
    // Reads the processor clock of the calling thread, so time spent asleep doesn't count either.
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return std::chrono::seconds(time.tv_sec) + std::chrono::nanoseconds(time.tv_nsec);
}

double milliseconds(std::chrono::nanoseconds time) { return std::chrono::duration<double, std::milli>(time).count(); }

/// Knows since when the program has been busy without drawing a frame.
class MeasuredProgram : public QApplication {
public:
    using QApplication::QApplication;

    // Qt delivers every event through here. The first one after a drawn frame starts a new
    // stretch, and an outermost update request ends it once it has been handled.
    bool notify(QObject* receiver, QEvent* event) override {
        if (!busySince) begin();
        // Events inside others, such as the painting of each widget, belong to those.
        ++depth_;
        bool isUsed = QApplication::notify(receiver, event);
        if (--depth_ == 0 && event->type() == QEvent::UpdateRequest) endFrame();
        return isUsed;
    }
    void begin() {
        busySince = Clock::now();
        workedBefore_ = worked();
    }
    void endFrame() {
        if (!busySince) return;
        // Emptying busySince makes a stretch count once and lets the next event start another. The
        // longest wait and the most work are kept apart, so they may come from different frames.
        longest = std::max(longest, Clock::now() - *std::exchange(busySince, {}));
        mostWork = std::max(mostWork, worked() - workedBefore_);
    }

    std::optional<Clock::time_point> busySince;
    std::chrono::nanoseconds longest{}, mostWork{};

private:
    int depth_ = 0;
    std::chrono::nanoseconds workedBefore_{};
};

MeasuredProgram& program() {
    static MeasuredProgram* made = [] {
        // Qt reads these variables when the application is constructed, so they must be set before
        // that.
        qputenv("QT_QPA_PLATFORM", "offscreen");
        qputenv("QT_SCALE_FACTOR", "2");
        // QApplication keeps a reference to the count and uses the arguments for as long as it
        // lives, so they are static.
        static int count = 1;
        static char name[] = "frames";
        static char* arguments[] = {name, nullptr};
        auto* application = new MeasuredProgram(count, arguments);
        mac::MainQueue::wakeWith([application] {
            // Queued, so that the main queue turns within the event loop and not inside the call
            // that woke it.
            QMetaObject::invokeMethod(application, [] { mac::MainQueue::turn(); }, Qt::QueuedConnection);
        });
        return application;
    }();
    return *made;
}

/// Until nothing has happened for a while; what moves all the time doesn't hold it up for ever.
void letItFinish() {
    // If the last event comes after 400 ms, this returns at about 550 ms; an endless animation is
    // left after 3 seconds.
    constexpr std::chrono::milliseconds quiet{150}, most{3000};
    const auto begin = Clock::now();
    for (auto last = begin; Clock::now() - last < quiet && Clock::now() - begin < most;) {
        if (QAbstractEventDispatcher::instance()->processEvents(QEventLoop::AllEvents)) last = Clock::now();
        // Ends stretches that led to no drawing as well, and keeps the short sleep below out of
        // the next one.
        program().endFrame();
        std::this_thread::sleep_for(std::chrono::microseconds(200));
    }
}

// Looks at a node before its children and takes the first match. The answer points into `nodes`,
// so it is good only as long as they are.
const mac::AccessibleNode* findIn(const std::vector<mac::AccessibleNode>& nodes, const std::string& name) {
    for (auto& node : nodes) {
        if (node.words.label == name || node.words.identifier == name) return &node;
        if (auto* inner = findIn(node.children, name)) return inner;
    }
    return nullptr;
}

} // namespace

struct Frames::Window {
    // The comma makes the application first, since a widget can't be constructed without one.
    explicit Window(mac::View root) : host((program(), std::move(root))) {}

    mac::Point place(const std::string& name) {
        const auto nodes = mac::accessibleNodes(host.tree().root());
        if (auto* node = findIn(nodes, name)) return node->frame.center();
        std::fprintf(stderr, "Nothing is named \"%s\"\n", name.c_str());
        // Differs from the 1 that report answers for a slow frame.
        std::exit(2);
    }

    mac::HostWidget host;
};

Frames::Frames(mac::View root, mac::Size size) {
    measure("open", [&] {
        window_ = std::make_unique<Window>(std::move(root));
        window_->host.resize(int(size.width), int(size.height));
        window_->host.show();
        window_->host.activateWindow();
    });
}

// Defined here, where Window is complete, as its unique_ptr needs.
Frames::~Frames() = default;

void Frames::measure(const std::string& what, const std::function<void()>& act) {
    auto& running = program();
    running.longest = running.mostWork = {};
    running.begin();
    act();
    letItFinish();
    // Neighbouring actions of the same name share a line with the worst of each figure, so the
    // seven letters of "holiday" become one. The same name after another action gets a new line.
    if (figures_.empty() || figures_.back().what != what) figures_.push_back({what});
    auto& figure = figures_.back();
    figure.wait = std::max(figure.wait, milliseconds(running.longest));
    figure.work = std::max(figure.work, milliseconds(running.mostWork));
}

void Frames::click(const std::string& name, int clicks) {
    // Found once and outside the timing; repeated clicks go to this place even if the content
    // moves.
    const mac::Point at = window_->place(name);
    auto& tree = window_->host.tree();
    for (int i = 1; i <= clicks; ++i)
        measure("click " + name, [&] {
            tree.pointerMoved(at);
            tree.pointerPressed({.location = at, .windowLocation = at, .clicks = i});
            tree.pointerReleased({.location = at, .windowLocation = at, .clicks = i});
        });
}

void Frames::point(const std::string& name, mac::Point away) {
    const mac::Point at = window_->place(name) + away;
    measure("point at " + name, [&] { window_->host.tree().pointerMoved(at); });
}

void Frames::key(const std::string& name, mac::KeyChord chord, int times) {
    for (int i = 0; i < times; ++i)
        measure("key " + name, [&] { window_->host.tree().keyPressed({chord}); });
}

void Frames::type(const std::string& text) {
    for (char letter : text)
        measure("type " + text, [&] {
            // Text fields are windows of their own.
            QWidget* field = QApplication::focusWidget();
            const QString typed(QChar::fromLatin1(letter));
            // Qt's key codes for letters are those of the capitals, so 'h' is sent as key H with
            // the text "h".
            QKeyEvent event(QEvent::KeyPress, typed.toUpper().at(0).unicode(), Qt::NoModifier, typed);
            QApplication::sendEvent(field ? field : &window_->host, &event);
        });
}

void Frames::scroll(const std::string& name, double distance) {
    const mac::Point at = window_->place(name);
    constexpr double step = 60;
    // Whole steps only: 3000 takes 50 of them, and 100 takes two, which is 120.
    for (double done = 0; done < std::abs(distance); done += step)
        measure("scroll", [&] { window_->host.tree().scrolled(at, {0, std::copysign(step, distance)}); });
}

void Frames::change(const std::string& name, const std::function<void()>& work) { measure(name, work); }

int Frames::report(double limit) const {
    bool isTooSlow = false;
    std::printf("%-40s %12s %12s\n", "", "longest wait", "most work");
    for (auto& [what, wait, work] : figures_) {
        std::printf("%-40s %9.1f ms %9.1f ms%s\n", what.c_str(), wait, work, wait > limit ? "  too long" : "");
        isTooSlow |= wait > limit;
    }
    return isTooSlow;
}

} // namespace norvale
