#pragma once

#include <string>
#include <vector>

#include <Views/View.h>

namespace mac::settings {

/// A part of a page: a heading, what it is about, and a box around its rows.
struct SettingsSection {
    std::string title, explanation;
    View rows;

    View body(Context& context) const;
};

/// A row of such a box, with a line above it unless it is the first.
View settingsRow(View content, bool isFirst);

/// Switches that a program of the Mac lists and turns:
///
///     COMMAND                   prints one a line: "on" or "off", a blank, its id and, after a tab, perhaps a name
///     COMMAND allow|refuse ID   turns one
struct SwitchList {
    std::string title, explanation;
    std::vector<std::string> command;
    bool listsPrograms = true; ///< which have icons

    View body(Context& context) const;
};

} // namespace mac::settings
