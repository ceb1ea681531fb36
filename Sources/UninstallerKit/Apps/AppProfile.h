#pragma once

#include "InstalledApp.h"

#include <set>
#include <string>
#include <string_view>
#include <vector>

namespace norvale {

/// Every key by which an app's files can be recognised.
struct AppProfile {
    /// A program or bundle that an app carries inside.
    struct EmbeddedBundle {
        std::optional<std::string> identifier;
        std::optional<std::string> executable;

        bool operator==(const EmbeddedBundle&) const = default;
    };

    InstalledApp app;
    std::vector<std::string> identifiers; ///< the app's own first
    std::vector<std::string> appGroups;
    std::set<std::string, std::less<>> matchNames; ///< name keys of the app's names
    std::vector<std::string> executableNames;      ///< the app's own first

    /// Reads property lists and signatures in the app: for workers. What can't be read adds nothing.
    static AppProfile of(InstalledApp app);

    /// All its names, without a number at their end: "Longhand 5" may go on with the folder "Longhand".
    static std::vector<std::string> namesWithoutNumber(const InstalledApp& app);

    static std::vector<EmbeddedBundle> embeddedBundles(const std::string& app);
    static std::vector<std::string> applicationGroups(const std::string& app);

    /// The text's letters, marks and digits.
    static std::string alphanumericForm(std::string_view text);
    /// Names that say nothing about whose a file is: "helper", "cache".
    static bool isGenericName(std::string_view key);
    /// The text in lower case and alphanumeric form; nothing when that is too short or too generic to tell an app.
    static std::optional<std::string> nameKey(std::string_view text);
};

} // namespace norvale
