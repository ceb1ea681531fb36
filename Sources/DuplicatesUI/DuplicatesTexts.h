#pragma once

#include <DuplicatesKit/DuplicateFinder.h>

#include <cstdint>
#include <string>

/// What the section tells the user. Pure functions, so that a test can read every sentence.
namespace norvale::DuplicatesTexts {

/// Why a copy has to stay.
std::string note(const DuplicateLock& lock);
/// Why removing a copy frees less than its size; empty when it doesn't.
std::string spaceNote(const DuplicateFile& file, const DuplicateStream& stream);

/// While a first search runs.
std::string progress(const DuplicateProgress& progress);
/// While a search runs inside the results: what it does, and how far it is.
std::string step(const DuplicateProgress& progress);
std::string detail(const DuplicateProgress& progress);

struct Summary {
    std::size_t shown = 0, found = 0; ///< groups
    std::int64_t freeableBytes = 0;
    std::string place;
};
std::string summary(const Summary& summary);
/// Why there is nothing to show.
std::string noDuplicates(std::int64_t minimumSize);

/// The line beside "Move to Trash…".
std::string checked(std::size_t count, std::int64_t freedBytes);

} // namespace norvale::DuplicatesTexts
