#pragma once

#include "PrivacyTraceKind.h"
#include "TraceReading.h"

namespace norvale {

/// The lists of recent items in the Apple menu. Blocks: for workers.
class RecentItemsHandling {
public:
    virtual ~RecentItemsHandling() = default;
    virtual TraceReading reading(PrivacyTraceKind kind) const = 0;
    /// Empties a list. Answers whether it is empty now.
    virtual bool clear(PrivacyTraceKind kind) const = 0;
};

} // namespace norvale
