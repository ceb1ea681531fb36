#pragma once

#include <cstdint>
#include <filesystem>
#include <vector>

namespace norvale {

/// A folder inside `parent` that is removed with its owner.
class SampleFolder {
public:
    explicit SampleFolder(const std::filesystem::path& parent);
    ~SampleFolder();
    SampleFolder(const SampleFolder&) = delete;
    SampleFolder& operator=(const SampleFolder&) = delete;

    const std::filesystem::path& path() const { return path_; }

private:
    std::filesystem::path path_;
};

/// Makes small files in folders of a dozen, nested like those of a home folder: always the same tree.
void makeTree(const std::filesystem::path& root, int fileCount);

/// Makes files of random bytes. They stay in memory for a while after they were written.
std::vector<std::filesystem::path> makeLargeFiles(const std::filesystem::path& root, int count, std::size_t size);

} // namespace norvale
