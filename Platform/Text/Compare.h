#pragma once

#include <algorithm>
#include <compare>
#include <functional>
#include <numeric>
#include <ranges>
#include <string>
#include <string_view>
#include <vector>

namespace mac {

/// The Finder's order: ignores case, runs of digits count by their value.
std::strong_ordering compareLikeFinder(std::string_view left, std::string_view right);

/// Texts in the Finder's order have keys in the order of their bytes. Faster than comparing when a text is compared
/// many times.
std::string finderSortKey(std::string_view text);

/// Sorts a vector in the Finder's order of the texts that `name` gives; equal ones keep their places.
template <class Element, class Name = std::identity>
void sortLikeFinder(std::vector<Element>& elements, Name name = {});

/// Finds the words that a person typed, ignoring case and accents. An empty query is contained nowhere.
class TextSearch {
public:
    explicit TextSearch(std::string_view query);
    bool isIn(std::string_view text) const;
    bool isAtStartOf(std::string_view text) const;

private:
    std::string folded_;
};

bool equalIgnoringCase(std::string_view left, std::string_view right);
std::string lowercased(std::string_view text);
std::string uppercased(std::string_view text);

template <class Element, class Name>
void sortLikeFinder(std::vector<Element>& elements, Name name) {
    std::vector<std::pair<std::string, size_t>> order;
    order.reserve(elements.size());
    for (const Element& element : elements)
        order.emplace_back(finderSortKey(std::invoke(name, element)), order.size());
    std::ranges::sort(order);
    std::vector<Element> sorted;
    sorted.reserve(elements.size());
    for (const auto& [key, index] : order)
        sorted.push_back(std::move(elements[index]));
    elements = std::move(sorted);
}

} // namespace mac
