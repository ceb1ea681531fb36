/*
 * Lays out the result of a scan: the total, a grid of category cards, callouts for access that was
 * missing, and a disk bar. `body` reads the findings from the session without asking whether there
 * are some, so it may be drawn only after a scan has delivered them. A bar at the bottom leads to
 * cleaning, behind a confirmation. The disk figures do not come from the scan; they are fetched in
 * the background.
 */
#include "CleanerResultsView.h"

#include "CategoryCard.h"
#include "CleanBar.h"

#include <CommonUI/AccessCallouts.h>
#include <CommonUI/ByteText.h>
#include <CommonUI/Callout.h>
#include <CommonUI/DiskUsageBar.h>
#include <CommonUI/ModuleCard.h>
#include <CommonUI/ModuleHeader.h>
#include <CommonUI/Theme.h>
#include <CommonUI/ThemeFont.h>
#include <FileScanKit/VolumeUsage.h>
#include <Text/Localized.h>

namespace norvale {
namespace {

// The sum covers all found items, whether they are selected or not; the selected bytes go to
// `diskBar` instead.
View total(const CleanupSession& session, const ModulePalette& palette) {
    const CleanupFindings& findings = *session.findings();
    return VStack{
        {.spacing = 6},
        Text(ByteText::string(findings.freedBytes(findings.allItems())))
            .font(ThemeFont::display)
            .monospacedDigits()
            .foreground(palette.text),
        Text(localized("of junk found")).font(ThemeFont::headline).foreground(Theme::textSecondary),
    }
        .accessibility({.bringsNews = true});
}

// Serves for missing home access and missing Full Disk Access alike. Its action starts a scan,
// because the present findings lack the places that were skipped.
View fullDiskCallout(CleanupSession& session) {
    return FullDiskAccessCallout{localized("Some locations were skipped because they need Full Disk Access."),
                                 session.access, localized("Open System Settings"),
                                 [&session] { session.startScan(); }};
}

// Unlike `fullDiskCallout`, this one only asks for access and starts no scan; the text leaves that
// step to the user.
View sessionFolderCallout(CleanupSession& session) {
    return Callout{"folder.badge.questionmark",
                   localized("Archived Claude Code sessions need access to the folder where Claude Code keeps its "
                             "session files. Allow it once, then scan again."),
                   localized("Grant Access…"), Callout::ButtonKind::plain,
                   [&access = session.access] { access.grantClaudeTempAccess(); }};
}

// The session is asked first whether the helper has not started, as that case gets another callout
// in place of the offer to install it.
View helperCallout(CleanupSession& session) {
    if (session.isHelperNotStarted()) return HelperNotStartedCallout{.thenScanAgain = true};
    return Callout{"gearshape.2",
                   localized("System caches and logs need the Norvale helper. Turn it on once in System Settings, then "
                             "scan again."),
                   localized("Install Helper…"), Callout::ButtonKind::plain, [&session] { session.installHelper(); }};
}

View diskBar(const VolumeUsage& disk, const CleanupSession& session) {
    return DiskUsageBar(disk.name.value_or("Macintosh HD"), disk.total, disk.used(), disk.purgeable(),
                        session.selectedTotalBytes());
}

} // namespace

View CleanerResultsView::body(Context& context) const {
    using enum GroupStatus::Kind;
    // Both the bar and the confirmation modifier get this flag, which is what links the two.
    const auto confirmClean = context.state(false);
    // Empty until the task at the end of `body` sets it, so the disk bar is absent at first and
    // the rest need not wait for it.
    const auto disk = context.state(std::optional<VolumeUsage>());
    const auto card = [this](const ReviewCategory& category) { return CategoryCard{category, session}; };

    const View header = ModuleHeader{
        .title = localized("Cleanup"),
        .summary = localized("Caches, logs and other junk found on your Mac."),
        .scan = ModuleScan{.help = localized("Scans again for junk."),
                           .action = [&session = session] { session.startScan(); }},
    };
    // The conditions for the callouts are independent, so up to three can stand below one another.
    const View content = VStack{
        {.spacing = 28},
        total(session, context[modulePalette]),
        ModuleCardGrid{.minimumColumnWidth = 220,
                       .content = {ForEach(session.findings()->categories(), &ReviewCategory::id, card)}},
        when(session.isMissing(needsHomeAccess) || session.isMissing(needsFullDiskAccess),
             [&] { return fullDiskCallout(session); }),
        when(session.isMissing(needsTempAccess), [&] { return sessionFolderCallout(session); }),
        when(session.isMissing(needsHelper), [&] { return helperCallout(session); }),
        when(disk->has_value(), [&] { return diskBar(**disk, session); }),
    };
    // The task captures the state handle by value because it ends after `body` has returned, when
    // a reference to the local would dangle. The volume is read on a worker to keep a slow file
    // system from holding up the interface.
    return VStack{
        {.spacing = 0},
        header,
        ScrollArea(content.padding({.horizontal = 32, .top = 4, .bottom = 24})),
        CleanBar{session, true, confirmClean},
    }
        .modifier(CleanConfirmation{session, confirmClean})
        .task([disk]() -> Task<> { disk.set(co_await onWorker([] { return VolumeUsage::of("/"); })); });
}

} // namespace norvale
