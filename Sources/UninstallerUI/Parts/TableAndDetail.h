#pragma once

#include <CommonUI/Views.h>

#include <string>

namespace norvale {

/// A table, what is selected in it at its right, and the bar below both.
struct TableAndDetail {
    View table, detail, bar;
    View body(Context&) const;
};

/// Above a group of files in the detail's list.
View listTitle(const std::string& title);

/// In place of a table that isn't there yet.
View busyView(const std::string& text);

} // namespace norvale
