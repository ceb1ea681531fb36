/*
 * Shows what is selected and leads from the Clean button to the clean itself in two steps. The
 * button only sets `confirmClean`; CleanConfirmation, which watches the same binding around the
 * screen, puts up the dialog and calls session.clean() once the user agrees. Both read the count
 * and size from the session, so the bar and the dialog describe the same selection.
 */
#include "CleanBar.h"

#include <CleanupEngine/Log.h>
#include <CommonUI/ByteText.h>
#include <CommonUI/ModuleDialogs.h>
#include <CommonUI/PillButtons.h>
#include <CommonUI/Theme.h>
#include <CommonUI/ThemeFont.h>
#include <CommonUI/ThemedBottomBar.h>
#include <Text/Localized.h>
#include <Text/Numbers.h>

#include <fmt/format.h>

namespace norvale {
namespace {

View lastClean(const CleanupSession& session) {
    // The report is optional and is read below, so it must be checked, too. Without a summary the
    // row is an empty view.
    if (!session.showsCleanSummary() || !session.report()) return {};
    const std::string summary = CleanTexts::summary(*session.report());
    return Text(summary)
        .font(ThemeFont::caption)
        .foreground(Theme::success)
        .lineLimit(1)
        .help(summary)
        .accessibility({.bringsResult = true});
}

} // namespace

View CleanBar::body(Context&) const {
    // The count also decides whether the Clean button is enabled: selected items of 0 bytes can
    // still be cleaned.
    const std::size_t count = session.selection().count();
    const std::string size = ByteText::string(session.selectedTotalBytes());
    return ThemedBottomBar{{
        VStack{
            {.alignment = HorizontalAlignment::leading, .spacing = 2},
            lastClean(session),
            Text(localized("%@ items selected · %@", grouped(count), size))
                .font(ThemeFont::caption)
                .foreground(Theme::textSecondary),
        }
            .monospacedDigits(),
        Spacer(),
        when(showsReviewButton,
             [&] {
                 // No category ID is passed here, so the review isn't asked for one category in
                 // particular.
                 return Button(localized("Review Details"), [&session = session] { session.openReview(); })
                     .buttonStyle(PillButtonStyle{PillSize::large});
             }),
        Button(localized("Clean %@", size), [confirmClean = confirmClean] { confirmClean.set(true); })
            .buttonStyle(VividButtonStyle{PillSize::large})
            .disabled(count == 0),
    }};
}

View CleanConfirmation::body(View screen, Context&) const {
    // A closure, so that the selection is counted when a log line is written and not whenever
    // body() runs.
    const auto selected = [&session = session] {
        return fmt::format("({} items, {} bytes)", session.selection().count(), session.selectedTotalBytes());
    };
    // Reading the whole selection takes time, so the texts are made only for a dialog that is up.
    const ConfirmationTexts texts =
        isPresented.get() ? CleanTexts::confirmation(session.selection().count(), session.selectedTotalBytes(),
                                                     session.selectsTrash(), session.criticalSelectionTitles())
                          : ConfirmationTexts();
    // The figures are logged before the clean starts, as they describe what the user agreed to.
    const auto confirm = [&session = session, selected] {
        Log::cleanup.info("Cleaner: clean confirmed " + selected());
        session.clean();
    };
    // The closing line comes without figures and doesn't tell how the dialog ended; a clean that
    // was agreed to has its own line.
    return screen.modifier(ModuleConfirmation{isPresented, texts, "sparkles", confirm})
        .onChange(isPresented.get(), [selected](bool isUp) {
            Log::cleanup.info(isUp ? "Cleaner: clean confirmation shown " + selected()
                                   : "Cleaner: clean confirmation closed");
        });
}

} // namespace norvale
