#pragma once

#include <optional>
#include <string>

namespace norvale {

/// Whose a found item is: an app, macOS, or "Other".
struct ItemOwner {
    std::string id;                  ///< "name:parlour", "other"
    std::string name;                ///< for showing
    std::optional<std::string> icon; ///< the file or app whose icon stands for the owner
    bool isNotInstalled = false;     ///< an app that is known, but gone
    bool isOther = false;            ///< nobody is known

    bool operator==(const ItemOwner&) const = default;
};

} // namespace norvale
