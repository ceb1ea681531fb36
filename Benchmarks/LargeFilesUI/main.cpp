/*
 * Fills a session with an invented scan and uses the screen on it: moving a file, filtering,
 * sorting, searching and checking everything. The scan and its rows are made before the window
 * opens, so their cost is in none of the figures.
 */
#include <Frames/Frames.h>
#include <Frames/InventedFiles.h>
#include <LargeFilesUI/LargeFilesRootView.h>

#include <CommonUI/ModulePaletteStyle.h>
#include <Files/Path.h>

namespace {

norvale::LargeFileScan invented(std::size_t count) {
    using namespace norvale;
    LargeFileScan scan{.root = "/Users/ann"};
    scan.report.root = scan.root;
    for (const InventedFile& file : inventedFiles(count)) {
        // The kind comes from the name alone, so the files needn't exist.
        const auto [kind, type] = classify(mac::lastComponent(file.path));
        const UsageDates dates{.modified = mac::dateFromUnix(file.modified)};
        scan.files.push_back({.path = file.path,
                              .allocatedSize = file.bytes,
                              .kind = kind,
                              .typeIdentifier = type,
                              .dates = dates,
                              .lastUse = dates.lastUse()});
    }
    return scan;
}

} // namespace

// Uses the list of 50,000 found files.
int main() {
    using namespace norvale;
    AccessStore access(Edition::direct);
    LargeFilesSession session(access);
    LargeFileScan scan = invented(50'000);
    // Made while the scan is still whole; the next line moves it away.
    LargeFileRows rows = makeRows(scan);
    session.show(std::move(scan), std::move(rows));
    Frames frames(View(LargeFilesRootView{session}).modifier(ModuleScreen{ModulePalette::largeFiles}));
    frames.click("Move " + session.rows->front()->name() + " to the Trash");
    frames.click("Videos");
    frames.click("All Files");
    frames.click("Name");
    frames.click("Last Used");
    frames.click("Search");
    frames.type("holiday");
    frames.change("all are checked", [&] {
        // Cleared before the paths are gathered, so that the search for "holiday" doesn't limit
        // what is checked.
        session.searchText = "";
        std::set<std::string> paths;
        for (const auto& row : *session.rows)
            paths.insert(row->file.path);
        session.setMarked(paths, true);
    });
    // Without a limit no wait is too long, so the program exits with 0.
    return frames.report();
}
