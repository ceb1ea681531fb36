#pragma once

#include "LeftoverGroup.h"
#include "LeftoverReport.h"
#include "UninstallContext.h"
#include "UninstallHelper.h"
#include "UninstallRecorder.h"
#include "UninstallServiceStopper.h"

#include <SafeDelete/SafeDeleter.h>
#include <Tasks/Task.h>

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

namespace norvale {

/// Moves what removed apps have left behind to the Trash. Lives until its task has ended.
struct LeftoverRemover {
    using Sizes = std::unordered_map<std::string, std::int64_t>; ///< by path

    struct Requests {
        std::vector<DeletionRequest> home;
        std::vector<DeletionRequest> system; ///< for the helper

        bool operator==(const Requests&) const = default;
    };

    SafeDeleter homeDeleter;
    std::shared_ptr<UninstallHelperOperations> helper; ///< may be missing
    std::optional<UninstallServiceStopper> services;   ///< without it, no service is stopped
    std::shared_ptr<UninstallRecorder> recorder;       ///< may be missing

    /// What can be removed. Touches no file.
    static Requests requests(const std::vector<LeftoverGroup>& groups, const UninstallContext& context,
                             const Sizes& sizes);
    /// What the user moves to the Trash in the Finder.
    static std::vector<std::string> finderURLs(const std::vector<LeftoverGroup>& groups,
                                               const UninstallContext& context);
    /// The history's entry as it will be if everything goes. For now, each item is where it was.
    static UninstallRecord historyRecord(const std::vector<LeftoverGroup>& groups, const UninstallContext& context);

    mac::Task<LeftoverReport> run(std::vector<LeftoverGroup> groups, UninstallContext context, Sizes sizes, bool dryRun,
                                  std::vector<RunningAppInfo> runningApps) const;
};

} // namespace norvale
