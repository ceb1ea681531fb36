#pragma once

#include <SafeDelete/DeletionResult.h>

#include <ostream>

/// Failed expectations show these values as the journal does.
namespace norvale {

inline void PrintTo(const SkipReason& reason, std::ostream* output) { *output << reason.journalText(); }
inline void PrintTo(const DeletionResult& result, std::ostream* output) { *output << result.journalWord(); }

} // namespace norvale
