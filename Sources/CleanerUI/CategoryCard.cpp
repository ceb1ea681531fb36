/*
 * Draws one category of the results as a card with two separate actions. The checkbox toggles all
 * of the category's items in the session, while a click on the card opens the review at this
 * category. The checkbox state is worked out from the session's selection on each call of body(),
 * so the card stores nothing that could differ from it.
 */
#include "CategoryCard.h"

#include "CategorySize.h"
#include "TriStateCheckbox.h"

#include <CommonUI/ModuleCard.h>
#include <CommonUI/ModulePaletteStyle.h>
#include <CommonUI/ModuleTile.h>
#include <CommonUI/Theme.h>
#include <CommonUI/ThemeFont.h>
#include <Text/Lists.h>
#include <Text/Localized.h>

namespace norvale {
namespace {

struct CategorySymbol {
    std::string_view category, symbol;
};

// The keys are matched against ReviewCategory::id, so an entry has to be spelled exactly like the
// ID.
constexpr CategorySymbol categorySymbols[] = {
    {.category = "systemJunk", .symbol = "gearshape.2"},
    {.category = "developerJunk", .symbol = "hammer"},
    {.category = "aiClutter", .symbol = "brain"},
    {.category = "mailAttachments", .symbol = "paperclip"},
    {.category = "trash", .symbol = "trash"},
};

// A category without an entry gets the folder symbol, so a new one can be shown before it has its
// own.
std::string symbolOf(std::string_view category) {
    const auto found = std::ranges::find(categorySymbols, category, &CategorySymbol::category);
    return std::string(found == std::end(categorySymbols) ? "folder" : found->symbol);
}

std::string groupTitles(const ReviewCategory& category) {
    std::vector<std::string> titles;
    for (const ReviewSection& section : category.sections)
        titles.push_back(localized(section.group->rule.title));
    return joinedTexts(titles, ", ");
}

} // namespace

View CategoryCard::body(Context& context) const {
    constexpr double twoLines = 26; // also for a single one, so that cards side by side are equally high
    const SelectionState state = session.selection().stateOf(category.items);
    const std::string title = localized(category.title);
    // Both actions run later than body(), so they copy what they need of `category`. The session
    // is held by reference and must outlive the card.
    const auto toggle = [&session = session, items = category.items] { session.toggle(items); };
    const auto open = [&session = session, id = category.id] { session.openReview(id); };
    // Without items there is nothing to select, so the checkbox is disabled; the card itself can
    // still be opened.
    const View head = HStack{
        {.spacing = 12},
        ModuleTile{symbolOf(category.id)},
        Text(title)
            .font(ThemeFont::bodyEmphasized)
            .foreground(Theme::textPrimary)
            .lineLimit(1)
            .frame({.maxWidth = infinity, .alignment = Alignment::leading}),
        View(TriStateCheckbox{state, toggle})
            .accessibilityLabel(localized("Select %@", title))
            .disabled(category.items->empty()),
    };
    // The card is a stack and not a button, so its role, label and press action are set by hand
    // for assistive technology. The size takes the module's colour as soon as anything in the
    // category is selected.
    return VStack{
        {.alignment = HorizontalAlignment::leading, .spacing = 8},
        head,
        View(CategorySize{category})
            .font(ThemeFont::title2)
            .monospacedDigits()
            .foreground(state == SelectionState::none ? Theme::textSecondary : context[modulePalette].text),
        Text(groupTitles(category))
            .font(ThemeFont::smallLabel)
            .foreground(Theme::textSecondary)
            .lineLimit(2)
            .frame({.minHeight = twoLines, .alignment = Alignment::topLeading}),
    }
        .modifier(ModuleCard{.minHeight = 124})
        .onTap(open)
        .accessibility({.role = Role::button, .label = localized("Review %@", title), .press = open});
}

} // namespace norvale
