#pragma once

#include <SectionKit/TrashRemovalFlow.h>

#include "Views.h"

namespace norvale {

/// The first page of a removal's sheet: what goes to the Trash, how much that is, and whether the user wants it.
struct RemovalConfirmation {
    TrashRemovalFlow& removal;
    std::string title;
    /// What goes: a `RemovalList`, for example.
    View items;
    std::string totalTitle;
    std::int64_t totalBytes = 0;
    /// What else there is to decide or to warn of, above and below the total.
    View choice = {}, warning = {};
    std::string note;
    /// Starts the removal.
    std::function<void()> confirm;

    View body(Context& context) const;
};

/// The files that go. There may be thousands, so only the visible rows are built.
struct RemovalList {
    struct Row {
        /// 16 points wide, if there is one.
        View icon;
        std::string name;
        /// Beside the name.
        std::string folder;
        std::int64_t bytes = 0;
        /// Shown when the pointer rests on the row.
        std::string path;
    };

    std::size_t count = 0;
    std::function<Row(std::size_t)> row;
    double height = 260;

    View body(Context& context) const;
};

} // namespace norvale
