#pragma once

#include "SkipReason.h"

namespace norvale {

/// What happened to one item. `result == DeletionResult::deleted` and `result == SkipReason::cancelled` both work.
struct DeletionResult {
    enum class Kind : std::uint8_t {
        deleted,
        trashed,
        wouldDelete, ///< a dry run: it passed every check and nothing was changed
        skipped,
        failed,
    };
    using enum Kind;

    Kind kind = deleted;
    SkipReason reason;     ///< when skipped
    std::int32_t code = 0; ///< when failed: an error number, or 0
    std::string message;   ///< when failed

    DeletionResult(Kind result = deleted) : kind(result) {}
    DeletionResult(SkipReason why) : kind(skipped), reason(std::move(why)) {}
    DeletionResult(SkipReason::Kind why) : kind(skipped), reason(why) {}
    static DeletionResult failure(std::int32_t code, std::string message);
    /// A failed system call, with the system's text for its error number.
    static DeletionResult failure(std::int32_t code);

    bool operator==(const DeletionResult&) const = default;

    bool isHandled() const { return kind == deleted || kind == trashed || kind == wouldDelete; }

    /// "DELETED", "SKIPPED (not found)", "FAILED (13 Permission denied)"
    std::string journalWord() const;

    mac::Json toJson() const;
    static std::expected<DeletionResult, std::string> fromJson(const mac::Json& json);
};

} // namespace norvale
