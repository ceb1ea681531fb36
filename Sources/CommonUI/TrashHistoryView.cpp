/*
 * Shows a section's removal history, with an action on each entry that suits what is left of its
 * files in the Trash. The body chooses between the text for an empty history and list(), which
 * builds a row and a line for each record. A row asks its record for the availability once, and
 * that answer decides both the remark and the button. The buttons call the model, whose records,
 * notice and running state the view shows.
 */
#include "TrashHistoryView.h"

#include <Text/Dates.h>
#include <Text/Localized.h>

#include "BoundedScroll.h"
#include "ByteText.h"
#include "PillButtons.h"
#include "PutBackNotice.h"
#include "ThemeFont.h"
#include "ThemeLine.h"
#include "TrashTexts.h"

namespace norvale {

namespace {

using Availability = TrashRecord::Availability;
constexpr auto leading = HorizontalAlignment::leading;

// Model and record are only borrowed; what runs later, such as a button's action, needs a copy of
// the record.
struct TrashHistoryRow {
    TrashHistoryModel& model;
    const TrashRecord& record;

    View body(Context&) const {
        auto availability = record.availability();
        std::string details = shortDateAndTime(record.date) + " · " + ByteText::string(record.totalBytes());
        View texts = VStack{
            {.alignment = leading, .spacing = 3},
            Text(TrashTexts::removedNames(record)).font(ThemeFont::body).foreground(Theme::textPrimary).lineLimit(2),
            Text(details).font(Font::callout).monospacedDigits().foreground(Theme::textSecondary),
            remark(availability),
        };
        return HStack{{.alignment = VerticalAlignment::top, .spacing = 12}, texts, Spacer(), button(availability)};
    }

    // Nothing to remark while the files are still in the Trash; the case of files that are gone
    // leaves the switch for the last return.
    View remark(Availability availability) const {
        switch (availability) {
        case Availability::inTrash: return {};
        case Availability::partial:
            return Text(TrashTexts::partlyGone(model.noun)).font(Font::caption).foreground(Color::orange);
        case Availability::gone: break;
        }
        return Text(localized("No longer in the Trash.")).font(Font::caption).foreground(Theme::textSecondary);
    }

    View button(Availability availability) const {
        // Makes a button action from a method of the model. It copies the record because remove()
        // and putBack() replace the list that the reference leads into, while the model itself is
        // held by reference.
        auto act = [&trash = model, entry = record](auto action) {
            return [&trash, entry, action] { (trash.*action)(entry); };
        };
        if (availability == Availability::gone)
            return Button(localized("Remove from List"), act(&TrashHistoryModel::remove));
        // An entry with only some files left keeps the button, but disabled, and the help text
        // tells why. A running put back disables the button in every row, since the model takes
        // one at a time.
        bool isWhole = availability == Availability::inTrash;
        return Button(localized("Put Back"), act(&TrashHistoryModel::putBack))
            .disabled(!isWhole || model.isRestoring())
            .help(isWhole ? TrashTexts::putBackHelp(model.noun) : TrashTexts::putBackHelpWhenPartlyGone(model.noun));
    }
};

View list(TrashHistoryModel& model) {
    View rows = VStack{
        {.alignment = leading, .spacing = 12},
        ForEach(model.records(), &TrashRecord::id,
                [&](const TrashRecord& record) {
                    return VStack{{.alignment = leading, .spacing = 12}, TrashHistoryRow{model, record}, ThemeLine{}};
                }),
    };
    return BoundedScroll{380, rows};
}

} // namespace

View TrashHistoryView::body(Context&) const {
    auto secondary = [](const std::string& text) { return Text(text).foreground(Theme::textSecondary); };
    // Done can't be pressed while a put back runs; it works again once the model has cleared its
    // flag.
    return VStack{
        {.alignment = leading, .spacing = 14},
        Text(localized("Recently Removed")).font(Font::title2.weighing(Weight::semibold)),
        when(model.notice().has_value(), [&] { return PutBackNotice{*model.notice()}; }),
        model.records().empty() ? secondary(TrashTexts::emptyHistory(model.noun)) : list(model),
        secondary(TrashTexts::historyFooter(model.noun)).font(Font::caption),
        HStack{{}, Spacer(), vividDefaultButton(localized("Done"), close).disabled(model.isRestoring())},
    }
        .foreground(Theme::textPrimary)
        .padding(20)
        .frame({.width = 540});
}

} // namespace norvale
