/*
 * Puts real files on a file system for the benchmarks to read: a temporary folder tied to an
 * object's life, a tree of many small files, and a few large ones. The generators have fixed
 * seeds, so repeated runs draw the same numbers. Both makers expect their root to exist already.
 */
#include "SampleTree.h"

#include <algorithm>
#include <cstdio>
#include <fcntl.h>
#include <fstream>
#include <random>
#include <stdexcept>
#include <string>
#include <unistd.h>

namespace norvale {

namespace fs = std::filesystem;

SampleFolder::SampleFolder(const fs::path& parent) {
    // mkdtemp replaces the six X in place with a unique ending, hence a string of its own that can
    // be written to.
    auto path = (parent / "norvale-benchmark-XXXXXX").native();
    if (!::mkdtemp(path.data())) throw std::runtime_error("Can't make a folder in " + parent.native());
    path_ = path;
}

SampleFolder::~SampleFolder() {
    // With an error code remove_all reports failures there instead of throwing, which a destructor
    // mustn't do.
    std::error_code ignored;
    fs::remove_all(path_, ignored);
}

void makeTree(const fs::path& root, int fileCount) {
    std::mt19937 random(7);
    std::exponential_distribution<> filesInFolder(1.0 / 12);
    std::vector<fs::path> folders{root};
    for (int made = 0; made < fileCount;) {
        // New folders go below one of the latest 4000, so the tree grows deep as well as wide.
        auto recent = std::min<std::size_t>(folders.size(), 4000);
        // A reference into the vector, valid only until the push_back below.
        const auto& parent = folders[folders.size() - 1 - random() % recent];
        char name[16];
        std::snprintf(name, sizeof name, "%06x", static_cast<unsigned>(random() % (1 << 24)));
        auto folder = parent / name;
        // A path that is too long or already taken is dropped and another one drawn; `made` stays
        // as it is.
        if (folder.native().size() > 900 || !fs::create_directory(folder)) continue;
        folders.push_back(folder);
        // At least one file, and never more than are still wanted: with 5 left, a draw of 12 makes
        // 5. So the total is exactly fileCount.
        auto count = std::min(fileCount - made, static_cast<int>(filesInFolder(random)) + 1);
        for (int i = 0; i < count; ++i, ++made) {
            auto path = folder / ("f" + std::to_string(i) + ".dat");
            int file = ::open(path.c_str(), O_WRONLY | O_CREAT | O_CLOEXEC, 0644);
            // Sets a length of 1 to 20,000 bytes without writing any data, which is quick.
            if (file < 0 || ::ftruncate(file, 1 + random() % 20000) != 0)
                throw std::runtime_error("Can't make " + path.native());
            ::close(file);
        }
    }
}

// The size must be a multiple of 8 and not 0, since the buffer holds size / 8 words while `size`
// bytes are written.
std::vector<fs::path> makeLargeFiles(const fs::path& root, int count, std::size_t size) {
    std::mt19937_64 random(7);
    std::vector<fs::path> paths;
    std::vector<std::uint64_t> bytes(size / 8);
    std::ranges::generate(bytes, random);
    for (int i = 0; i < count; ++i) {
        // Changing the first word makes the files differ without inventing all their bytes again.
        bytes[0] = random();
        paths.push_back(root / ("large" + std::to_string(i)));
        std::ofstream(paths.back(), std::ios::binary)
            .write(reinterpret_cast<const char*>(bytes.data()), static_cast<std::streamsize>(size));
    }
    return paths;
}

} // namespace norvale
