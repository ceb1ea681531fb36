#pragma once

#include "PrivacySource.h"

#include <Data/JsonForward.h>

#include <array>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace norvale {

/// One profile of Chrome, as the file "Local State" and the profile's own "Preferences" describe it.
struct ChromiumProfile {
    std::string folder;
    std::string name; ///< as Chrome shows it
    TraceSync historySync = TraceSync::unknown;
    TraceSync formSync = TraceSync::unknown;

    /// Both hold the open and the closed tabs, and Chrome reads either.
    static constexpr std::array<std::string_view, 2> tabFolders{"Sessions", "Sessions_Encrypted"};
    static const std::set<PrivacyTraceKind> removableKinds;

    /// The profiles that "Local State" lists, by their folders' names. Nothing when it has another shape.
    static std::optional<std::vector<ChromiumProfile>> discover(const std::string& dataFolder,
                                                                const mac::Json& localState);

    /// What the profile keeps. Reads its databases and measures its folders: for workers. Writes only to undo what a
    /// crash left half done, as Chrome would at its next start.
    std::vector<PrivacyTrace> countTraces() const;
};

} // namespace norvale
