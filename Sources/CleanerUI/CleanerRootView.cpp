/*
 * Shows the one screen that fits the session's current phase and stretches it over the whole
 * section. Scanning and cleaning share a progress screen, while the other phases have views of
 * their own. Each gets the session by reference, so its buttons act on the same state that picked
 * the screen.
 */
#include "CleanerRootView.h"

#include "CleanerDoneView.h"
#include "CleanerFailedView.h"
#include "CleanerResultsView.h"
#include "CleanerReviewView.h"
#include "CleanerStartView.h"

#include <CommonUI/ModuleScanFlow.h>
#include <Text/Localized.h>

namespace norvale {
namespace {

View progress(CleanupSession& session) {
    const bool isScan = session.phase() == CleanupSession::Phase::scanning;
    // A scan passes no fraction, only the title of the group it has reached; a clean passes its
    // real progress.
    return ModuleScanProgress{
        .title = isScan ? localized("Scanning…") : localized("Cleaning…"),
        .detail = isScan ? localized(session.scanningGroup()) : localized("Removing selected items safely"),
        .progress = isScan ? std::nullopt : std::optional(session.cleanProgress()),
        .stopTitle = localized("Stop"),
        .onStop = [&session] { session.cancel(); },
    };
}

View screen(CleanupSession& session) {
    using enum CleanupSession::Phase;
    switch (session.phase()) {
    case idle: return CleanerStartView{session};
    case scanning:
    case cleaning: return progress(session);
    case results: return CleanerResultsView{session};
    case review: return CleanerReviewView{session};
    case done: return CleanerDoneView{session};
    case failed: return CleanerFailedView{session};
    }
    return {};
}

} // namespace

View CleanerRootView::body(Context&) const {
    // The phase is also the view's identity: scanning (1) and cleaning (4) count as two screens,
    // though progress() builds both.
    return screen(session).id(static_cast<int>(session.phase())).frame({.maxWidth = infinity, .maxHeight = infinity});
}

} // namespace norvale
