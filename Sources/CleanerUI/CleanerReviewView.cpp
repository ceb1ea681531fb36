/*
 * Builds the three-column review on top of the session, which holds the findings, the selection
 * and the ids of the chosen category and owner. The view's own state is whether the confirmation
 * is open and which presets were picked last. A choice flows from the category list to the owner
 * list and on to the detail. Preset controls use bindings: writing records the pick and then
 * applies it to the session, while reading checks the recorded pick against the actual selection.
 * After a clean, a notice can tell what is left.
 */
#include "CleanerReviewView.h"

#include "CategorySize.h"
#include "CleanBar.h"
#include "OwnerDetail.h"

#include <CommonUI/AccessCallouts.h>
#include <CommonUI/ByteText.h>
#include <CommonUI/ExportMenu.h>
#include <CommonUI/ModuleDialogs.h>
#include <CommonUI/PillButtons.h>
#include <CommonUI/Theme.h>
#include <CommonUI/ThemeFont.h>
#include <CommonUI/ThemeLine.h>
#include <Text/Lists.h>
#include <Views/List.h>

#include <map>

namespace norvale {
namespace {

constexpr Padding listMargin{.vertical = 6};
// Ids of the categories whose owner rows are built with `showsBoxes` on; `ownerColumn` looks up
// the current id here.
constexpr std::string_view categoriesWithOwnerBoxes[] = {"systemJunk"};

/// The presets that the user picked last. Where several select the same items, they tell which one to light.
struct ChosenPresets {
    // Stays as it is when a single owner gets another preset. `litPreset` passes over it while it
    // does not match the selection, and lights it again once it does.
    std::optional<SelectionPreset> ofCategory;
    // Keyed by owner id and meant for the current category; choosing another category empties it.
    std::map<std::string, SelectionPreset> ofOwners;

    bool operator==(const ChosenPresets&) const = default;
};
using Choice = State<ChosenPresets>;

// A recorded pick wins as long as it still matches the selection. If a group has 4 items and all 4
// are safe, `safe` and `all` select the same ones: after a click on `all`, that one stays lit, and
// without a recorded pick the first match in the order below is `safe`. A mixed selection that
// matches no preset lights none.
std::optional<SelectionPreset> litPreset(std::optional<SelectionPreset> chosen, auto matches) {
    if (chosen && matches(*chosen)) return chosen;
    for (const auto preset : {SelectionPreset::safe, SelectionPreset::all, SelectionPreset::none})
        if (matches(preset)) return preset;
    return {};
}

PresetBinding categoryPreset(CleanupSession& session, Choice choice) {
    const auto read = [&session, choice] {
        return litPreset(choice->ofCategory, [&](SelectionPreset preset) { return session.categoryMatches(preset); });
    };
    // An empty value means that no preset was picked, so there is nothing to record or apply, and
    // the selection stays.
    const auto write = [&session, choice](std::optional<SelectionPreset> preset) {
        if (!preset) return;
        // Starts from an empty record, so that earlier picks for single owners give way to this
        // one. With three owners, each of the three gets an entry, and its control lights the same
        // preset where that matches.
        ChosenPresets chosen{.ofCategory = preset};
        for (const ReviewOwner& owner : session.reviewOwners())
            chosen.ofOwners.try_emplace(owner.id, *preset);
        choice.set(std::move(chosen));
        session.applyCategoryPreset(*preset);
    };
    return {read, write};
}

// Both lambdas keep their own copy of the owner, because the binding is used after this call, when
// the reference may no longer be valid. The category's recorded pick is left alone.
PresetBinding ownerPreset(CleanupSession& session, Choice choice, const ReviewOwner& owner) {
    const auto read = [&session, choice, owner] {
        // Looks the owner up without adding an entry, since reading must not change the state. An
        // owner without a pick falls back to the fixed order in `litPreset`.
        const auto chosen = choice->ofOwners.find(owner.id);
        return litPreset(chosen == choice->ofOwners.end() ? std::nullopt : std::optional(chosen->second),
                         [&](SelectionPreset preset) { return session.ownerMatches(preset, owner); });
    };
    const auto write = [&session, choice, owner](std::optional<SelectionPreset> preset) {
        if (!preset) return;
        // Changes a copy and sets it as a whole, so the picks of the other owners are kept and the
        // state learns of the change.
        ChosenPresets chosen = choice.get();
        chosen.ofOwners[owner.id] = *preset;
        choice.set(std::move(chosen));
        session.applyPreset(*preset, owner);
    };
    return {read, write};
}

// The sort control is bound to a flag in the session, where false stands for size; `ownerColumn`
// reads the same flag when it fills its list.
View header(CleanupSession& session) {
    return HStack{
        {.spacing = 12},
        Button(Label(localized("Back"), "chevron.left"), [&session] { session.leaveReview(); })
            .buttonStyle(PlainActionButtonStyle{}),
        Text(localized("Review"))
            .font(ThemeFont::bodyEmphasized)
            .foreground(Theme::textPrimary)
            .accessibility({.role = Role::alert, .label = localized("Cleanup") + ", " + localized("Review")}),
        Spacer(),
        View(ModuleSegmentedControl<bool>{session.reviewSortByName,
                                          {{false, localized("Size")}, {true, localized("Name")}}})
            .accessibilityLabel(localized("Sort by")),
        ExportMenu{.formats = {ExportFormat::csv, ExportFormat::rtf},
                   .disabled = session.findings()->categories().empty(),
                   .help = localized("Save everything found as a spreadsheet (CSV) or a document (RTF)"),
                   .exportAs = [&session](ExportFormat format) { session.exportReview(format); }},
    }
        .padding({.horizontal = 16, .vertical = 10});
}

struct CategoryRow {
    // A reference and not a copy, so a row must not outlive the findings that its category belongs
    // to.
    const ReviewCategory& category;

