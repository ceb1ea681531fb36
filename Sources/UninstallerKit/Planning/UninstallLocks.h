#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace norvale {

/// Why an app can't simply be moved to the Trash.
enum class AppLock : std::uint8_t { thisApp, needsAdmin, needsHelper, needsApplicationsAccess };

/// For the user.
std::string explanation(AppLock lock);
/// Whether the app's files can go although the app itself stays for the user to move in the Finder.
bool allowsFileRemoval(AppLock lock);

/// Why a related file can't simply be moved to the Trash. `lock == ItemLock::system` works.
struct ItemLock {
    enum class Kind : std::uint8_t { shared, system, needsHelper, needsFullDiskAccess };
    using enum Kind;

    Kind kind = shared;
    std::vector<std::string> apps; ///< of a shared file: the names of the other apps

    ItemLock(Kind lock, std::vector<std::string> sharedWith = {}) : kind(lock), apps(std::move(sharedWith)) {}
    bool operator==(const ItemLock&) const = default;

    /// For the user.
    std::string explanation() const;
};

} // namespace norvale
