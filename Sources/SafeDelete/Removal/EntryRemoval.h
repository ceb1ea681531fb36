#pragma once

#include "SafeDeleter.h"

namespace norvale {

struct RemovedEntry {
    DeletionResult result;
    std::optional<std::string> trashedTo;
};

/// Deletes one checked entry for good or moves it to the Trash, as the deleter does it.
RemovedEntry removeEntry(const SafeDeleter& deleter, const mac::OpenedItem& item, DeletionMode mode);

} // namespace norvale
