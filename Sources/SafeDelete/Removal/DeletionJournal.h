#pragma once

#include "DeletionReport.h"

#include <string>
#include <string_view>

namespace norvale {

/// The plain-text trace of every removal, "deletions.log". It only grows. Writing never fails towards the caller:
/// without a folder for it, lines are lost.
struct DeletionJournal {
    std::string url;

    void writeOutcome(const DeletionOutcome& outcome, bool dryRun) const;

    /// Appends the text with the time in front and a line feed behind, whole, however many write at once.
    void writeLine(std::string_view text) const;

    /// Appends a line as it is, in one write.
    void append(std::string_view line) const;
};

} // namespace norvale
