/*
 * Builds the pane for the app selected in the table: a header, a summary of sizes, and a list with
 * the app itself, its removable files by category and the files that stay. The body makes one
 * split of the files and hands it on, so the count in the summary and the group at the end of the
 * list agree. Locks and choices are read from the session's AppChoices, sizes and files from the
 * scan's findings. The list keeps functions that make its rows later, so what they capture has to
 * outlive the views built here.
 */
#include "AppDetailView.h"

#include "Notes.h"
#include "RelatedRow.h"
#include "TableAndDetail.h"
#include "UninstallerTexts.h"

#include <CommonUI/ByteText.h>
#include <CommonUI/Theme.h>
#include <CommonUI/ThemeLine.h>
#include <Data/CaseNames.h>
#include <Text/Localized.h>
#include <Views/List.h>

#include <algorithm>

namespace norvale {
namespace {

// Shortens the stack options below, where the alignment is named again and again.
constexpr auto leading = HorizontalAlignment::leading;

/// An app's files by whether they can go with it.
struct SplitItems {
    std::vector<RelatedItem> removable, staying;
    bool showsCheckboxes = true; ///< false when the app can't be uninstalled at all

    // Splits the files in two steps: first the app's own lock decides whether files can go at all,
    // then canChoose decides file by file. With five files of which two are locked, an unlocked
    // app gives three removable and two staying. If the app's lock forbids removing files, all
    // five land in removable and staying is empty, so no file is listed as an exception when the
    // whole app stays.
    static SplitItems of(const InstalledApp& app, const UninstallerSession& session) {
        SplitItems split;
        const AppChoices& choices = session.appChoices;
        const auto lock = choices.lock(app);
        split.showsCheckboxes = !lock || allowsFileRemoval(*lock);
        for (const RelatedItem& item : session.scan.findings().relatedItems(app)) {
            // The order of the operands matters: without checkboxes the test is true at once and
            // the file's own lock isn't asked.
            const bool canGo = !split.showsCheckboxes || choices.canChoose(item);
            (canGo ? split.removable : split.staying).push_back(item);
        }
        return split;
    }
};

View header(const InstalledApp& app, const std::string& home) {
    return HStack{
        {.spacing = 12},
        fileIcon(app.path()).frame(48, 48),
        VStack{
            {.alignment = leading, .spacing = 2},
            Text(app.name).font(Font::title2.weighing(Weight::semibold)).lineLimit(1),
            Text(UninstallerTexts::appSubtitle(app)).foreground(Theme::textSecondary).lineLimit(1),
            Text(abbreviatedPath(app.path(), home))
                .font(Font::caption)
                .foreground(Theme::textSecondary)
                .lineLimit(1)
                .truncation(Truncation::middle),
        },
    }
        .padding(16);
}

struct DetailSummary {
    const UninstallerSession& session;
    const InstalledApp& app;
    std::size_t stayingCount;

    View body(Context&) const {
        const AppFindings& findings = session.scan.findings();
        // No value means the size isn't known yet and shows as an ellipsis; a known size of 0 is
        // still written as a number.
        const auto size = findings.appBytes(app);
        const std::string appSize = size ? ByteText::string(*size) : "…";
        return VStack{
            {.alignment = leading, .spacing = 6},
            Text(localized("App %@ · Related files %@", appSize, ByteText::string(findings.relatedBytes(app))))
                .monospacedDigits(),
            lockNote(),
            when(stayingCount > 0,
                 [&] {
                     return Footnote{localized("%lld files stay on your Mac. They are listed at the bottom with the "
                                               "reason.",
                                               stayingCount)};
                 }),
        };
    }

    // Gives one of three results: nothing for an app without a lock, a plain footnote where its
    // files can still be removed, and a label with a lock symbol where nothing can go. The second
    // case goes with the checkboxes that SplitItems leaves on, so both must keep using
    // allowsFileRemoval.
    View lockNote() const {
        const auto lock = session.appChoices.lock(app);
        if (!lock) return {};
        if (allowsFileRemoval(*lock)) return Footnote{explanation(*lock)};
        return Label(explanation(*lock), "lock.fill")
            .font(Font::caption)
            .foreground(Theme::textSecondary)
            .fixedSize(false, true);
    }
};

struct AppDetailContent {
    UninstallerSession& session;
    const InstalledApp& app;

