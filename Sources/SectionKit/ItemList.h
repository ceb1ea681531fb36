#pragma once

#include <cstdint>
#include <memory>
#include <vector>

namespace norvale {

/// A found item by its place in what a search found: numbers are cheap to keep, to sum up and to sort, also by the tens
/// of thousands.
using ItemNumber = std::uint32_t;

/// Never null; copies share the numbers, so views and their closures can keep one.
using ItemList = std::shared_ptr<const std::vector<ItemNumber>>;

inline ItemList itemList(std::vector<ItemNumber> numbers = {}) {
    return std::make_shared<const std::vector<ItemNumber>>(std::move(numbers));
}

} // namespace norvale
