#pragma once

#include "Views.h"
#include <SectionKit/TrashRemovalFlow.h>

namespace norvale {

/// What the sheet of a removal shows while it runs.
struct TrashProgressView {
    /// The section's line about what happens now.
    std::string text;
    TrashRemovalFlow& removal;
    View body(Context& context) const;
};

/// The same for sections that count what they move.
struct CountedProgressView {
    std::int64_t done, total;
    std::string stopHelp;
    std::function<void()> stop;
    View body(Context& context) const;

    /// Of a removal that moves `count` items.
    static CountedProgressView of(TrashRemovalFlow& removal, std::size_t count, const std::string& stopHelp);
};

/// What it shows when the removal has ended.
struct TrashResultView {
    std::optional<TrashRemoval> removal;
    TrashNoun noun;
    /// This removal's entry as it now stands in the history, null once it has left it: the button Put Back is gone with
    /// it.
    const TrashRecord* record;
    TrashHistoryModel& trash;
    std::function<void()> done;
    View body(Context& context) const;
};

} // namespace norvale
