#pragma once

#include <unordered_map>

#include "Context.h"

namespace mac {

/// What `Group` and `ForEach` hold: views with their ids.
struct GroupDescription final : Description {
    std::vector<std::pair<std::uint64_t, View>> views;

    explicit GroupDescription(std::vector<std::pair<std::uint64_t, View>> given) : views(std::move(given)) {}

    bool isGroup() const override { return true; }
    std::unique_ptr<Element> build(Context&) const override { return nullptr; }
    void buildInto(Context& context, std::vector<std::unique_ptr<Element>>& elements) const override {
        forEach([&](const View& view, std::uint64_t number) { context.buildInto(view, number, elements); });
    }

    /// Each view with the number that ties its state to its id. Equal ids get states of their own all the same.
    template <class Visit>
    void forEach(Visit visit) const {
        std::unordered_map<std::uint64_t, std::uint64_t> seen;
        for (auto& [id, view] : views)
            visit(view, Context::mix(id, seen[id]++));
    }
};

} // namespace mac
