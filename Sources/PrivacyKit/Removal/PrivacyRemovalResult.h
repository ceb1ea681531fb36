#pragma once

#include "PrivacySource.h"

#include <SafeDelete/DeletionReport.h>

#include <cstddef>
#include <cstdint>
#include <string>

namespace norvale {

enum class PrivacyRemovalFailure : std::uint8_t {
    appOpen,       ///< its app is open, or has locked the database
    unknownFormat, ///< the database isn't one we know
    damaged,       ///< the database failed its check
    notAllowed,    ///< locked, empty, or refused by safe deletion
    notWritable,   ///< the system didn't allow the change, or the disk is full
};

/// How the removal of one trace ended.
struct PrivacyRemovalResult {
    enum class Kind : std::uint8_t { partly, failed, removed };
    using enum Kind;

    Kind kind = removed;
    std::size_t left = 0;            ///< when partly removed: how many items are still there
    PrivacyRemovalFailure failure{}; ///< when failed

    PrivacyRemovalResult(Kind result = removed) : kind(result) {}
    PrivacyRemovalResult(PrivacyRemovalFailure why) : kind(failed), failure(why) {}
    explicit PrivacyRemovalResult(const DeletionReport& report);

    bool operator==(const PrivacyRemovalResult&) const = default;

    /// "removed", "partly(left=2)", "failed(appOpen)"
    std::string logText() const;
};

/// What a removal answers for each trace.
struct PrivacyRemovalOutcome {
    PrivacyTraceID id;
    std::string sourceName;
    PrivacyRemovalResult result;

    bool operator==(const PrivacyRemovalOutcome&) const = default;
};

} // namespace norvale
