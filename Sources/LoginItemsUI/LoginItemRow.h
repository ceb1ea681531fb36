#pragma once

#include <LoginItemsKit/LoginItem.h>

namespace norvale {

/// A login item as the table and the exported list show it.
struct LoginItemRow {
    LoginItem item;
    std::size_t copy = 0; ///< tells items with the same id apart, such as an app that is listed twice

    /// That of the item, unless it is a copy.
    std::string id() const { return copy == 0 ? item.id : item.id + " #" + std::to_string(copy); }
    const std::string& name() const { return item.name; }
    /// "–" when nobody is known.
    std::string developer() const;
    std::string kindText() const;
    /// "At login, On a schedule"
    std::string startsText() const;
    /// "Off · Running"
    std::string statusText() const;
    /// What that means, in a sentence.
    std::string statusHelp() const;

    bool operator==(const LoginItemRow&) const = default;
};

} // namespace norvale
