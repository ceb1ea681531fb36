/*
 * Lays out the parts shared by the sheets: the frame with title, scrolling rows, notes and
 * buttons, and smaller pieces such as an app's line, the waiting page and the buttons below a
 * result. The views keep no state of their own; ResultButtons reads the history anew whenever its
 * body is made.
 */
#include "FlowSheet.h"

#include <CommonUI/BoundedScroll.h>
#include <CommonUI/PillButtons.h>
#include <CommonUI/Theme.h>
#include <Text/Localized.h>

namespace norvale {
namespace {

constexpr auto leading = HorizontalAlignment::leading;

} // namespace

View FlowSheet::body(Context&) const {
    // Longer notes scroll within this height, so they can't squeeze out the list above.
    constexpr double mostNotes = 210;
    // The width is added inside the scroll area and taken back outside, so rows still line up with
    // the title. In the uninstall sheet the content is 440 wide: the scroll area grows to 454, and
    // its inner padding brings the rows back to 440.
    constexpr double barWidth = 14; // of the scroll bar, which stands in the margin of the sheet
    return VStack{
        {.alignment = leading, .spacing = 14},
        sheetTitle(title),
        when(!summary.empty(),
             [&] { return Text(summary).monospacedDigits().foreground(Theme::textSecondary).fixedSize(false, true); }),
        ScrollArea(VStack{{.alignment = leading, .spacing = 10}, rows}
                       .frame({.maxWidth = infinity, .alignment = Alignment::leading})
                       .padding({.trailing = barWidth}))
            .padding({.trailing = -barWidth}),
        BoundedScroll{mostNotes, VStack({.alignment = leading, .spacing = 8}, notes)},
        buttons,
    };
}

View appLine(const std::string& name, View icon, View detail, View trailing) {
    return HStack{
        {.spacing = 10}, icon,     VStack{{.alignment = leading, .spacing = 1}, Text(name).lineLimit(1), detail},
        Spacer(),        trailing,
    }
        .accessibilityElement(Role::text);
}

View sheetTitle(const std::string& title) {
    return Text(title)
        .font(Font::title2.weighing(Weight::semibold))
        .foreground(Theme::textPrimary)
        .fixedSize(false, true);
}

View cancelButton(std::function<void()> action) {
    // The action is given twice, once for the click and once for Escape, so both do the same.
    return Button(localized("Cancel"), action, ButtonRole::cancel).keyboardShortcut(Key::escape, action);
}

View waitingView(const std::string& text) {
    return VStack{{.spacing = 14}, ProgressBar({}, text), Text(text).foreground(Theme::textPrimary)}.frame(
        {.maxWidth = infinity, .maxHeight = infinity});
}

View ResultButtons::body(Context&) const {
    const UninstallRecord* record = history.record(recordID);
    // Putting back is offered while the record exists and has no report of a restore yet. Once
    // there is a report, the button disappears and can't start a second restore.
    const View putBack = when(record && !history.restoreReport(recordID), [&] {
        // The entry is copied, because the pointer leads into the history, which may change before
        // the click.
        return Button(localized("Put Back"), [&owner = history, entry = *record] { owner.putBack(entry); })
            .help(putBackHelp)
            .disabled(history.isRestoring());
    });
    // A dry run moved nothing, so it gets neither Show Trash nor Put Back. During a restore Done
    // is disabled too, which keeps these buttons from closing the sheet midway.
    return HStack{
        {},
        when(!isDryRun,
             [&] {
                 return Group{{Button(localized("Show Trash"), [&owner = history] { owner.openTrash(); }), putBack}};
             }),
        when(history.isRestoring(), [] { return Spinner(); }),
        Spacer(),
        vividDefaultButton(localized("Done"), done).disabled(history.isRestoring()),
    };
}

} // namespace norvale
