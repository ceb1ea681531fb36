#pragma once

#include "Edition.h"

#include <Data/Dates.h>
#include <Services/Bundle.h>

#include <optional>
#include <string>

namespace norvale {

/// The facts about the running program, gathered once at launch. What can't be told has a fallback text.
struct AppEnvironment {
    Edition edition;
    bool isSandboxed;
    std::string appName;
    std::string bundleIdentifier;
    std::string version;
    std::string build;
    std::optional<mac::Date> executableDate;

    static AppEnvironment of(Edition edition, const mac::Bundle& bundle = mac::Bundle::main());

    /// The name that the user sees: also the name of the log folders.
    static std::string appNameOf(const mac::Bundle& bundle);
    static bool detectSandbox();
    static std::string architecture();

    bool sandboxMatchesEdition() const { return isSandboxed == requiresSandbox(edition); }

    /// The line that the log of each launch begins with.
    std::string launchSummary() const;
};

} // namespace norvale
