/*
 * Builds the bar at the top of the section: title, summary, scan button, similarity slider, place
 * menu, search field and export menu. The session holds all values; the controls read them through
 * bindings and closures and write them back the same way. The phase of the session decides what
 * the summary says and which controls are disabled.
 */
#include "SimilarImagesHeader.h"

#include "SimilarImagesTexts.h"

#include <CommonUI/ByteText.h>
#include <CommonUI/ExportMenu.h>
#include <CommonUI/ModuleHeader.h>
#include <CommonUI/ModuleSearchField.h>
#include <CommonUI/ScanPlaceMenu.h>
#include <CommonUI/Theme.h>
#include <Text/Localized.h>

#include <cmath>

namespace norvale {

namespace {

using Phase = SimilarImagesSession::Phase;

// The phases are checked in order: a running search names its place, and only a loaded one has
// totals to show. Idle and failed give the bare place, which is empty when none is selected. Two
// groups with three extra photos read "2 groups · 3 extra photos", then the bytes and the place.
std::string summary(const SimilarImagesSession& session) {
    const ScanLocation* selected = session.places.selected();
    const std::string place = selected ? selected->name : "";
    if (session.phase() == Phase::scanning) return localized("Searching %@…", place);
    if (session.phase() != Phase::loaded) return place;
    const auto& totals = *session.totals;
    return localized("%lld groups · %lld extra photos · %@ · %@", totals.groups, totals.extras,
                     ByteText::string(totals.reclaimableBytes), place);
}

} // namespace

View SimilarImagesHeader::body(Context&) const {
    auto& shared = session;
    // Disables the place menu during a search. The slider and the search field stay usable.
    const bool isBusy = session.phase() == Phase::scanning;
    const Binding<std::string> searchText([&shared] { return shared.searchText(); },
                                          [&shared](std::string text) { shared.setSearchText(std::move(text)); });
    return ModuleHeader{
        .title = localized("Similar Images"),
        .summary = summary(session),
        .scan = ModuleScan{.isBusy = isBusy,
                           .progress = session.fraction(),
                           .isEnabled = session.places.selected() != nullptr,
                           .help = localized("Searches again for photos that look alike."),
                           .action = [&shared] { shared.startScan(); }},
        .controls =
            HStack{
                {.spacing = 10},
                SimilaritySlider{session},
                View(ScanPlaceMenu{session.places}).disabled(isBusy),
                ModuleSearchField{searchText, localized("Search")},
            },
        .actions = ExportMenu{.formats = {ExportFormat::xlsx, ExportFormat::csv},
                              .disabled = session.phase() != Phase::loaded || session.visibleGroups->empty(),
                              .help = localized("Save the groups shown as an Excel workbook with thumbnails or as a "
                                                "CSV file"),
                              .exportAs = [&shared](ExportFormat format) { shared.exportAs(format); }},
    };
}

// The slider works with doubles and the session with an enum, so the value is rounded before the
// cast. A cast alone would cut 1.9999 down to 1, while lround gives 2.
View SimilaritySlider::body(Context&) const {
    const Binding<double> level(
        [&shared = session] { return double(shared.level()); },
        [&shared = session](double value) { shared.setLevel(SimilarityLevel(std::lround(value))); });
    const std::string title = SimilarImagesTexts::title(session.level());
    // Levels must be numbered from 0 without gaps, because a slider position is cast straight to a
    // level. Five levels would make the last position 4.
    constexpr double last = mac::allCases<SimilarityLevel>.size() - 1;
    return VStack{
        {.spacing = 2},
        Slider(level, {.maximum = last, .step = 1})
            .accessibilityLabel(localized("Similarity"))
            .accessibilityValue(title),
        Text(title)
            .font(Font::caption)
            .foreground(Theme::textSecondary)
            .lineLimit(1)
            .accessibility({.bringsChanges = true}),
    }
        .frame({.width = 150})
        .help(localized("How alike photos must be. Left: almost identical. Right: only loosely similar"));
}

} // namespace norvale
