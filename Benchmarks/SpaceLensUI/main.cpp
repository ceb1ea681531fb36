/*
 * Walks through the map of an invented disk as a person would: point at the chart, use the list,
 * open a folder, scroll and search, with Frames measuring each step. The same routine, useMap,
 * runs on the top folder and then on the large one. Later steps depend on earlier ones, since the
 * session keeps the open folder, the selection and the scroll place. Checks between the steps end
 * the program if an action had no effect, because its time would then be meaningless.
 */
#include "Support/LargeDisk.h"
#include "Support/Measuring.h"

#include <Frames/Frames.h>
#include <SpaceLensUI/SpaceLensRootView.h>
#include <cmath>
#include <numbers>

using namespace norvale;

/// Disk Anatomy with five million entries, half a million of them in one folder.
int main() {
    AccessStore access(Edition::direct);
    SpaceLensSession session(access);
    const ScanLocation disk{ScanLocation::Kind::folder, "/Disk", "Disk"};
    const SpaceLensScan scan{disk, makeLargeDisk(5'000'000, 500'000), VolumeUsage(4'000'000'000'000, 1, 1, "Disk")};

    { // fonts and the like are there by then
        Frames first(SpaceLensRootView{session});
    }
    Frames frames(SpaceLensRootView{session});
    // Built beforehand, so the step below measures showing the map and not preparing it.
    auto map = std::make_shared<const SpaceMap>(scan, "/Disk");
    frames.change("show the map", [&] { session.show(map); });
    // Asks the session anew at each call, since the first row changes with the open folder. A map
    // must be shown by then.
    auto firstName = [&] {
        const auto& first = session.map()->folder(session.folder()).rows->front();
        return session.map()->tree().itemName(first.selection()->item);
    };
    auto useMap = [&](const std::string& chart) {
        for (int step = 0; step < 24; ++step) {
            // 24 steps of 15 degrees go once around the chart, and the radius cycles through 70,
            // 95, 120 and 145 to cross its rings. Step 7 points at 105 degrees and a radius of
            // 145.
            const double angle = step * std::numbers::pi / 12, radius = 70 + step % 4 * 25;
            frames.point(chart, {radius * std::sin(angle), radius * std::cos(angle)});
        }
        frames.click(firstName());
        frames.key("down", mac::Key::down, 10);
        // After ten presses the selection must have left the clicked row, or the keys went
        // nowhere.
        require(session.selection() && session.map()->tree().itemName(session.selection()->item) != firstName(),
                "Keys");
        frames.change("check an item", [&] {
            session.setMarked(*session.map()->folder(session.folder()).rows->front().selection(), true);
        });
    };
    useMap("Space map of Disk");
    const DiskTree::Directory large{1};
    frames.change("open the large folder", [&] { session.open(large); });
    useMap("Space map of " + session.folderName(large));
    // Adds the many small files of the folder to the list, which makes the scrolling below a test
    // of a very long one.
    frames.change("open its smaller items", [&] { session.setOpenRows({SpaceRow::smallerItemsOf(large)}); });
    frames.scroll(firstName(), 6000);
    // Proves that the list really moved.
    require(session.scrollPlace.y > 1000, "Scrolling");
    frames.key("end", mac::Key::end);
    frames.key("up", mac::Key::up, 10);
    // Only a list with a huge number of rows is this long. Even ten rows above the end the place
    // must be that far down.
    require(session.scrollPlace.y > 1'000'000, "Going to the end");
    frames.change("search by name", [&] { session.search.setText("holiday"); });
    return frames.report(100);
}
