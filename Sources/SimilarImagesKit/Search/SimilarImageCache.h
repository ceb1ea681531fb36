#pragma once

#include "ImageAnalysis.h"
#include "SimilarImageFile.h"

#include <span>
#include <string>
#include <unordered_map>
#include <vector>

namespace norvale {

struct AnalyzedFile {
    SimilarImageFile file;
    ImageAnalysis analysis;
};

/// The analyses of earlier searches: a photo that hasn't changed isn't read again. They are thrown away with each major
/// version of the system.
class SimilarImageCache {
public:
    /// Raise it whenever analyses are made in another way.
    static constexpr std::int64_t version = 5;

    /// In the user's Caches folder.
    static std::string defaultPath();

    /// An empty one when there is none that can be used.
    static SimilarImageCache load(const std::string& path);
    /// Failures are logged: the search goes on.
    void save(const std::string& path) const;

    /// Null unless the photo is the one that was analysed.
    const ImageAnalysis* analysis(const SimilarImageFile& file) const;

    /// Puts a search's photos in the place of all that was known below its root, but for the folders that it had to
    /// skip.
    void update(const std::string& root, const std::vector<std::string>& skippedFolders,
                std::span<const AnalyzedFile> photos);

private:
    struct Entry {
        std::uint64_t fileID = 0;
        std::int64_t size = 0;
        double modified = 0; ///< seconds since 2001
        ImageAnalysis analysis;
    };
    struct Coding;

    std::unordered_map<std::string, Entry> entries_;
};

} // namespace norvale
