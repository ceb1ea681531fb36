/*
 * Counts a folder's entries and adds two, so three items give 5 and an empty folder 2.
 */
#include "FolderLinks.h"

#include "Listing.h"

namespace mac {

std::optional<std::size_t> folderLinkCount(const std::string& path) {
    auto status = fileStatus(path);
    if (!status || !status->isFolder()) return std::nullopt;
    auto names = namesInFolder(path);
    if (!names) return std::nullopt;
    return names->size() + 2;
}

} // namespace mac
