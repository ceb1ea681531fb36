#pragma once

#include "TrashRecord.h"

#include <Data/JsonForward.h>

#include <cstdint>
#include <expected>
#include <optional>
#include <string>
#include <vector>

namespace norvale {

/// An item that is about to be moved to the Trash. Should nobody be left to tell where it lies there, it is known by
/// its file: the name may be another.
struct LeavingItem {
    std::string original;
    std::int64_t bytes = 0;
    std::uint64_t fileID = 0;
    std::int64_t birth = 0;

    /// Nothing for what can't be told from others by its file. `bytes` is for who has measured a folder.
    static std::optional<LeavingItem> at(const std::string& path, std::optional<std::int64_t> bytes = {});

    /// Whether it hasn't moved.
    bool isInPlace() const;

    /// Those of the items that lie in the user's Trash by now, in no order. `isWhole` gets false if there may be more,
    /// in what can't be read just now.
    static std::vector<TrashedItem> findInTrash(const std::vector<LeavingItem>& items, bool* isWhole = nullptr);

    mac::Json toJson() const;
    static std::expected<LeavingItem, std::string> fromJson(const mac::Json& json);
};

} // namespace norvale
