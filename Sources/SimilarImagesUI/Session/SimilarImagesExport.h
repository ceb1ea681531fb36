#pragma once

#include <SimilarImagesKit/SimilarImageFinder.h>
#include <TableExport/ExportTable.h>

#include <functional>
#include <optional>
#include <string>

namespace norvale {

/// The table of groups that is saved: a row for each photo.
struct SimilarImagesExport {
    SimilarGroups groups;
    std::string place;
    SimilarityLevel level = SimilarityLevel::verySimilar;
    std::function<bool(const SimilarImage&)> isChecked;

    /// A workbook has a picture of each photo in its first column.
    ExportTable table(bool hasPictures) const;

    struct Workbook {
        std::optional<std::string> bytes; ///< nothing when it would be too large
        std::size_t pictureCount = 0;
    };
    /// The table with small pictures of the photos. `progress` is called on other threads. Blocks until the end or
    /// until the current task is cancelled: for workers.
    static Workbook workbook(const ExportTable& table, const SimilarGroups& groups,
                             const std::function<void(const SimilarImageProgress&)>& progress);
};

} // namespace norvale
