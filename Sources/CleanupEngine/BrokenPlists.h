#pragma once

#include <SafeDelete/DeletionRequest.h>

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

/// Finds preference files that no app can read any more.
namespace norvale::BrokenPlists {

/// The only folders in which such files are looked for: "~/Library/Preferences" and its folder "ByHost".
bool isAllowedRoot(std::string_view root);

struct State {
    enum class Kind {
        unreadable, ///< the file couldn't be examined
        valid,
        broken,
        skipped, ///< not a preference file that lies on this disk; it wasn't read
    };

    Kind kind = Kind::skipped;
    std::int32_t code = 0; ///< why it is unreadable

    bool operator==(const State&) const = default;
};

/// Looks at one file. Never fetches a file from the cloud.
State check(const std::string& path);

struct Recheck {
    std::vector<DeletionRequest> broken;
    std::vector<DeletionRequest> others; ///< rewritten by their apps meanwhile, gone, or not to be read
};

/// Looks at the files again, as an app may write its preferences at any time. For use right before removal.
Recheck recheck(const std::vector<DeletionRequest>& requests);

} // namespace norvale::BrokenPlists
