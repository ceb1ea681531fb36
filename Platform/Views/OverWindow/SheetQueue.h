#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "Environment.h"
#include "View.h"

namespace mac {

/// The sheets over one window, or over another sheet. Views ask for theirs with `.sheet(…)`; one is up at a time and
/// the next waits until it has gone. While one is up, nothing behind it can be reached.
///
/// The view that presents a sheet gives it its environment. When that view goes, its sheet goes too, and nobody takes
/// that for an answer: the value stays as it is, and the sheet is back with the view.
class SheetQueue : public std::enable_shared_from_this<SheetQueue> {
public:
    /// A view's wish for a sheet. It lives as long as the view's place.
    struct Request {
        std::uint64_t identity = 0;
        bool isWanted = false;
        View content;
        Environment environment;
        std::function<void()> onDismiss;
        std::weak_ptr<SheetQueue> queue;
        ~Request();
    };
    enum class Phase { none, entering, up, leaving };

    /// To be called whenever a request was described anew.
    void update(const std::shared_ptr<Request>& request);

    bool isUp() const { return phase_ == Phase::entering || phase_ == Phase::up; }
    Phase phase() const { return phase_; }
    const View& content() const { return content_; }
    const Environment& environment() const { return environment_; }
    /// Counts the sheets that were shown: each is a new one, though the same view asked for it.
    std::uint64_t number() const { return number_; }

    /// Redraws the sheet.
    std::function<void()> changed;

private:
    void show(const Request& request);
    void leave();
    void showNext();
    /// Goes on in that phase a little later, unless something else happened meanwhile.
    void continueAfter(double seconds, std::function<void()> next);
    void redraw() const {
        if (changed) changed();
    }

    std::vector<std::weak_ptr<Request>> waiting_;
    Phase phase_ = Phase::none;
    int steps_ = 0;

    std::uint64_t identity_ = 0, number_ = 0;
    View content_;
    Environment environment_;
    std::function<void()> onDismiss_;
};

/// A view with room for sheets over it.
View withSheets(View content, std::shared_ptr<SheetQueue> queue);

} // namespace mac