    View body(Context&) const {
        return VStack{
            {.alignment = HorizontalAlignment::leading, .spacing = 1},
            Text(localized(category.title)).foreground(Theme::textPrimary).lineLimit(1),
            View(CategorySize{category})
                .font(ThemeFont::smallLabel)
                .monospacedDigits()
                .foreground(Theme::textSecondary),
        }
            .padding({.vertical = 2});
    }
};

View categoryColumn(CleanupSession& session, Choice choice) {
    const Binding<std::string> chosen{[&session] { return session.reviewCategoryID(); },
                                      [&session, choice](const std::string& id) {
                                          // Choosing the current category again must not go on, or
                                          // it would throw away the recorded presets.
                                          if (id == session.reviewCategoryID()) return;
                                          // The recorded picks belong to the owners of the
                                          // category that is being left, so they go before the
                                          // session switches.
                                          choice.set({});
                                          session.selectReviewCategory(id);
                                      }};
    return View(List<std::string>(chosen)
                    .accessibilityLabel(localized("Categories"))
                    .rows(session.findings()->categories(), &ReviewCategory::id,
                          [](const ReviewCategory& category) { return CategoryRow{category}; }))
        .padding(listMargin);
}

// The sizes have a fixed width and the title gives way: it shrinks to 70 percent at most and is
// then cut to one line. The preset control is disabled for a category without items, where there
// is nothing to select.
View categoryHeader(const ReviewCategory& category, CleanupSession& session, Choice choice) {
    const std::string title = localized(category.title);
    const std::string selected = localized("%@ of %@ selected", ByteText::string(session.selectedBytes(category.items)),
                                           ByteText::string(session.findings()->freedBytes(category.items)));
    return VStack{
        {.alignment = HorizontalAlignment::leading, .spacing = 8},
        HStack{
            {.spacing = 4},
            Text(title).lineLimit(1).minimumScale(0.7).frame({.maxWidth = infinity, .alignment = Alignment::leading}),
            Text(selected).monospacedDigits().fixedSize(),
        }
            .font(ThemeFont::smallLabel)
            .foreground(Theme::textSecondary),
        View(PresetControl{categoryPreset(session, choice), localized("Select in %@", title)})
            .disabled(category.items->empty()),
    }
        .padding({.horizontal = 16, .vertical = 8});
}

// Counts of zero are left out, and an empty result tells `skippedCallout` that nothing was
// skipped. With 2 folders and 0 settings files, the sentence names just "2 Apple folders".
std::string skippedText(const ReviewCategory& category) {
    std::vector<std::string> parts;
    if (category.skippedForFullDisk > 0) parts.push_back(localized("%lld Apple folders", category.skippedForFullDisk));
    if (category.skippedAppleSettings > 0)
        parts.push_back(localized("%lld Apple settings files", category.skippedAppleSettings));
    return parts.empty() ? "" : localized("Skipped without Full Disk Access: %@.", listed(parts));
}

// The dividing line comes with the callout, so neither is there when nothing was skipped.
View skippedCallout(const ReviewCategory& category, CleanupSession& session) {
    const std::string text = skippedText(category);
    if (text.empty()) return {};
    const FullDiskAccessCallout callout{text, session.access, localized("Open System Settings"),
                                        [&session] { session.startScan(); }};
    return Group{{ThemeLine{}, View(callout).padding(12)}};
}

// If the current id has no category in the findings, the pointer is null: the header and the
// callout are then left out, while the list of owners is still built.
View ownerColumn(CleanupSession& session, Choice choice) {
    const ReviewCategory* category = session.findings()->category(session.reviewCategoryID());
    const bool showsBoxes = std::ranges::count(categoriesWithOwnerBoxes, session.reviewCategoryID()) > 0;
    const auto row = [&session, showsBoxes](const ReviewOwner& owner) { return OwnerRow{owner, session, showsBoxes}; };
    const auto& owners = session.reviewOwners();
    // Sorting by name makes a sorted list for display; otherwise the owners appear in the order in
    // which the session holds them.
    return VStack{
        {.spacing = 0},
        when(category != nullptr, [&] { return Group{{categoryHeader(*category, session, choice), ThemeLine{}}}; }),
        View(List<std::string>(session.reviewOwnerID)
                 .accessibilityLabel(localized("Apps"))
                 .rows(session.reviewSortByName ? sortedByName(owners) : owners, &ReviewOwner::id, row))
            .padding(listMargin),
        when(category != nullptr, [&] { return skippedCallout(*category, session); }),
    };
}

View detail(CleanupSession& session, Choice choice) {
    const auto& owners = session.reviewOwners();
    // The chosen id can be without a match in the present owners, for example when none is chosen
    // yet, so the end of the list must be checked before the owner is used.
    const auto owner = std::ranges::find(owners, session.reviewOwnerID.get(), &ReviewOwner::id);
    if (owner == owners.end())
        return Text(localized("Select an app"))
            .foreground(Theme::textSecondary)
            .frame({.maxWidth = infinity, .maxHeight = infinity});
    // Ties the view's identity to the owner, so that the detail of another owner counts as another
    // view.
    return View(OwnerDetail{*owner, session, ownerPreset(session, choice, *owner)}).id(owner->id);
}

/// Says what the last clean from here has left.
ModuleNotice cleanNotice(CleanupSession& session) {
    // Both the flag and a report are needed: the flag says that the notice is due, and the report
    // supplies its text.
    const auto read = [&session]() -> std::optional<ModuleNoticeText> {
        if (!session.showsCleanNotice || !session.report()) return {};
        return CleanTexts::reviewNotice(*session.report(), CleanTexts::Retry::pressClean);
    };
    // Only closing matters here. It lowers the flag and leaves the report in place, so the same
    // notice does not come up again by itself.
    const auto write = [&session](const std::optional<ModuleNoticeText>& notice) {
        if (!notice) session.showsCleanNotice = false;
    };
    return {{read, write}, "exclamationmark", localized("OK")};
}

} // namespace

View CleanerReviewView::body(Context& context) const {
    const auto confirmClean = context.state(false);
    // Lives here, above the columns, because the category header and the owner detail both read
    // and change it; a separate state in each would let their lit presets drift apart.
    const Choice choice = context.state(ChosenPresets());
    // The first two columns have fixed widths, and the detail takes the space that is left. The
    // bar and the confirmation share `confirmClean`.
    return VStack{
        {.spacing = 0},
        header(session),
        ThemeLine{},
        HStack{
            {.spacing = 0},
            categoryColumn(session, choice).frame({.width = 200}),
            ThemeLine{.vertical = true},
            ownerColumn(session, choice).frame({.width = 280}),
            ThemeLine{.vertical = true},
            detail(session, choice).frame({.maxWidth = infinity}),
        },
        CleanBar{session, false, confirmClean},
    }
        .modifier(CleanConfirmation{session, confirmClean})
        .modifier(cleanNotice(session));
}

} // namespace norvale
