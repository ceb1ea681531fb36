/*
 * Makes up file records from short lists of folders, words and endings with a random generator
 * whose seed is fixed, so that runs can be compared. Nothing is written to disk.
 */
#include "InventedFiles.h"

#include <random>

namespace norvale {

std::vector<InventedFile> inventedFiles(std::size_t count) {
    constexpr const char* folders[] = {"Movies/Summer in the mountains", "Pictures/2023", "Documents/Contracts",
                                       "Downloads", "Music/Recordings/Rehearsals"};
    constexpr const char* words[] = {"Holiday",     "Budget", "Übersicht", "Scan of the contract", "Interview",
                                     "חופשה בהרים", "夏休み", "backup",    "Final version",        "IMG"};
    constexpr const char* endings[] = {".mov", ".zip", ".pdf", ".jpg", ".wav", ".dmg"};
    std::mt19937_64 random(1);
    auto pick = [&](auto& from) { return from[random() % std::size(from)]; };
    std::vector<InventedFile> files;
    files.reserve(count);
    for (std::size_t number = 0; number < count; ++number) {
        // The number keeps each path unique, even when the same words are picked again.
        std::string path = std::string("/Users/anna/") + pick(folders) + "/" + pick(words) + " " +
                           std::to_string(number) + pick(endings);
        constexpr std::int64_t year = 31'536'000, newest = 1'750'000'000;
        // Sizes run from 1,000,000,000 bytes for a remainder of 0 down to 100,000 for 9,999, with
        // far more small than large. Dates lie within the five years before `newest`.
        files.push_back({std::move(path), std::int64_t(1'000'000'000 / (1 + random() % 10'000)),
                         newest - std::int64_t(random() % (5 * year))});
    }
    return files;
}

} // namespace norvale
