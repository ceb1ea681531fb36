#pragma once

#include "LoginItemsScan.h"

#include <Data/Dates.h>
#include <Data/JsonForward.h>

#include <expected>
#include <map>

namespace norvale {

/// Remembers when each item was seen first, so that what came in the last days can be marked.
struct LoginItemLedger {
    std::map<std::string, mac::Date> firstSeen; ///< by id; long ago for what was there when its source was first read
    std::set<LoginItemSource> knownSources;     ///< read at least once

    void update(const LoginItemsScan& scan, mac::Date now);
    /// Whether the item was seen first within the last seven days.
    bool isNew(const LoginItem& item, mac::Date now) const;

    bool operator==(const LoginItemLedger&) const = default;

    mac::Json toJson() const;
    static std::expected<LoginItemLedger, std::string> fromJson(const mac::Json& json);
};

} // namespace norvale
