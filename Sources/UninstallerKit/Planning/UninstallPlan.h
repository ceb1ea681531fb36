#pragma once

#include "InstalledApp.h"
#include "UninstallRecord.h"

#include <SafeDelete/DeletionRequest.h>

#include <cstddef>
#include <string>
#include <vector>

namespace norvale {

/// The work for one app.
struct UninstallJob {
    InstalledApp app;
    DeletionRequest bundleRequest;
    std::vector<DeletionRequest> itemRequests;
    bool bundleViaHelper = false;
    std::vector<DeletionRequest> systemItemRequests; ///< for the helper
    bool keepsBundle = false;                        ///< the user moves the app itself in the Finder

    bool operator==(const UninstallJob&) const = default;
};

/// A file that belongs to several of the apps. It goes when all of them are done.
struct SharedRemoval {
    DeletionRequest request;
    std::vector<std::string> appPaths;
    bool viaHelper = false;

    bool operator==(const SharedRemoval&) const = default;
};

/// A file that the user moves to the Trash in the Finder.
struct FinderItem {
    std::string url;
    std::vector<std::string> appPaths;

    bool operator==(const FinderItem&) const = default;
};

/// What an uninstall will do. Everything in it goes to the Trash.
struct UninstallPlan {
    std::vector<UninstallJob> jobs;
    std::vector<SharedRemoval> shared;
    std::vector<FinderItem> finderItems;
    std::vector<std::string> keptIdentifiers; ///< of all apps that stay; copies of those that go may be among them

    std::size_t requestCount() const;
    /// How many things the user moves in the Finder.
    std::size_t leftForFinderCount() const;
    /// The history's entry as it will be if everything goes. For now, each item is where it was.
    UninstallRecord historyRecord() const;

    bool operator==(const UninstallPlan&) const = default;
};

} // namespace norvale
