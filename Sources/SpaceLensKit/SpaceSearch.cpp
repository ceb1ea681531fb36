/*
 * Searches the names in a scanned tree on several workers at once. One pass first marks the
 * directories whose contents may be searched. Workers then take blocks of directory rows from a
 * shared counter, test the names of the children and collect matches in a list of their own. These
 * lists are merged once the workers are done, so the counter is the only state they all write to.
 * A cancelled search gives nothing rather than a partial result.
 */
#include "SpaceSearch.h"

#include "SpaceNavigation.h"

#include <Tasks/Cancellation.h>
#include <Tasks/Workers.h>
#include <Text/Characters.h>
#include <Text/Compare.h>
#include <algorithm>
#include <atomic>
#include <thread>

namespace norvale {
namespace {

/// Looks for one text in very many names. Names are compared by their bytes; only where a letter outside of ASCII takes
/// part, text is made of them, which is slow.
class NameTest {
public:
    explicit NameTest(const std::string& query) : text_(query), folded_(mac::lowercased(query)) {
        isPlain_ = std::ranges::all_of(query, isAscii);
    }

    // Bytes are compared only when query and name are both ASCII. A plain query still goes the
    // slow way for a name with other letters, as accents don't count.
    bool matches(std::string_view name) const {
        if (!isPlain_ || !std::ranges::all_of(name, isAscii)) return text_.isIn(name);
        if (name.size() < folded_.size()) return false;
        auto isSame = [](char inName, char folded) { return lowercase(inName) == folded; };
        return !std::ranges::search(name, folded_, isSame).empty();
    }

private:
    static bool isAscii(char byte) { return static_cast<unsigned char>(byte) < 0x80; }
    static char lowercase(char byte) { return byte >= 'A' && byte <= 'Z' ? static_cast<char>(byte | 0x20) : byte; }

    mac::TextSearch text_;
    std::string folded_;
    bool isPlain_;
};

struct Match {
    std::int64_t bytes;
    SpaceSelection item;
};

/// What one worker has found: all are counted, the largest are kept.
class Matches {
public:
    explicit Matches(std::size_t limit) : limit_(limit) {}

    // Counts every match but keeps only those that may still be among the largest. An equal size
    // has to pass, since the tree's order may put it before one already kept.
    void add(std::int64_t bytes, const SpaceSelection& item) {
        ++count_;
        if (bytes < smallest_) return;
        kept_.push_back({bytes, item});
        // Sorting for each match would be slow, so the list may grow well past the limit first:
        // with a limit of 500 it is cut on reaching 2024.
        if (kept_.size() >= 2 * limit_ + 1024) cut();
    }

    // Ends with a cut, which also puts the kept ones in the order that result() hands out.
    void append(const Matches& other) {
        count_ += other.count_;
        kept_.insert(kept_.end(), other.kept_.begin(), other.kept_.end());
        cut();
    }

    SpaceSearchResult result(std::string query) const {
        SpaceSearchResult result{.query = std::move(query), .totalCount = count_};
        for (const auto& match : kept_)
            result.matches.push_back(match.item);
        return result;
    }

private:
    /// Equal ones stand in the tree's order, whichever worker found them.
    void cut() {
        std::ranges::sort(kept_, [](const Match& left, const Match& right) {
            return left.bytes != right.bytes ? left.bytes > right.bytes : left.item < right.item;
        });
        if (kept_.size() <= limit_) return;
        kept_.resize(limit_);
        if (limit_ > 0) smallest_ = kept_.back().bytes;
    }

    const std::size_t limit_;
    std::vector<Match> kept_;
    std::int64_t smallest_ = 0;
    std::int64_t count_ = 0;
};

/// For each directory whether what it holds is searched. A parent stands before its children.
std::vector<char> searchedDirectories(const DiskTree& tree) {
    std::vector<char> isSearched(static_cast<std::size_t>(tree.directoryCount()));
    isSearched[0] = true;
    const auto& parents = tree.directories().parent;
    // A directory takes over a no from its parent, so nothing below a package or a removed folder
    // is searched, however deep it lies. This needs the parent's answer to be there already.
    for (std::size_t row = 1; row < isSearched.size(); ++row) {
        if (!isSearched[static_cast<std::size_t>(parents[row])]) continue;
        DiskTree::Directory directory{static_cast<std::int32_t>(row)};
        isSearched[row] = !tree.directoryState(directory).contains(DirectoryState::removed) &&
                          !SpaceNavigation::isPackage(directory, tree);
    }
    return isSearched;
}

// Tests the direct children only; deeper ones are reached through their own folder's row. A
// package is found here, by way of the folder that holds it.
void searchFolder(DiskTree::Directory folder, const DiskTree& tree, const NameTest& test, Matches& matches) {
    for (auto each : tree.subdirectories(folder))
        if (test.matches(tree.nameBytes(each)) && !tree.directoryState(each).contains(DirectoryState::removed))
            matches.add(tree.directoryAllocatedBytes(each), {each, folder});
    for (auto each : tree.directoryFiles(folder))
        if (test.matches(tree.nameBytes(each)) && !tree.fileState(each).contains(FileState::removed))
            matches.add(tree.fileAllocatedBytes(each), {each, folder});
}

} // namespace

std::optional<SpaceSearchResult> SpaceSearch::search(std::string_view text, const DiskTree& tree, std::size_t limit) {
    auto query = mac::trimmed(text, mac::Blanks::spaces);
    // Blanks alone give an empty result, not the null that stands for a cancelled search.
    if (query.empty()) return SpaceSearchResult{};
    const NameTest test(query);
    const auto isSearched = searchedDirectories(tree);

    constexpr std::size_t share = 1024;
    // Small trees get few workers: 3000 directories give 3000 / 1024 + 1 = 3, if there are that
    // many hardware threads.
    auto workers = std::min<std::size_t>(isSearched.size() / share + 1, std::thread::hardware_concurrency());
    std::vector<Matches> found(workers, Matches(limit));
    std::atomic<std::size_t> next = 0;
    mac::parallel(static_cast<int>(workers), [&](int worker) {
        for (std::size_t start; (start = next.fetch_add(share)) < isSearched.size() && !mac::isCancelled();)
            for (auto row = start; row < std::min(start + share, isSearched.size()); ++row)
                if (isSearched[row])
                    searchFolder({static_cast<std::int32_t>(row)}, tree, test, found[static_cast<std::size_t>(worker)]);
    });
    if (mac::isCancelled()) return std::nullopt;
    Matches all(limit);
    for (const auto& each : found)
        all.append(each);
    return all.result(std::move(query));
}

} // namespace norvale
