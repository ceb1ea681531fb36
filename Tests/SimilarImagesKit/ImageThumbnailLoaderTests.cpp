#include <SimilarImagesKit/ImageThumbnailLoader.h>

#include <algorithm>
#include <gtest/gtest.h>
#include <optional>

namespace norvale {
namespace {

TEST(ImageThumbnailLoader, MayGoWhileItsPhotosAreRead) {
    std::optional<ImageThumbnailLoader> loader(std::in_place);
    std::vector<mac::TaskHandle<mac::Picture>> tasks;
    for (int pixels = 1; pixels <= 5; ++pixels) // the last one may wait for its turn, and is then never read
        tasks.push_back(mac::start(loader->thumbnail({.path = "/missing.jpg"}, pixels, true)));
    mac::MainQueue::turn();
    loader.reset();
    EXPECT_TRUE(mac::MainQueue::runUntil(
        [&] { return std::ranges::count_if(tasks, &mac::TaskHandle<mac::Picture>::isFinished) >= 4; }));
}

} // namespace
} // namespace norvale
