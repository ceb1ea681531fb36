#pragma once

#include "ItemList.h"

#include <algorithm>

namespace norvale {

/// How much of a list is selected, as its checkbox shows it. Of an empty list nothing is.
enum class SelectionState { all, some, none };

/// Which of the found items are selected.
class ItemSelection {
public:
    ItemSelection() = default;
    explicit ItemSelection(std::size_t itemCount) : isSelected_(itemCount) {}

    bool contains(ItemNumber item) const { return isSelected_[item]; }
    std::size_t count() const { return count_; }
    std::size_t countIn(const ItemList& items) const {
        return std::ranges::count_if(*items, [this](ItemNumber item) { return contains(item); });
    }
    SelectionState stateOf(const ItemList& items) const {
        const std::size_t selected = countIn(items);
        if (selected == 0) return SelectionState::none;
        return selected == items->size() ? SelectionState::all : SelectionState::some;
    }

    void set(ItemNumber item, bool isSelected) {
        if (isSelected_[item] == isSelected) return;
        isSelected_[item] = isSelected;
        isSelected ? ++count_ : --count_;
    }
    void set(const ItemList& items, bool isSelected) {
        for (ItemNumber item : *items)
            set(item, isSelected);
    }

    bool operator==(const ItemSelection&) const = default;

private:
    std::vector<bool> isSelected_;
    std::size_t count_ = 0;
};

} // namespace norvale
