#pragma once

#include <CommonUI/Views.h>
#include <PerformanceKit/Load.h>

namespace norvale {

/// A titled part of the overview.
struct PerformanceSectionView {
    std::string title;
    std::optional<std::string> detail;
    Children content;
    View body(Context& context) const;
};

/// A card: what it is about, what there is to say, and at the right its figures and buttons.
struct OverviewCard {
    View icon;
    Children texts;
    Children trailing = {};
    View body(Context& context) const;
};

/// In place of an empty list.
struct EmptyRow {
    std::string text;
    View body(Context& context) const;
};

/// The symbol of a card that is about no app.
View cardSymbol(const std::string& symbol, Color color);

/// Says more below a card's title, in as many lines as it takes.
View cardDetail(const std::string& text);

/// Two figures, the second one smaller.
View cardFigures(const std::string& first, const std::string& second);

/// Memory and processor.
View loadText(const Load& load);

} // namespace norvale
