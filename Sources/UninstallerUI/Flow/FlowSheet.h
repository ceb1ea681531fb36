#pragma once

#include "UninstallHistory.h"

#include <CommonUI/Views.h>

#include <functional>
#include <optional>
#include <string>

/// What the sheets of an uninstall and of a leftovers removal share.
namespace norvale {

/// Title and buttons always stay in sight; the list takes the room that the notes leave, and both scroll if they must.
struct FlowSheet {
    std::string title, summary; ///< the summary may be empty
    View rows;
    Children notes;
    View buttons;
    View body(Context&) const;
};

/// An app in the list, with a line about it.
View appLine(const std::string& name, View icon, View detail, View trailing = {});

View sheetTitle(const std::string& title);

/// Cancel, which Escape presses, too.
View cancelButton(std::function<void()> action);

/// Something goes on that nobody can stop.
View waitingView(const std::string& text);

/// Show Trash, Put Back while that can be done, and Done.
struct ResultButtons {
    UninstallHistory& history;
    std::optional<mac::Uuid> recordID; ///< of what can be put back
    std::string putBackHelp;
    bool isDryRun;
    std::function<void()> done;
    View body(Context&) const;
};

} // namespace norvale
