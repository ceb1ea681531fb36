/*
 * Binds the general record store to uninstall records: it hands over the file, a limit of 30
 * records, the log and a label.
 */
#pragma once

#include "Log.h"
#include "UninstallRecord.h"

#include <CoreKit/RecordStore.h>

namespace norvale {

/// The latest uninstalls, in "uninstall-history.json".
class UninstallHistoryStore : public RecordStore<UninstallRecord> {
public:
    static constexpr std::size_t limit = 30;

    explicit UninstallHistoryStore(std::string fileURL) :
        RecordStore(std::move(fileURL), limit, Log::uninstaller, "Uninstall history") {}
};

} // namespace norvale
