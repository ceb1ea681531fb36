#pragma once

#include "DisclosureGroup.h"
#include "RowParts.h"

namespace mac {

/// Rows below each other, with sections if need be; any view can be a row. Only visible rows are built.
///
///     List<std::string>(session.reviewOwnerID)
///         .rows(session.reviewOwners, &ReviewOwner::id, [=](const ReviewOwner& owner) { return OwnerRow{owner}; })
///
/// Ids need `std::hash`, `==` and `<`, and no two rows have the same. Typed letters go to the element with that `name`;
/// a last argument of `rows` says which text to look for instead.
template <class Id>
class List {
public:
    explicit List(RowChoice<Id> selection = {}) : choice_(std::move(selection)) {}

    /// Adds a row for each element.
    template <class Items, class IdOf, class Make, class NameOf = RowName>
    List rows(Items&& items, IdOf idOf, Make make, NameOf nameOf = {}) && {
        auto shared = rowItems(std::forward<Items>(items));
        parts_.push_back({.size = [shared] { return shared->size(); },
                          .id = [shared, idOf](std::size_t i) -> Id { return std::invoke(idOf, (*shared)[i]); },
                          .identity = [shared, idOf](std::size_t i) { return rowIdentity<Id>(idOf, (*shared)[i]); },
                          .view = [shared, make](std::size_t i) { return View(make((*shared)[i])); },
                          .name = [shared, nameOf](std::size_t i) { return std::invoke(nameOf, (*shared)[i]); }});
        return std::move(*this);
    }
    List row(Id id, View view, std::string name = {}) && {
        parts_.push_back({.id = [id](std::size_t) { return id; },
                          .identity = [id](std::size_t) { return std::hash<Id>{}(id); },
                          .view = [view](std::size_t) { return view; },
                          .name = [name](std::size_t) { return name; }});
        return std::move(*this);
    }
    /// A row that can't be selected, above those that follow.
    List header(View view) && {
        parts_.push_back({.view = [view](std::size_t) { return view; }});
        return std::move(*this);
    }
    /// A header with a triangle that shows and hides the rows of its elements.
    ///
    ///     .group(Text("Stays on your Mac (12)"), showsStaying, staying, &Item::path, [](auto& item) { return … })
    template <class Items, class IdOf, class Make, class NameOf = RowName>
    List group(View label, Binding<bool> isOpen, Items&& items, IdOf idOf, Make make, NameOf nameOf = {}) && {
        auto list = std::move(*this)
                        .header(DisclosureLabel{std::move(label), isOpen})
                        .rows(std::forward<Items>(items), idOf, make, nameOf);
        auto& size = list.parts_.back().size;
        size = [isOpen, all = std::move(size)] { return isOpen.get() ? all() : 0; };
        return list;
    }
    List actions(RowActions<Id> actions) && {
        actions_ = std::move(actions);
        return std::move(*this);
    }
    List scrolling(RowScrolling scrolling) && {
        scrolling_ = std::move(scrolling);
        return std::move(*this);
    }
    /// What a screen reader calls the whole list.
    List accessibilityLabel(std::string label) && {
        label_ = std::move(label);
        return std::move(*this);
    }

    View body(Context& context) const {
        Rows rows = rowsOf(parts_, choice_, actions_, scrolling_, context.tree());
        rows.label = label_;
        return rowArea(std::move(rows));
    }

private:
    RowChoice<Id> choice_;
    RowActions<Id> actions_;
    RowScrolling scrolling_;
    std::string label_;
    std::vector<RowPart<Id>> parts_;
};

} // namespace mac
