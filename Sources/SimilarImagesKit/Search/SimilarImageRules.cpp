/*
 * Picks photos and possible companions by their extension and leaves the rest to the rules of the
 * search for copies. Folders are judged by those rules alone; a file must pass both tests.
 */
#include "SimilarImageRules.h"

#include <Files/Path.h>
#include <Text/Compare.h>

#include <algorithm>

namespace norvale {
namespace {

constexpr std::string_view imageExtensions[] = {"jpg", "jpeg", "heic", "heif", "png", "tif", "tiff", "webp"};
constexpr std::string_view companionExtensions[] = {"mov", "mp4", "dng", "cr2", "cr3", "nef",
                                                    "arw", "raf", "orf", "rw2", "pef", "srw"};

// The name's extension is lowercased, the list isn't: "A.HEIC" matches "heic", but an entry in
// capitals would never match.
bool hasExtension(std::string_view name, std::span<const std::string_view> extensions) {
    return std::ranges::count(extensions, mac::lowercased(mac::extension(name))) > 0;
}

} // namespace

bool SimilarImageRules::shouldDescend(std::string_view name, const std::string& path, std::uint32_t flags) const {
    return base_.shouldDescend(name, path, flags);
}

bool SimilarImageRules::shouldInclude(std::string_view name, const std::string& path, std::uint32_t flags) const {
    return (isImage(name) || hasExtension(name, companionExtensions)) && base_.shouldInclude(name, path, flags);
}

bool SimilarImageRules::isImage(std::string_view name) { return hasExtension(name, imageExtensions); }

} // namespace norvale
