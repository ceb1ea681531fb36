/*
 * Holds the building blocks that the sections of the overview share, so that their cards look
 * alike. A PerformanceSectionView stacks title, detail and content; the content is usually made of
 * OverviewCards, whose icon, texts and figures come from the card functions below.
 */
#include "OverviewParts.h"

#include "PerformancePresentation.h"

#include <CommonUI/ModuleCard.h>
#include <Text/Localized.h>
#include <Text/Numbers.h>

namespace norvale {

// The detail is read inside the lambda, because as a plain argument it would be dereferenced even
// when there is none.
View PerformanceSectionView::body(Context&) const {
    return VStack{
        {.alignment = HorizontalAlignment::leading, .spacing = 8},
        Text(title).font(Font::headline),
        when(detail.has_value(), [&] { return cardDetail(*detail); }),
        Group(content),
    };
}

// The texts take all the width that is left, which pushes the trailing figures and buttons to the
// right edge.
View OverviewCard::body(Context&) const {
    return HStack{
        {.spacing = 12},
        icon,
        VStack({.alignment = HorizontalAlignment::leading, .spacing = 3}, texts)
            .frame({.maxWidth = infinity, .alignment = Alignment::leading}),
        Group(trailing),
    }
        .modifier(ModuleCard{})
        .accessibility({.ownsControls = true});
}

View EmptyRow::body(Context&) const {
    return OverviewCard{cardSymbol("checkmark.circle", Theme::textSecondary),
                        {Text(text).foreground(Theme::textSecondary).fixedSize(false, true)}};
}

// The fixed width lets the texts of cards with different symbols begin at the same place.
View cardSymbol(const std::string& symbol, Color color) {
    return Symbol(symbol).font(Font::title3).foreground(color).frame({.width = 28});
}

View cardDetail(const std::string& text) {
    return Text(text).font(Font::callout).foreground(Theme::textSecondary).fixedSize(false, true);
}

View cardFigures(const std::string& first, const std::string& second) {
    return VStack{
        {.alignment = HorizontalAlignment::trailing, .spacing = 3},
        Text(first),
        Text(second).font(Font::callout).foreground(Theme::textSecondary),
    }
        .monospacedDigits()
        .fixedSize();
}

View loadText(const Load& load) {
    return cardFigures(PerformancePresentation::memoryText(load.memoryBytes),
                       localized("%@ CPU", mac::percent(load.currentCPU)));
}

} // namespace norvale
