/*
 * Shows a card with rows for the home folder, the Applications folder and Full Disk Access. When
 * its body is built it reads the states from the store and turns them into titles, detail texts
 * and buttons, and the buttons call back into the store. The panel keeps no state of its own.
 */
#include "AccessPanel.h"

#include <CommonUI/ModuleCard.h>
#include <Text/Localized.h>

#include <string>

namespace norvale {

namespace {

// The mark, the spoken label and the presence of the buttons all follow from `isGranted`, so a
// caller can pass the actions even when the access is granted.
struct AccessRow {
    bool isGranted;
    std::string title, detail;
    /// The buttons that give the access. Granted access has none.
    std::vector<View> actions;

    View body(Context&) const {
        View mark = isGranted ? View(Symbol("checkmark.circle.fill")).foreground(Color::green)
                              : View(Symbol("exclamationmark.circle.fill")).foreground(Color::orange);
        // The title's label also speaks the state, such as "Home folder, Off", which is otherwise
        // shown only by the shape and colour of the mark.
        View texts = VStack{
            {.alignment = HorizontalAlignment::leading, .spacing = 6},
            Text(title)
                .font(Font::body.weighing(Weight::semibold))
                .accessibilityLabel(title + ", " + localized(isGranted ? "On" : "Off")),
            Text(detail).foreground(Color::secondary).fixedSize(false, true),
            when(!isGranted, [&] { return HStack(actions); }),
        };
        return HStack{{.alignment = VerticalAlignment::top, .spacing = 10}, mark.font(Font::title3), texts}
            .accessibility({.ownsControls = true});
    }
};

// Tells all three states apart, whereas the row's mark shows denied and unknown alike.
std::string fullDiskAccessDetail(const AccessStore& access) {
    switch (access.fullDiskAccess()) {
    case FullDiskAccessState::granted:
        return localized("The Trash, Mail attachments and other apps’ caches can be cleaned too.");
    case FullDiskAccessState::denied:
        return localized("Recommended. Lets Norvale also clean the Trash, Mail attachments and other apps’ caches. "
                         "Turn on Norvale in the list, or drag it into the list. Quit and reopen if the status "
                         "doesn't change.");
    case FullDiskAccessState::unknown: break;
    }
    // Only an unknown state gets here. While the home grant is missing, the text points the user
    // to that step first.
    return access.homeAccess() == HomeAccessState::missing ? localized("Grant access to your Home folder first.")
                                                           : localized("Could not be checked.");
}

} // namespace

View AccessPanel::body(Context&) const {
    // Takes English texts and localizes them here; the state picks one of the two details. Access
    // that isn't required gives an empty view instead of a row.
    auto folderRow = [](HomeAccessState state, const char* title, const char* granted, const char* missing,
                        std::function<void()> grant) {
        if (state == HomeAccessState::notRequired) return View();
        bool isGranted = state == HomeAccessState::granted;
        return View(AccessRow{isGranted,
                              localized(title),
                              localized(isGranted ? granted : missing),
                              {Button(localized("Grant Access…"), std::move(grant))}});
    };
    // The buttons' actions run after this call has returned, so they hold the store itself and not
    // `this`, on whose lifetime they would otherwise depend.
    auto& store = access;
    return VStack{
        {.alignment = HorizontalAlignment::leading, .spacing = 14},
        Text(localized("Access")).font(Font::headline),
        folderRow(access.homeAccess(), "Home folder", "Norvale can look for junk in your Home folder.",
                  "Needed to find caches, logs and other junk in your Home folder.",
                  [&store] { store.grantHomeAccess(); }),
        folderRow(access.applicationsAccess(), "Applications folder",
                  "Norvale can move apps you uninstall to the Trash.",
                  "Needed to move apps you uninstall from the Applications folder to the Trash.",
                  [&store] { store.grantApplicationsAccess(); }),
        AccessRow{access.fullDiskAccess() == FullDiskAccessState::granted,
                  localized("Full Disk Access"),
                  fullDiskAccessDetail(access),
                  {Button(localized("Open System Settings"), [&store] { store.openFullDiskAccessSettings(); }),
                   Button(localized("Show App in Finder"), [&store] { store.revealAppInFinder(); })}},
    }
        .modifier(ModuleCard{})
        .frame({.maxWidth = 620});
}

} // namespace norvale
