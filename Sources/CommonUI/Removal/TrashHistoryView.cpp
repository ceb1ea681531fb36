/*
 * Lists what was removed lately, each entry with its date, its size and one button. The
 * availability of a record steers its row: it picks the remark, the button, the tooltip and
 * whether the button is enabled. The state is all in the model, which learns when the view appears
 * and disappears, and looks again when the app becomes active.
 */
#include "TrashHistoryView.h"

#include <Text/Dates.h>
#include <Text/Localized.h>
#include <Views/KeptHeight.h>

#include "BoundedScroll.h"
#include "ByteText.h"
#include "PillButtons.h"
#include "PutBackNotice.h"
#include "ThemeFont.h"
#include "ThemeLine.h"
#include <SafeDelete/TrashDisk.h>
#include <SectionKit/TrashTexts.h>

namespace norvale {

namespace {

using Availability = TrashRecord::Availability;
constexpr auto leading = HorizontalAlignment::leading;

// Refers to the model and to a record in its list, so a row is valid only as long as that record.
// Actions, which run later, keep the record's id instead.
struct TrashHistoryRow {
    TrashHistoryModel& model;
    const TrashRecord& record;

    View body(Context&) const {
        // This can be empty. The row then has no remark, and its Put Back button is disabled.
        const auto availability = model.availability(record);
        std::string details = shortDateAndTime(record.date) + " · " + ByteText::string(record.totalBytes());
        View texts = VStack{
            {.alignment = leading, .spacing = 3},
            Text(TrashTexts::removedNames(record)).font(ThemeFont::body).foreground(Theme::textPrimary).lineLimit(2),
            Text(details).font(Font::callout).monospacedDigits().foreground(Theme::textSecondary),
            when(availability.has_value(), [&] { return remark(*availability); }),
        };
        return HStack{{.alignment = VerticalAlignment::top, .spacing = 12}, texts, Spacer(), button(availability)}
            .accessibility({.ownsControls = true});
    }

    // Files that are all in the Trash need no remark. `gone` leaves the switch for the text below
    // it.
    View remark(const Availability& availability) const {
        switch (availability.kind) {
        case Availability::inTrash: return {};
        case Availability::diskMissing:
            return Text(missingDiskText(availability.disk)).font(Font::caption).foreground(Theme::textSecondary);
        case Availability::partial:
            return Text(TrashTexts::partlyGone(model.noun)).font(Font::caption).foreground(Color::orange);
        case Availability::gone: break;
        }
        return Text(localized("No longer in the Trash.")).font(Font::caption).foreground(Theme::textSecondary);
    }

    View button(const std::optional<Availability>& availability) const {
        // An entry can be large: it is looked up when it is needed.
        auto act = [&trash = model, id = record.id](auto action) {
            // The id is a copy, the model a reference. If the record has left the list by the time
            // of the click, the lookup gives null and nothing happens. `action` is a pointer to a
            // member function, so one helper serves both `remove` and `putBack`.
            return [&trash, id, action] {
                if (const TrashRecord* entry = trash.record(id)) (trash.*action)(*entry);
            };
        };
        // Only an entry that is gone offers to leave the list. One that is partly gone or on a
        // missing disk keeps its Put Back button, disabled, with a tooltip that tells why.
        if (availability == Availability::gone)
            return View(Button(localized("Remove from List"), act(&TrashHistoryModel::remove)))
                .environment(env::clickSeries, "Remove from List");
        // An empty availability differs from `inTrash` too, so it disables the button, but it gets
        // the usual tooltip through `value_or`. While something is being restored, this button is
        // disabled in each row.
        return Button(localized("Put Back"), act(&TrashHistoryModel::putBack))
            .disabled(availability != Availability::inTrash || model.isRestoring())
            .help(putBackHelp(availability.value_or(Availability::inTrash)));
    }

    std::string putBackHelp(const Availability& availability) const {
        if (availability.kind == Availability::diskMissing) return missingDiskText(availability.disk);
        return availability.kind == Availability::partial ? TrashTexts::putBackHelpWhenPartlyGone(model.noun)
                                                          : TrashTexts::putBackHelp(model.noun);
    }
};

View list(TrashHistoryModel& model) {
    // Rows are told apart by the id of their record, not by their position, so removing one entry
    // doesn't turn its row into the next one.
    View rows = VStack{
        {.alignment = leading, .spacing = 12},
        ForEach(model.records(), &TrashRecord::id,
                [&](const TrashRecord& record) {
                    return VStack{{.alignment = leading, .spacing = 12}, TrashHistoryRow{model, record}, ThemeLine{}};
                }),
    };
    return View(BoundedScroll{380, rows}).modifier(KeptHeight{});
}

} // namespace

// The callbacks refer to the model, which must outlive the view. Done answers Return through
// `vividDefaultButton` and Escape through the shortcut added here, and it is disabled during a
// restore. The look on becoming active matters because the user may have emptied the Trash or
// unplugged a disk while in another app.
View TrashHistoryView::body(Context&) const {
    auto secondary = [](const std::string& text) { return Text(text).foreground(Theme::textSecondary); };
    return VStack{
        {.alignment = leading, .spacing = 14},
        Text(localized("Recently Removed")).font(Font::title2.weighing(Weight::semibold)),
        when(model.notice().has_value(), [&] { return PutBackNotice{*model.notice()}; }),
        model.records().empty() ? secondary(TrashTexts::emptyHistory(model.noun)) : list(model),
        secondary(TrashTexts::historyFooter(model.noun)).font(Font::caption),
        HStack{
            {},
            Spacer(),
            vividDefaultButton(localized("Done"), close)
                .keyboardShortcut(Key::escape, close)
                .disabled(model.isRestoring()),
        },
    }
        .foreground(Theme::textPrimary)
        .padding(20)
        .frame({.width = 540})
        .onAppear([&shown = model] { shown.setShown(true); })
        .onDisappear([&shown = model] { shown.setShown(false); })
        .onAppActive([&shown = model] { shown.look(); });
}

} // namespace norvale
