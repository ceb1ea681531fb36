#pragma once

#include <algorithm>
#include <iterator>
#include <span>
#include <vector>

namespace norvale {

/// Gives the neighbours that are alike to `work`, one run after another, as a span.
template <class Element, class IsAlike, class Work>
void forEachRun(std::vector<Element>& elements, IsAlike isAlike, Work work) {
    for (auto start = elements.begin(); start != elements.end();) {
        const auto end = std::find_if_not(std::next(start), elements.end(),
                                          [&](const Element& next) { return isAlike(*start, next); });
        work(std::span(start, end));
        start = end;
    }
}

} // namespace norvale
