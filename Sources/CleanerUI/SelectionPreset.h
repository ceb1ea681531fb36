#pragma once

#include "ReviewSection.h"
#include <SectionKit/ItemSelection.h>

namespace norvale {

/// What the user can select at once, among the items of an app or of a category.
enum class SelectionPreset { all, none, safe };

/// A preset takes all items of a section, or none.
inline bool selects(SelectionPreset preset, const ReviewSection& section) {
    return preset == SelectionPreset::all || (preset == SelectionPreset::safe && isSafe(*section.group));
}

inline void apply(SelectionPreset preset, const std::vector<ReviewSection>& sections, ItemSelection& selection) {
    for (const ReviewSection& section : sections)
        selection.set(section.items, selects(preset, section));
}

/// Whether applying the preset would change nothing.
inline bool matches(SelectionPreset preset, const std::vector<ReviewSection>& sections,
                    const ItemSelection& selection) {
    return std::ranges::all_of(sections, [&](const ReviewSection& section) {
        return selection.countIn(section.items) == (selects(preset, section) ? section.items->size() : 0);
    });
}

} // namespace norvale
