#pragma once

#include "UninstallerSession.h"

#include <CommonUI/Views.h>

#include <string>

/// What the sheets of an uninstall and of a leftovers removal share.
namespace norvale {

/// Title and buttons always stay in sight; the list takes the room that the notes leave, and both scroll if they must.
struct FlowSheet {
    std::string title, summary; ///< the summary may be empty
    View list;
    Children notes;
    View buttons;
    View body(Context&) const;
};

View sheetTitle(const std::string& title);

/// Cancel, which Escape presses, too.
View cancelButton(std::function<void()> action);

/// Something goes on that nobody can stop.
View waitingView(const std::string& text);

/// Show Trash, Put Back while that can be done, and Done.
struct ResultButtons {
    UninstallerSession& session;
    bool isDryRun;
    const UninstallRecord* record; ///< what can be put back
    const RestoreReport* restored; ///< how that went
    std::function<void()> done;
    View body(Context&) const;
};

} // namespace norvale
