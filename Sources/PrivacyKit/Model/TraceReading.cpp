/*
 * Puts readings and failures into short words for the log. logDescription shows the amount only
 * for counts and bytes, and takes the reason from logText when there is none to show.
 */
#include "TraceReading.h"

#include <fmt/format.h>

namespace norvale {

std::string_view logText(TraceFailure failure) {
    switch (failure) {
    case TraceFailure::noAccess: return "no access";
    case TraceFailure::unknownFormat: return "unknown format";
    case TraceFailure::inUse: return "in use";
    }
    return {};
}

std::string TraceReading::logDescription() const {
    switch (kind) {
    case Kind::count: return std::to_string(amount);
    case Kind::bytes: return fmt::format("{}B", amount);
    case Kind::unavailable: return fmt::format("unavailable({})", logText(failure));
    case Kind::notFound: break;
    }
    return "none";
}

} // namespace norvale
