/*
 * Builds, merges, counts and stores the answers to deletion requests. Reports of successive
 * batches are joined by merging, and the totals are worked out from the outcomes when asked for,
 * not stored. The JSON functions mirror each other: toJson writes the fields that fromJson reads
 * back, with the duration as two 64-bit halves. While reading, faults are noted in a JsonFields,
 * and its result call comes last, after the fields have been read.
 */
#include "DeletionReport.h"

#include "PathCoding.h"

#include <algorithm>
#include <fmt/format.h>
#include <fmt/ranges.h>
#include <map>

namespace norvale {
namespace {

using Nanoseconds = std::chrono::nanoseconds;

// Also the factor that brings a 64-bit count of nanoseconds beyond 64 bits, hence the 128-bit
// type.
constexpr __int128 attosecondsInNanosecond = 1'000'000'000;

/// The signed 128-bit count of attoseconds as its upper and lower halves.
mac::Json encodeDuration(Nanoseconds duration) {
    // 20 seconds are 20'000'000'000'000'000'000 attoseconds, which is more than 2^64: the halves
    // are 1 and 1'553'255'926'290'448'384. For a negative duration the upper half carries the
    // sign.
    __int128 attoseconds = duration.count() * attosecondsInNanosecond;
    return {static_cast<std::int64_t>(attoseconds >> 64), static_cast<std::uint64_t>(attoseconds)};
}

Nanoseconds requiredDuration(mac::JsonFields& fields, std::string_view key) {
    auto halves = fields.required<std::vector<mac::Json>>(key);
    // The size is checked before the halves are indexed; a list of another length ends in the same
    // fault as a wrong type.
    auto high = halves.size() == 2 ? mac::fromJson<std::int64_t>(halves[0]) : std::unexpected("");
    auto low = halves.size() == 2 ? mac::fromJson<std::uint64_t>(halves[1]) : std::unexpected("");
    if (!high || !low) {
        fields.fail(std::string(key) + ": expected two integers");
        return {};
    }
    // The lower half is unsigned, so widening it doesn't spread a sign bit over the upper half.
    // The division drops fractions of a nanosecond.
    auto nanoseconds = ((static_cast<__int128>(*high) << 64) | *low) / attosecondsInNanosecond;
    constexpr __int128 least = Nanoseconds::min().count(), most = Nanoseconds::max().count();
    // Two valid halves can hold far more than 64 bits of nanoseconds, so the value is limited
    // before it is narrowed.
    return Nanoseconds(static_cast<std::int64_t>(std::clamp(nanoseconds, least, most)));
}

std::size_t count(const std::vector<DeletionOutcome>& outcomes, DeletionResult::Kind kind) {
    return static_cast<std::size_t>(
        std::ranges::count(outcomes, kind, [](const DeletionOutcome& outcome) { return outcome.result.kind; }));
}

} // namespace

DeletionReport DeletionReport::same(const std::vector<DeletionRequest>& requests, const DeletionResult& result,
                                    bool dryRun) {
    DeletionReport report{.dryRun = dryRun, .wasCancelled = result == SkipReason::cancelled};
    for (const auto& request : requests)
        report.outcomes.push_back({request, result, std::nullopt});
    return report;
}

DeletionReport DeletionReport::merging(const DeletionReport& next) const {
    DeletionReport merged = *this;
    merged.outcomes.insert(merged.outcomes.end(), next.outcomes.begin(), next.outcomes.end());
    // A merged report is a dry run only if both parts are. Starting from a default report, whose
    // dryRun is false, thus gives false.
    merged.dryRun = dryRun && next.dryRun;
    merged.wasCancelled = wasCancelled || next.wasCancelled;
    if (!freeBytesBefore) merged.freeBytesBefore = next.freeBytesBefore;
    // Adds the difference, not the reading. If this batch went from 100 to 130 free and the next
    // from 500 to 520, the merged report says 100 to 150, and freedBytes gives 50. A next batch
    // without both readings adds 0.
    if (freedBytes())
        *merged.freeBytesAfter += next.freedBytes().value_or(0); // the next batch may lie on another disk
    else if (next.freeBytesAfter)
        merged.freeBytesAfter = next.freeBytesAfter;
    merged.duration += next.duration;
    return merged;
}

std::size_t DeletionReport::handledCount() const {
    return static_cast<std::size_t>(
        std::ranges::count_if(outcomes, [](const DeletionOutcome& outcome) { return outcome.result.isHandled(); }));
}

// Adds up the sizes measured when the items were found, dry-run items included; freedBytes goes by
// the volume's readings instead.
std::int64_t DeletionReport::handledBytes() const {
    std::int64_t bytes = 0;
    for (const auto& outcome : outcomes)
        if (outcome.result.isHandled()) bytes += outcome.request.expectedBytes;
    return bytes;
}

// Counts cancelled items and open apps too, unlike skipSummary.
std::size_t DeletionReport::skippedCount() const { return count(outcomes, DeletionResult::skipped); }

std::size_t DeletionReport::failedCount() const { return count(outcomes, DeletionResult::failed); }

std::optional<std::int64_t> DeletionReport::freedBytes() const {
    // Nothing, rather than 0, tells callers that a reading is lacking.
    if (!freeBytesBefore || !freeBytesAfter) return std::nullopt;
    return *freeBytesAfter - *freeBytesBefore;
}

std::string DeletionReport::skipSummary(const std::vector<DeletionOutcome>& outcomes) {
    std::map<std::string, int> counts;
    for (const auto& [request, result, trashedTo] : outcomes) {
        // A running app is recognised by its kind alone, because comparing the whole reason would
        // also compare the app's name.
        bool isExpected = result.reason == SkipReason::cancelled || result.reason.kind == SkipReason::appRunning;
        // The kind of the result has to be checked, since `reason` is notFound by default even in
        // results that weren't skipped.
        if (result.kind == DeletionResult::skipped && !isExpected) ++counts[result.reason.journalText()];
    }
    if (counts.empty()) return "";
    std::vector<std::string> reasons;
    // The map sorts by text, so the order doesn't depend on the outcomes. Two items not found and
    // one outside its root give "not found x2, outside rule root x1".
    for (const auto& [text, number] : counts)
        reasons.push_back(fmt::format("{} x{}", text, number));
    return fmt::format(" skipReasons=[{}] (paths: deletions.log)", fmt::join(reasons, ", "));
}

mac::Json DeletionOutcome::toJson() const {
    mac::Json json = {{"request", request.toJson()}, {"result", result.toJson()}};
    if (trashedTo) json["trashedTo"] = encodePath(*trashedTo);
    return json;
}

std::expected<DeletionOutcome, std::string> DeletionOutcome::fromJson(const mac::Json& json) {
    mac::JsonFields fields(json);
    return fields.result(DeletionOutcome{
        .request = fields.required<DeletionRequest>("request"),
        .result = fields.required<DeletionResult>("result"),
        .trashedTo = optionalPath(fields, "trashedTo"),
    });
}

mac::Json DeletionReport::toJson() const {
    mac::Json json = {
        {"outcomes", mac::toJson(outcomes)},
        {"dryRun", dryRun},
        {"wasCancelled", wasCancelled},
        {"duration", encodeDuration(duration)},
    };
    mac::putOptional(json, "freeBytesBefore", freeBytesBefore);
    mac::putOptional(json, "freeBytesAfter", freeBytesAfter);
    return json;
}

std::expected<DeletionReport, std::string> DeletionReport::fromJson(const mac::Json& json) {
    mac::JsonFields fields(json);
    return fields.result(DeletionReport{
        .outcomes = fields.required<std::vector<DeletionOutcome>>("outcomes"),
        .dryRun = fields.required<bool>("dryRun"),
        .wasCancelled = fields.required<bool>("wasCancelled"),
        .freeBytesBefore = fields.optional<std::int64_t>("freeBytesBefore"),
        .freeBytesAfter = fields.optional<std::int64_t>("freeBytesAfter"),
        .duration = requiredDuration(fields, "duration"),
    });
}

} // namespace norvale
