/*
 * Builds the remarks, summaries and requests that the Uninstaller shows beside its lists.
 * RestoreResultText puts the summary lines of a report above PutBackRequests, which picks from the
 * same report what the user still has to do. The helpers at the top turn names and paths into
 * localized sentences and attach the button that helps with each request. Reports are held by
 * reference or pointer, so they must outlive the views made from them.
 */
#include "Notes.h"

#include "UninstallerTexts.h"

#include <CommonUI/FileActions.h>
#include <CommonUI/PillButtons.h>
#include <Services/Workspace.h>
#include <Text/Lists.h>
#include <Text/Localized.h>

namespace norvale {
namespace {

constexpr auto leading = HorizontalAlignment::leading;

View summaryLine(const SummaryLine& line) {
    using enum SummaryLine::Tone;
    // Every tone except `title` becomes a footnote, and of those only `attention` takes the
    // attention colour.
    if (line.tone != title) return Footnote{line.text, line.tone == attention};
    return Text(line.text).font(Font::callout.weighing(Weight::semibold)).fixedSize(false, true);
}

View showInFinderButton(std::vector<std::string> paths) {
    // The paths are moved into the click handler, so the button keeps its own list after the
    // caller's vector is gone.
    return Button(localized("Show in Finder"),
                  [paths = std::move(paths)] { FileActions::reveal({paths.begin(), paths.end()}); })
        .buttonStyle(PillButtonStyle{});
}

/// A request to the user, and the button that helps with it.
View request(const std::string& text, View button) {
    return VStack{{.alignment = leading, .spacing = 6}, Footnote{text, true}, button};
}

std::string inTrashText(const std::vector<std::string>& names) {
    // One name picks the sentence with "is" and "it"; two names A and B give "A, B are in the
    // Trash". An empty list would pick the plural as well, so finderNotice asks for this text only
    // when it has names.
    return localized(names.size() == 1 ? "%@ is in the Trash. Click Show in Finder, then Control-click it and choose "
                                         "Put Back. macOS may ask for your password."
                                       : "%@ are in the Trash. Click Show in Finder, then Control-click each and "
                                         "choose Put Back. macOS may ask for your password.",
                     joinedTexts(names, ", "));
}

std::string missingText(const std::vector<std::string>& names) {
    return localized(names.size() == 1 ? "%@ isn't in its place or in the Trash. Install it again if you need it."
                                       : "%@ aren't in their place or in the Trash. Install them again if you need "
                                         "them.",
                     joinedTexts(names, ", "));
}

/// Apps that the user had moved to the Trash himself.
View finderNotice(const std::vector<FinderPutBack>& apps) {
    // One pass sorts the apps. An app with a path in the Trash adds its name to `inTrash` and that
    // path to `paths`, so the button reveals just the apps that the sentence names; one without
    // goes to `missing`. With two in the Trash and one gone, a request for two and a footnote for
    // one appear.
    std::vector<std::string> inTrash, missing, paths;
    for (const FinderPutBack& app : apps) {
        (app.trashed ? inTrash : missing).push_back(app.name);
        if (app.trashed) paths.push_back(*app.trashed);
    }
    if (apps.empty()) return {};
    return VStack{
        {.alignment = leading, .spacing = 6},
        when(!inTrash.empty(), [&] { return request(inTrashText(inTrash), showInFinderButton(paths)); }),
        when(!missing.empty(), [&] { return Footnote{missingText(missing), true}; }),
    };
}

View openAtLoginNotice(const std::vector<std::string>& apps) {
    if (apps.empty()) return {};
    return request(
        localized("%@ opened at login before. To keep that, add it again in System Settings > General > "
                  "Login Items.",
                  joinedTexts(apps, ", ")),
        Button(localized("Open Login Items Settings"), openLoginItemsSettings).buttonStyle(PillButtonStyle{}));
}

} // namespace

View Footnote::body(Context&) const {
    return Text(text)
        .font(Font::caption)
        .foreground(needsAttention ? attentionColor : Theme::textSecondary)
        .fixedSize(false, true);
}

View SymbolNote::body(Context&) const {
    // Without need for attention no colour is set here, so the label keeps the one it has.
    const View label = Label(text, symbol).font(Font::callout).fixedSize(false, true);
    return needsAttention ? label.foreground(attentionColor) : label;
}

View SummaryText::body(Context&) const {
    if (lines.empty()) return {};
    std::vector<View> views;
    for (const SummaryLine& line : lines)
        views.push_back(summaryLine(line));
    return VStack({.alignment = leading, .spacing = 4}, std::move(views));
}

View PutBackRequests::body(Context&) const {
    // The last footnote speaks of "other files" and "too": it reads on from the apps named by
    // finderNotice, so it has to stay below them.
    return VStack{
        {.alignment = leading},
        openAtLoginNotice(report.openAtLoginToAdd),
        finderNotice(report.finderPutBack),
        when(report.hadFinderItems,
             [] {
                 return Footnote{
                     localized("If you moved other files to the Trash in the Finder, put them back there, too."), true};
             }),
    };
}

View RestoreResultText::body(Context&) const {
    // Blocked entries in the report suppress the requests, even when `showsRequests` is set.
    return VStack{
        {.alignment = leading, .spacing = 4},
        SummaryText{restoreLines(report)},
        when(showsRequests && report.blocked.empty(), [&] { return PutBackRequests{report}; }),
    };
}

View FinderStepNotice::body(Context&) const {
    // Shows before a put back, when `restored` is null, and also after one whose report has no
    // Finder items. The null test must come first.
    if (urls.empty() || (restored && restored->hadFinderItems)) return {};
    const std::string text = localized(
        "Norvale can't delete these %lld items. Click Show in Finder and move them to the Trash there.", urls.size());
    return HStack{
        {.spacing = 12},
        VStack{
            {.alignment = leading, .spacing = 4},
            Label(text, "folder").font(Font::callout.weighing(Weight::semibold)).fixedSize(false, true),
            Text(fileNameList(urls) + localized(". macOS may ask for your password."))
                .font(Font::caption)
                .foreground(Theme::textSecondary)
                .lineLimit(2)
                .truncation(Truncation::middle),
        },
        Spacer(0),
        showInFinderButton(urls),
    };
}

} // namespace norvale
