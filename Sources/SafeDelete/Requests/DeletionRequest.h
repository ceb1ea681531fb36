#pragma once

#include <cstdint>
#include <expected>
#include <string>
#include <vector>

#include <Data/JsonForward.h>

namespace norvale {

enum class DeletionMode {
    remove, ///< delete for good
    trash,  ///< move to a Trash folder
};

/// What to remove, inside which folder it must stay, and how.
struct DeletionRequest {
    std::string url;           ///< path of a file, folder or package
    std::string root;          ///< the folder it was found under
    bool contentsOnly = false; ///< empty the folder and keep it; `url` is then the same as `root`
    DeletionMode mode = DeletionMode::trash;
    std::vector<std::string> ownerBundleIDs; ///< the apps it belongs to, as far as known
    std::int64_t expectedBytes = 0;          ///< as measured when it was found

    bool operator==(const DeletionRequest&) const = default;

    mac::Json toJson() const;
    static std::expected<DeletionRequest, std::string> fromJson(const mac::Json& json);
};

} // namespace norvale
