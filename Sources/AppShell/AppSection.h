#pragma once

#include <CommonUI/ModulePalette.h>

#include <string>
#include <string_view>
#include <vector>

namespace norvale {

/// In the order of the sidebar and of the Window menu.
enum class AppSection {
    cleanup,
    uninstaller,
    largeFiles,
    duplicates,
    similarImages,
    spaceLens,
    performance,
    maintenance,
    privacy,
};

struct SectionFacts {
    /// Names the section in the log.
    std::string_view name;
    /// In English; `titleOf` gives the user's language.
    std::string_view title;
    std::string_view symbol;
    std::string_view helpTopicID;
    ModulePalette palette;
};

SectionFacts factsOf(AppSection section);
std::string titleOf(AppSection section);

/// Maintenance works through the helper, which only the direct edition has.
std::vector<AppSection> visibleSections(bool hasHelper);

} // namespace norvale
