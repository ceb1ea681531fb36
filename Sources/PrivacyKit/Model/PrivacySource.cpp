/*
 * Decides whether a trace may be removed, and names the reason when it may not. canRemove asks
 * lock, which tries the reasons in a fixed order and gives the first that applies; isSynced
 * supplies the one about accounts.
 */
#include "PrivacySource.h"

namespace norvale {
namespace {

bool isSynced(const PrivacySource& source, PrivacyTraceKind kind) {
    using enum PrivacyTraceKind;
    const bool isHistory = kind == history || kind == searches;
    const auto sync = isHistory ? source.historySync : kind == formEntries ? source.formSync : std::nullopt;
    // Unknown counts as synced, so doubt blocks the removal. A source that lacks the setting
    // counts as off.
    return sync.value_or(TraceSync::off) != TraceSync::off;
}

} // namespace

std::string PrivacySource::fullName() const { return profileName ? name + " (" + *profileName + ")" : name; }

std::optional<TraceLock> PrivacySource::lock(const PrivacyTrace& trace) const {
    if (trace.reading.kind == TraceReading::Kind::unavailable)
        return TraceLock{TraceLock::Kind::unreadable, trace.reading.failure};
    if (isSynced(*this, trace.kind)) return TraceLock{TraceLock::Kind::synced};
    // Comes last: a kind that is both synced and not removable is reported as synced.
    if (!removableKinds.contains(trace.kind)) return TraceLock{TraceLock::Kind::notSupported};
    return std::nullopt;
}

bool PrivacySource::canRemove(const PrivacyTrace& trace) const { return trace.reading.amount > 0 && !lock(trace); }

} // namespace norvale
