#pragma once

#include <Data/JsonForward.h>

#include <cstdint>
#include <expected>
#include <optional>
#include <string>
#include <vector>

namespace norvale {

/// Something in the Trash that can be put back.
struct RestoreEntry {
    std::string original;
    std::string trashed;
    bool isBundle = false;                  ///< an app, not one of its files
    std::vector<std::string> owners;        ///< the paths of the apps it went with
    std::optional<std::int64_t> birth = {}; ///< see birthDate; older records have none

    bool operator==(const RestoreEntry&) const = default;

    /// Asks the disk.
    bool hasLeftTrash() const;

    mac::Json toJson() const;
    static std::expected<RestoreEntry, std::string> fromJson(const mac::Json& json);
};

} // namespace norvale
