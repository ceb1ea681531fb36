/*
 * Builds what a removal to the Trash shows while it runs and once it has ended. The progress views
 * read the stage of the flow on each pass, and their Stop buttons lead to the flow's close(), in
 * the counted view through the closure that of() supplies. The result view puts together a
 * headline, the space to be freed, what was not tried and the problems, then offers to put the
 * entry back. Several buttons hold references to the flow or the history model, so these must
 * outlive the views.
 */
#include "TrashRemovalViews.h"

#include <Text/Localized.h>
#include <Views/Rows.h>

#include <ranges>

#include "ByteText.h"
#include "PillButtons.h"
#include "PutBackNotice.h"
#include <SectionKit/TrashTexts.h>

namespace norvale {

namespace {

constexpr auto leading = HorizontalAlignment::leading;

// Gives 0 as long as there is no progress. The cap on done keeps the bar from passing its end, and
// the floor of 1 avoids dividing by zero: 30 of 20 gives 20/20 = 1, and 5 of 0 gives 0/1 = 0.
double fraction(const std::optional<TrashRemovalProgress>& progress) {
    if (!progress) return 0;
    return double(std::min(progress->done, progress->total)) / double(std::max<std::int64_t>(progress->total, 1));
}

// A dry run is asked for first, so it keeps its own wording even with a count of 0. "Nothing was
// moved" is left to real removals that handled no path.
std::string headline(const TrashRemoval& removal, TrashNoun noun) {
    auto count = removal.handledPaths.size();
    if (removal.dryRun) return TrashTexts::dryRun(noun, count);
    return count > 0 ? TrashTexts::moved(noun, count) : localized("Nothing was moved");
}

/// A few make the dialog as high as they need. There may be thousands, of which only the visible lines are built.
View problemList(const std::vector<TrashProblem>& problems) {
    // The lines may be built after this function has returned, so they share one copy of the list
    // instead of pointing into the caller's. Sharing it also means that copying the closure
    // doesn't copy thousands of problems.
    auto line = [shown = std::make_shared<const std::vector<TrashProblem>>(problems)](std::size_t row) {
        const TrashProblem& problem = (*shown)[row];
        return Text(problem.name + ": " + problem.reason).font(Font::callout).foreground(Theme::textSecondary);
    };
    constexpr std::size_t few = 7;
    // Seven problems make a plain stack as high as its lines; from the eighth on they go into a
    // row area with a fixed height.
    if (problems.size() <= few)
        return VStack{{.alignment = leading, .spacing = 4},
                      ForEach(std::views::iota(std::size_t(0), problems.size()), std::identity(), line)};
    return rowArea({.count = problems.size(),
                    .identity = std::identity(),
                    .content = line,
                    .label = localized("Not moved")})
        .environment(env::rowStyle, {.inset = 0, .padding = 0, .vertical = 2})
        .frame({.height = 140});
}

View outcome(const TrashRemoval& removal, TrashNoun noun, const TrashRecord* record) {
    // Compares how many files the history entry lists now with how many the removal recorded. If 5
    // were moved and the entry is down to 3, emptying the Trash would no longer free the full sum,
    // so the line about freed space is left out. A dry run has nothing in the Trash and shows that
    // line regardless.
    const bool isAllInTrash = record && removal.record && record->files.size() == removal.record->files.size();
    auto secondary = [](const std::string& text) { return Text(text).foreground(Theme::textSecondary); };
    return Group{{
        Text(headline(removal, noun)).font(Font::title2.weighing(Weight::semibold)),
        when(!removal.handledPaths.empty() && (isAllInTrash || removal.dryRun),
             [&] {
                 return secondary(
                     localized("%@ will be freed when you empty the Trash.", ByteText::string(removal.freedBytes)));
             }),
        when(removal.notTriedCount > 0, [&] { return secondary(TrashTexts::stopped(noun, removal.notTriedCount)); }),
        when(!removal.problems.empty(), [&] { return Text(localized("Not moved")).font(Font::headline); }),
        when(!removal.problems.empty(), [&] { return problemList(removal.problems); }),
    }};
}

} // namespace

View TrashProgressView::body(Context&) const {
    const auto& progress = removal.stage().progress;
    // A blank instead of an empty text keeps the line's height, so the button below doesn't jump
    // when the first numbers arrive.
    std::string bytes = " ";
    if (progress) bytes = localized("%@ of %@", ByteText::string(progress->done), ByteText::string(progress->total));
    return VStack{
        {.spacing = 14},
        ProgressBar(fraction(progress), text),
        Text(text).foreground(Theme::textPrimary),
        Text(bytes).monospacedDigits().foreground(Theme::textSecondary),
        Button(localized("Stop"), [&flow = removal] { flow.close(); })
            .help(localized("Stops before the next file. Files already moved stay in the Trash.")),
    };
}

View CountedProgressView::body(Context&) const {
    // One string serves as the visible line and as the label of the bar, so the two can't differ.
    const std::string title = localized("Moving to Trash… %lld of %lld", done, total);
    return VStack{
        {.spacing = 14},
        ProgressBar(double(done) / double(std::max<std::int64_t>(total, 1)), title),
        Text(title).monospacedDigits().foreground(Theme::textPrimary),
        Button(localized("Stop"), stop).help(stopHelp),
    };
}

// Before the flow reports progress, the given count stands in as the total: with 12 items the view
// starts at "0 of 12". From then on both numbers come from the flow.
CountedProgressView CountedProgressView::of(TrashRemovalFlow& removal, std::size_t count, const std::string& stopHelp) {
    const auto now = removal.stage().progress.value_or(TrashRemovalProgress{0, std::int64_t(count)});
    return {now.done, now.total, stopHelp, [&removal] { removal.close(); }};
}

View TrashResultView::body(Context&) const {
    View putBack = when(record != nullptr, [&] {
        // Keeps the id and not the record pointer, since the entry may have left the history by
        // the time the button is pressed.
        return Button(localized("Put Back"),
                      [&model = trash, id = record->id] {
                          // Looks the entry up anew at the press; if it is gone, nothing happens.
                          if (const TrashRecord* entry = model.record(id)) model.putBack(*entry);
                      })
            .help(noun == TrashNoun::item ? localized("Moves these items back to where they were.")
                                          : localized("Moves these files back to where they were."));
    });
    // Each part appears on its own condition, so a result without a removal or without a record is
    // still valid. While a put back runs, the whole button row is disabled, Done included, which
    // keeps the sheet from being closed with it halfway.
    return VStack{
        {.alignment = leading, .spacing = 14},
        when(removal.has_value(), [&] { return outcome(*removal, noun, record); }),
        when(record && trash.isUnwritten(record->id),
             [] { return Text(TrashTexts::unwritten()).foreground(Theme::caution); }),
        when(trash.notice().has_value(), [&] { return PutBackNotice{*trash.notice()}; }),
        HStack{{}, putBack, Spacer(), vividDefaultButton(localized("Done"), done)}.disabled(trash.isRestoring()),
    }
        .foreground(Theme::textPrimary);
}

} // namespace norvale
