#pragma once

#include <string>
#include <vector>

namespace norvale {

/// One line of a notice: an item's name, and its size or a reason.
struct ModuleNoticeRow {
    std::string title, detail;
    bool operator==(const ModuleNoticeRow&) const = default;
};

/// What a session wants to tell the user. It keeps an optional one, the screen shows it with `ModuleNotice`, and
/// closing the dialog clears it.
struct ModuleNoticeText {
    std::string title, message;
    std::vector<ModuleNoticeRow> rows;
    bool operator==(const ModuleNoticeText&) const = default;
};

} // namespace norvale
