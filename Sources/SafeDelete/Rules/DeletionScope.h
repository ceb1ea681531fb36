#pragma once

#include "ApplicationRoots.h"
#include "LinkedPaths.h"
#include "PathRules.h"

#include <concepts>
#include <cstdint>
#include <string>
#include <variant>

namespace norvale {

/// Which part of the disk a deleter may touch at all: the first thing asked about every item.
class DeletionScope {
public:
    /// The user's junk in the home folder. Protected: see ProtectedPaths.
    struct Home {
        std::string home;
        LinkedPaths linked{home};
    };
    /// Apps in the application folders.
    struct Applications {
        std::vector<ApplicationRoot> roots;
    };
    /// An app's items in the system's Library folders. Protected: see SystemItemRoots.
    struct SystemItems {
        PathList roots;
    };
    /// The user's documents, found by scans of `roots`. Protected: see UserFileRules.
    struct UserFiles {
        PathList roots;
        std::string home;
    };
    /// What Disk Anatomy shows. Protected: see SpaceLensLock.
    struct SpaceLensItems {
        std::string home;
    };
    /// The user's temporary folders. Protected: see UserTempRoots.
    struct UserTemp {
        PathList roots;
    };
    /// Emptying one user's Trash folder.
    struct UserTrash {
        std::string directory;
        std::uint32_t uid = 0;
    };
    /// The system's caches and logs. Protected: see SystemRoots.
    struct System {};

    using Kind = std::variant<Home, Applications, SystemItems, UserFiles, SpaceLensItems, UserTemp, UserTrash, System>;

    template <class Payload>
        requires std::constructible_from<Kind, Payload> && (!std::same_as<std::remove_cvref_t<Payload>, DeletionScope>)
    DeletionScope(Payload payload) : kind_(std::move(payload)) {}

    template <class Payload>
    const Payload* get() const {
        return std::get_if<Payload>(&kind_);
    }

    /// Whether the item must not be touched. `extraTrees` are forbidden on top of the scope's own rule.
    bool isProtected(const std::string& item, const PathList& extraTrees) const;

    /// Whether a request's root is acceptable where it really lies.
    bool allowsRealRoot(const std::string& realRoot, const std::string& requestRoot) const;

    /// Whether the item must not be touched because of where it really lies.
    bool protectsRealItem(const std::string& realItem, const std::string& realRoot, const PathList& extraTrees) const;

    /// Whether an item is only removed at the very path that the user saw, not where a link leads meanwhile.
    bool refusesLinkedFolders() const { return manners().refusesLinkedFolders; }
    /// Whether items of open apps are left alone.
    bool checksRunningApps() const { return manners().checksRunningApps; }
    /// Whether items may be deleted for good; elsewhere they only go to the Trash.
    bool allowsRemoveMode() const { return manners().allowsRemoveMode; }

    /// Free space is measured on the volume of this folder.
    std::string spaceProbe() const;

private:
    struct Manners {
        bool refusesLinkedFolders = false, checksRunningApps = false, allowsRemoveMode = false;
    };
    Manners manners() const;

    Kind kind_;
};

} // namespace norvale
