#pragma once

#include "LoginItem.h"

#include <Data/Dates.h>
#include <Data/JsonForward.h>
#include <Data/Uuid.h>

#include <expected>
#include <vector>

namespace norvale {

/// An app that was taken off the list "Open at Login", so that it can be shown and added again.
struct RemovedLoginItem {
    mac::Uuid id;
    std::string name, path;
    mac::Date date;

    /// Those of the records whose app is on the list again.
    static std::vector<RemovedLoginItem> listedAgain(const std::vector<RemovedLoginItem>& records,
                                                     const std::vector<LoginItem>& items);

    bool operator==(const RemovedLoginItem&) const = default;

    mac::Json toJson() const;
    static std::expected<RemovedLoginItem, std::string> fromJson(const mac::Json& json);
};

} // namespace norvale
