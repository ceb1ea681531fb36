#pragma once

#include "View.h"

namespace mac {

struct HStackOptions {
    VerticalAlignment alignment = VerticalAlignment::center;
    double spacing = 8;
};
struct VStackOptions {
    HorizontalAlignment alignment = HorizontalAlignment::center;
    double spacing = 8;
};

/// Side by side: `HStack{{.spacing = 4}, Symbol("checkmark"), Text("Done")}`. Written with outer braces, long lists are
/// laid out well by clang-format; `HStack({.spacing = 4}, views)` takes a vector.
struct HStack : View {
    HStack(HStackOptions options, Children children);
    template <class... Views>
        requires AllViews<Views...>
    HStack(HStackOptions options, Views&&... views) : HStack(options, Children::of(std::forward<Views>(views)...)) {}
    HStack(Children children) : HStack(HStackOptions{}, std::move(children)) {}
};

/// One below the other.
struct VStack : View {
    VStack(VStackOptions options, Children children);
    template <class... Views>
        requires AllViews<Views...>
    VStack(VStackOptions options, Views&&... views) : VStack(options, Children::of(std::forward<Views>(views)...)) {}
    VStack(Children children) : VStack(VStackOptions{}, std::move(children)) {}
};

/// One above the other, the last in front.
struct ZStack : View {
    ZStack(Alignment alignment, Children children);
    template <class... Views>
        requires AllViews<Views...>
    ZStack(Alignment alignment, Views&&... views) : ZStack(alignment, Children::of(std::forward<Views>(views)...)) {}
    ZStack(Children children) : ZStack(Alignment::center, std::move(children)) {}
};

/// Takes all the room that the others leave.
struct Spacer : View {
    explicit Spacer(double minLength = 8);
};

/// A thin line across the stack.
struct Divider : View {
    Divider();
};

/// Several views that count as neighbours in the container around them.
struct Group : View {
    Group(Children children);
};

/// A view for each element, known by an id: `ForEach(items, &Item::id, [&](const Item& item) { return Row{item}; })`.
struct ForEach : View {
    template <class Range, class Id, class Make>
    ForEach(const Range& range, Id id, Make make) {
        std::vector<std::pair<std::uint64_t, View>> views;
        for (const auto& element : range) {
            auto&& key = std::invoke(id, element);
            views.emplace_back(std::hash<std::remove_cvref_t<decltype(key)>>{}(key), View(make(element)));
        }
        set(std::move(views));
    }

private:
    void set(std::vector<std::pair<std::uint64_t, View>> views);
};

} // namespace mac
