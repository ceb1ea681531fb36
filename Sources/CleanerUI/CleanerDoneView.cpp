/*
 * Draws the screen after a clean from the session's report: a check mark, the freed size with the
 * number of removed items, and the notices about what was left. Parts that need a report are
 * conditional, so the screen can also be drawn without one. Two buttons hand control back to the
 * session, which starts another scan or closes the screen.
 */
#include "CleanerDoneView.h"

#include <CommonUI/ByteText.h>
#include <CommonUI/ModuleNoticeRowList.h>
#include <CommonUI/PillButtons.h>
#include <CommonUI/Theme.h>
#include <CommonUI/ThemeFont.h>
#include <Text/Localized.h>
#include <Text/Numbers.h>

namespace norvale {
namespace {

View figures(const CleanReport& report) {
    return VStack{
        {.spacing = 6},
        Text(localized("%@ freed", ByteText::string(report.freedBytes)))
            .font(ThemeFont::display)
            .monospacedDigits()
            .foreground(Theme::success),
        Text(localized("%@ items removed", grouped(report.removedCount)))
            .font(ThemeFont::headline)
            .foreground(Theme::textSecondary),
    }
        .accessibility({.bringsNews = true});
}

// Only the sentence is marked as news for accessibility; rows that follow it stand outside that
// element.
View noticeView(const CleanTexts::Notice& notice) {
    const View text =
        HStack{
            {.alignment = VerticalAlignment::firstTextBaseline},
            Symbol(notice.symbol),
            Text(notice.text).fixedSize(false, true),
        }
            .accessibility({.bringsNews = true});
    if (notice.rows.empty()) return text;
    return Group{{text, ModuleNoticeRowList{notice.rows, 160}}};
}

// Gives an empty view when there is nothing to explain, so that no padded, empty list is left in
// the stack.
View noticeList(const CleanReport& report) {
    constexpr double rowWidth = 420;
    const auto notices = CleanTexts::notices(report, CleanTexts::Retry::scanAgain);
    if (notices.empty()) return {};
    std::vector<View> views;
    std::ranges::transform(notices, std::back_inserter(views), noticeView);
    const View list = VStack({.alignment = HorizontalAlignment::leading, .spacing = 8}, views)
                          .font(ThemeFont::body)
                          .foreground(Theme::textSecondary)
                          .padding({.top = 4});
    // Sentences wrap where the rows below them end.
    const bool hasRows = std::ranges::any_of(notices, [](auto& notice) { return !notice.rows.empty(); });
    // Without rows there is no edge to line up with, and just the outer frame of the screen limits
    // the sentences.
    return hasRows ? list.frame({.maxWidth = rowWidth}) : list;
}

} // namespace

// The check mark also shows without a report, and is left out only when a report says that nothing
// was removed, for example because each item was skipped. The buttons capture the session and not
// this view, because they are pressed after `body` has returned.
View CleanerDoneView::body(Context&) const {
    const auto& report = session.report();
    return VStack{
        {.spacing = 18},
        when(!report || report->removedCount > 0,
             [] { return Symbol("checkmark.circle.fill").font(Font::system(64)).foreground(Theme::success); }),
        when(report.has_value(), [&] { return figures(*report); }),
        when(report.has_value(), [&] { return noticeList(*report); }),
        HStack{
            {.spacing = 12},
            Button(localized("Scan Again"), [&session = session] { session.startScan(); })
                .buttonStyle(PillButtonStyle{PillSize::large}),
            Button(localized("Done"), [&session = session] { session.closeDone(); })
                .buttonStyle(VividButtonStyle{PillSize::large}),
        }
            .padding({.top = 8}),
    }
        .padding(40)
        .frame({.maxWidth = 600});
}

} // namespace norvale
