/*
 * Gives a file's display name from its path, and turns paths into item numbers in the order of the
 * findings, not of the paths given.
 */
#include "SampleFindings.h"

#include <Files/Path.h>

#include <unordered_set>

namespace norvale {

std::string SampleFile::name() const { return mac::lastComponent(path); }

std::vector<ItemNumber> SampleFindings::numbers(const std::vector<std::string>& paths) const {
    // Hashed once, so that each file costs one lookup; a path given twice still yields its number
    // once.
    const std::unordered_set<std::string> wanted(paths.begin(), paths.end());
    std::vector<ItemNumber> result;
    for (const SampleFile& file : files)
        if (wanted.contains(file.path)) result.push_back(file.number);
    return result;
}

} // namespace norvale
