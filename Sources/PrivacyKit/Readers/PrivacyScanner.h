#pragma once

#include "PrivacySource.h"

#include <string>

namespace norvale {

/// Finds every place that keeps traces, and reads how much. Always has a result: problems are among the readings.
struct PrivacyScanner {
    std::string home;
    bool hasFullDiskAccess = false; ///< without it, Safari's files aren't touched

    /// Blocks: for workers. `logs`: whether the log gets a line for each place.
    PrivacyScan scan(bool logs) const;
};

} // namespace norvale