    View body(Context& context) const {
        // Holds whether the group of staying files is open. It starts closed, and the binding goes
        // to the list, which can then change it.
        const auto showsStaying = context.state(false);
        const auto items = SplitItems::of(app, session);
        // Empty lists alone don't prove that the app has no files, because the scan may still be
        // looking. That is why the text below also waits for filesReady.
        const bool hasNone = items.removable.empty() && items.staying.empty();
        return VStack{
            {.alignment = leading, .spacing = 0},
            header(app, session.environment.home()),
            View(DetailSummary{session, app, items.staying.size()}).padding({.horizontal = 16, .bottom = 16}),
            ThemeLine{},
            list(items, showsStaying).overlay(when(hasNone && session.scan.filesReady(), noRelatedFiles)).clipped(),
        };
    }

    /// In the middle of the list, but never over the app's own row.
    static View noRelatedFiles() {
        constexpr double endOfRow = 80;
        return VStack{{.spacing = 0},
                      Spacer(endOfRow),
                      Text(localized("No related files found.")).foreground(Theme::textSecondary),
                      Spacer(0)};
    }

    // Rows are identified by path throughout, the app's own row included, so paths have to be
    // unique across all sections. The name or path given last to a row is a text for it, not its
    // identity.
    View list(const SplitItems& items, Binding<bool> showsStaying) const {
        auto list = List<std::string>()
                        .accessibilityLabel(localized("Files of the App"))
                        .header(listTitle(localized("Application")))
                        .row(app.path(), appRow(), app.name);
        // The sections follow the order of the enumeration, and copy_if keeps the order of the
        // findings within a section. A category without files gets no header.
        for (const auto category : allCases<RelatedCategory>) {
            std::vector<RelatedItem> ofCategory;
            std::ranges::copy_if(items.removable, std::back_inserter(ofCategory),
                                 [&](const RelatedItem& item) { return item.category == category; });
            if (ofCategory.empty()) continue;
            // These rows carry a checkbox or nothing; the lock symbol belongs to the group of
            // staying files below. An app that can't be uninstalled therefore shows its files as a
            // plain list.
            const auto control = items.showsCheckboxes ? RowControl::toggle : RowControl::none;
            list = std::move(list)
                       .header(listTitle(displayName(category)))
                       .rows(std::move(ofCategory), &RelatedItem::path, rowsWith(control), &RelatedItem::path);
        }
        if (!items.staying.empty()) {
            const View label = Text(localized("Stays on your Mac (%lld)", items.staying.size())).font(Font::headline);
            list = std::move(list).group(label, showsStaying, items.staying, &RelatedItem::path,
                                         rowsWith(RowControl::lock), &RelatedItem::path);
        }
        return list;
    }

    View appRow() const {
        // Wraps a known size as a MeasuredSize; through transform an unknown size stays empty
        // instead of turning into 0.
        const auto measured = [](std::int64_t bytes) { return MeasuredSize{bytes, true}; };
        return RelatedRow{.session = session,
                          .path = app.path(),
                          .size = session.scan.findings().appBytes(app).transform(measured),
                          .app = app,
                          .control = RowControl::toggle};
    }

    /// The rows are made while the list is scrolled, when this view is long gone.
    std::function<View(const RelatedItem&)> rowsWith(RowControl control) const {
        // The app is copied because the reference in this struct may be gone when a row is made.
        // The session is captured by reference and has to outlive the list. Capturing this instead
        // would tie the rows to a view that no longer exists.
        return [&owner = session, app = app, control](const RelatedItem& item) {
            // The lock is looked up when the row is made, and just for rows of the staying group;
            // the others get an empty note.
            const auto lock = control == RowControl::lock ? owner.appChoices.lock(item) : std::nullopt;
            return RelatedRow{.session = owner,
                              .path = item.path(),
                              .size = owner.scan.findings().itemSize(item),
                              .item = item,
                              .app = app,
                              .control = control,
                              .note = lock ? lock->explanation() : ""};
        };
    }
};

} // namespace

View AppDetailView::body(Context&) const {
    // The path serves as identity, so two apps with the same name still count as different views.
    if (const InstalledApp* app = session.lists.selectedApp())
        return View(AppDetailContent{session, *app}).id(app->path());
    return ContentUnavailable(localized("Select an App"), "xmark.app",
                              localized("Select an application to see the files that belong to it."))
        .accessibility({.bringsChanges = true});
}

} // namespace norvale
