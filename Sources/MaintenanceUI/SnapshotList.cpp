/*
 * Shows the number of snapshots as a title that unfolds into their dates, in the order given.
 */
#include "SnapshotList.h"

#include <CommonUI/Theme.h>
#include <Text/Dates.h>
#include <Text/Localized.h>

namespace norvale {

View SnapshotList::body(Context& context) const {
    auto isOpen = context.state(false);
    // The closure takes a copy of the dates, so it doesn't depend on how long this SnapshotList
    // lives.
    auto lines = [dates = dates] {
        std::vector<View> texts;
        for (Date date : dates)
            texts.push_back(Text(shortDateAndTime(date)));
        return VStack({.alignment = HorizontalAlignment::leading, .spacing = 2}, std::move(texts))
            .monospacedDigits()
            .foreground(Theme::textSecondary)
            .frame({.maxWidth = infinity, .alignment = Alignment::leading});
    };
    const std::string title = localized("%lld snapshots", dates.size());
    return View(DisclosureGroup{Text(title), isOpen, lines}).font(Font::callout);
}

} // namespace norvale
