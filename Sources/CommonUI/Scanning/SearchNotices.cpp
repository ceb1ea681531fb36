/*
 * Tells the user what a search can't reach and offers the way out: access to the home folder, Full
 * Disk Access, or another folder. The notices above the results reuse the home callout together
 * with its access store and its closure for searching again, so both callouts act alike.
 */
#include "SearchNotices.h"

#include <Text/Localized.h>

#include "AccessCallouts.h"
#include "Callout.h"
#include "PillButtons.h"

namespace norvale {

View HomeAccessCallout::body(Context&) const {
    if (!places.needsHomeAccess()) return {};
    // The order in the button's action matters: access is asked for first, and the new search
    // starts only after that call has returned.
    return Callout{"folder.badge.questionmark", text, localized("Grant Access…"), Callout::ButtonKind::secondary,
                   [&store = access, then = searchAgain] {
                       store.grantHomeAccess();
                       then();
                   }};
}

View SearchNotices::body(Context&) const {
    const auto notice = home.access.protectedFoldersNotice(privacySkips);
    // Reads the notice without checking it, so it may only be called when there is one, as the
    // condition below ensures.
    const auto fullDisk = [&] { return FullDiskAccessCallout{*notice, home.access, {}, home.searchAgain}; };
    const Padding around{.horizontal = 16, .bottom = 16};
    // The callout makes the same check itself, but without it here the padding would be put round
    // an empty view.
    return Group{{
        when(home.places.needsHomeAccess(), [&] { return View(home).padding(around); }),
        when(notice.has_value(), [&] { return View(fullDisk()).padding(around); }),
    }};
}

// Takes all the room of the results. The button only opens the choice of a folder; what follows
// from it is up to ScanPlaces.
View SearchFailed::body(Context&) const {
    return ContentUnavailable(localized("Can't Search Here"), "exclamationmark.triangle", message,
                              Button(localized("Choose Folder…"), [&list = places] { list.chooseFolder(); })
                                  .buttonStyle(PillButtonStyle{}))
        .frame({.maxWidth = infinity, .maxHeight = infinity});
}

} // namespace norvale
