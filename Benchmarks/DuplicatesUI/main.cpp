/*
 * Puts an invented scan result into a session and drives the screen over it, timing each step. The
 * scan and its rows are made before the window opens, so the first step measures showing them and
 * not making them. Later steps work on the state that earlier ones left in the session.
 */
#include <Frames/Frames.h>
#include <Frames/InventedFiles.h>

#include <DuplicatesUI/DuplicatesRootView.h>

using namespace norvale;

namespace {

DuplicateFile copyAt(std::string path, std::int64_t bytes) {
    DuplicateFile file;
    file.path = std::move(path);
    file.logicalSize = file.allocatedSize = bytes;
    file.addedDate = file.modificationDate = mac::now();
    return file;
}

/// Two to five copies of each file, `count` in all.
std::shared_ptr<const DuplicateScan> inventedCopies(std::size_t count) {
    DuplicateScan scan{.root = "/Users/anna", .minimumSize = DuplicateFinder::defaultMinimumSize};
    scan.report.root = scan.root;
    std::size_t made = 0;
    for (const InventedFile& file : inventedFiles(count)) {
        if (made >= count) break;
        std::vector<DuplicateStream> streams;
        // The number of groups so far gives 2, 3, 4, 5 and then 2 copies again. A group once begun
        // is finished, so the total can pass `count` by a few: 50,000 gives 50,003 copies in
        // 14,287 groups.
        for (std::size_t copy = 0; copy < 2 + scan.groups.size() % 4; ++copy, ++made)
            streams.push_back(
                {{copyAt(scan.root + "/Copy " + std::to_string(copy) + file.path, file.bytes)}, file.bytes});
        scan.groups.emplace_back(std::move(streams));
    }
    return std::make_shared<const DuplicateScan>(std::move(scan));
}

} // namespace

/// The section with 50,000 copies found.
int main() {
    AccessStore access(Edition::direct);
    DuplicatesSession session(access);
    const auto scan = inventedCopies(50'000);
    const auto found = makeRows(scan);
    Frames frames(DuplicatesRootView{session});
    frames.change("show the groups", [&] { session.finishScan(scan, found); });
    frames.change("check a copy", [&] {
        // Read when the step runs, because the session has these rows only after finishScan.
        const auto& group = *session.rows->front();
        session.setMarked(group.files[0], true, group);
    });
    frames.click("Select Extras");
    frames.change("uncheck a copy", [&] {
        const auto& group = *session.rows->front();
        session.setMarked(group.files[1], false, group);
    });
    for (const char* title : {"Name", "Kind", "Size Each", "Can Free"})
        frames.click(title);
    frames.change("one kind", [&] { session.setFilter(LargeFileKind::pictures); });
    frames.change("all kinds", [&] { session.setFilter({}); });
    frames.click("Search");
    frames.type("holiday");
    frames.change("no search", [&] { session.setSearchText(""); });
    // A wait of more than 100 ms makes the program exit with 1.
    return frames.report(100);
}
