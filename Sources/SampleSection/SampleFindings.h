#pragma once

#include <SectionKit/ItemSelection.h>

#include <cstdint>
#include <string>
#include <vector>

namespace norvale {

struct SampleFile {
    ItemNumber number = 0; ///< its place among the findings
    std::string path;
    std::string folder; ///< as a row shows it: "Documents › Plans"
    std::int64_t bytes = 0;
    std::uint32_t nameRank = 0; ///< in the Finder's order: comparing texts would take long at each sorting

    std::string name() const;
};

/// What a search found, the largest file first. Made on a worker and never changed: what was moved away since is a
/// selection of the same numbers.
struct SampleFindings {
    std::string root;
    std::vector<SampleFile> files;
    std::vector<std::string> privacySkips;

    /// The numbers of the files that lie, or lay, at these paths.
    std::vector<ItemNumber> numbers(const std::vector<std::string>& paths) const;
};

} // namespace norvale
