#pragma once

#include "ModulePaletteStyle.h"

namespace norvale {

/// The titles in a pill of glass, and a highlight that slides to the chosen one. Nothing is lit when `selected` is none
/// of them.
struct SegmentRow {
    std::vector<std::string> titles;
    std::optional<size_t> selected;
    std::function<void(size_t)> select;
    View body(Context& context) const;
};

/// One of a few values: `ModuleSegmentedControl<Order>{order, {{Order::size, "Size"}, {Order::name, "Name"}}}`.
template <std::equality_comparable Value>
struct ModuleSegmentedControl {
    struct Option {
        Value value;
        std::string title;
    };
    Binding<Value> selection;
    std::vector<Option> options;

    View body(Context&) const {
        SegmentRow row;
        Value current = selection.get();
        for (const Option& option : options) {
            if (option.value == current && !row.selected) row.selected = row.titles.size();
            row.titles.push_back(option.title);
        }
        row.select = [selection = selection, options = options](size_t index) { selection.set(options[index].value); };
        return row;
    }
};

} // namespace norvale
