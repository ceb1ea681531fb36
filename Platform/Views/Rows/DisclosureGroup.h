#pragma once

#include "View.h"

namespace mac {

/// A line with a triangle. A click on it shows or hides what is below, which is made only while it is shown:
///
///     DisclosureGroup{Text("3 snapshots"), showsSnapshots, [=] { return SnapshotDates{dates}; }}
///
/// In a `List`, use its `group` for rows that fold away.
struct DisclosureGroup {
    View label;
    Binding<bool> isOpen;
    std::function<View()> content;

    View body(Context& context) const;
};

/// The line alone.
struct DisclosureLabel {
    View label;
    Binding<bool> isOpen;

    View body(Context& context) const;
};

/// The triangle alone: down while open.
View disclosureTriangle(bool isOpen);

} // namespace mac
