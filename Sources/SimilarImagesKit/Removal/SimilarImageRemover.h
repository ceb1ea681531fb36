#pragma once

#include "SimilarImageGroup.h"

#include <FileScanKit/ContentHasher.h>
#include <SafeDelete/TrashTally.h>

#include <expected>
#include <functional>
#include <optional>
#include <vector>

namespace norvale {

/// Moves photos to the Trash that look like others which stay. Each is read once more just before: what is no longer
/// the photo that was analysed stays, and so does a whole group unless another photo of it proves intact.
struct SimilarImageRemover {
    struct Item {
        SimilarImageFile file;
        Sha256Digest digest{}; ///< as analysed
    };
    /// The work for one group.
    struct Plan {
        std::vector<Item> targets; ///< to be moved
        std::vector<Item> keepers; ///< they stay; one of them must be intact

        /// Its share of the progress.
        std::int64_t bytesToCheck() const;
    };

    SafeDeleter deleter;
    ContentHasher hasher = {};

    /// `marked` holds the paths of the checked pictures, `groups` all groups in which they stand. Exact copies of the
    /// checked ones go with them if `removesCopies`. Blocks until the end or until the current task is cancelled; what
    /// was moved until then is in the result.
    TrashRemoval remove(const PathSet& marked, const SimilarGroups& groups, const std::string& root, bool removesCopies,
                        bool dryRun, const std::function<void(const TrashRemovalProgress&)>& progress = {}) const;

    /// Nothing when no picture of the group is to be moved.
    static std::optional<Plan> plan(const SimilarImageGroup& group, const PathSet& marked, bool removesCopies);

private:
    struct Run;
};

} // namespace norvale
