#pragma once

#include "SimilarImageFile.h"

#include <Pictures/Picture.h>
#include <Tasks/Task.h>

#include <cstddef>
#include <list>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

namespace norvale {

/// Makes small pictures of photo files, at most four at a time, and keeps the latest. Main thread only; the files are
/// read on workers.
class ImageThumbnailLoader {
public:
    /// The photo, upright, at most that many pixels on its longer side. Nothing when the file changed since the search
    /// or can't be read, and when the task was cancelled. Whoever asks last is served first: it is what the user looks
    /// at.
    mac::Task<mac::Picture> thumbnail(SimilarImageFile file, int pixels, bool keeps);

private:
    struct Kept {
        std::string key;
        mac::Picture picture;
    };

    mac::Picture find(const std::string& key);
    void keep(const std::string& key, const mac::Picture& picture);
    mac::Task<> takeSlot();
    void releaseSlot();

    std::list<Kept> kept_; ///< the last one used first
    std::unordered_map<std::string, std::list<Kept>::iterator> places_;
    std::size_t keptBytes_ = 0;
    int running_ = 0;
    std::vector<mac::Reply<void>> waiting_;
    const std::shared_ptr<void> life_ = std::make_shared<int>(); ///< ends with the loader
};

} // namespace norvale
