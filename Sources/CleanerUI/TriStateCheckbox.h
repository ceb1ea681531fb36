#pragma once

#include <CommonUI/ModuleCheckbox.h>

#include <SectionKit/ItemSelection.h>

namespace norvale {

/// The checkbox of a list of items.
struct TriStateCheckbox {
    SelectionState state;
    std::function<void()> action;

    View body(Context&) const {
        using Mark = ModuleCheckbox::Mark;
        const Mark mark = state == SelectionState::all    ? Mark::on
                          : state == SelectionState::some ? Mark::mixed
                                                          : Mark::off;
        return ModuleCheckbox{mark, action};
    }
};

} // namespace norvale
