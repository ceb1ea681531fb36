#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace norvale {

/// Why an amount couldn't be read.
enum class TraceFailure : std::uint8_t {
    noAccess,      ///< it exists but may not be opened
    unknownFormat, ///< it doesn't have the expected shape
    inUse,         ///< the browser has locked the database
};

/// "no access", for the log.
std::string_view logText(TraceFailure failure);

/// How much of one kind a place keeps: `TraceReading::count(12)`.
struct TraceReading {
    enum class Kind : std::uint8_t { count, bytes, unavailable, notFound };

    Kind kind = Kind::notFound;
    std::int64_t amount = 0; ///< entries, or bytes on the disk
    TraceFailure failure{};  ///< when unavailable

    static TraceReading count(std::int64_t entries) { return {Kind::count, entries}; }
    static TraceReading bytes(std::int64_t bytes) { return {Kind::bytes, bytes}; }
    static TraceReading unavailable(TraceFailure failure) { return {Kind::unavailable, 0, failure}; }
    static TraceReading notFound() { return {}; }

    bool operator==(const TraceReading&) const = default;

    /// "42", "1024B", "unavailable(no access)", "none"
    std::string logDescription() const;
};

} // namespace norvale
