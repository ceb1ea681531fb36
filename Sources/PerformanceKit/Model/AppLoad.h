#pragma once

#include "Load.h"
#include "OpenApp.h"

#include <optional>

namespace norvale {

/// An app, or a program outside of any, with all its processes.
struct AppLoad {
    std::string id; ///< the path of the app, or of the program
    std::string name;
    Load load;
    ProcessLoad heaviestProcess; ///< by memory
    double awakeSeconds = 0;     ///< of the process that has run the longest
    /// The app itself, if the user can quit it here: not one of the system's, nor this app.
    std::optional<OpenApp> quittable;
    bool isSystem = false; ///< one of the system's programs, and nothing that can be quit

    bool operator==(const AppLoad&) const = default;
};

} // namespace norvale
