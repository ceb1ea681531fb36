/*
 * Drives first a table and then an outline of the given size through clicks, keys, scrolling and
 * changes of their data, and prints the figures of each. The sessions hold the lists and the
 * observed state, the screens only refer to them, and so a session has to outlive its Frames.
 * Steps run in a fixed order, and several need what an earlier one left behind.
 */
#include <algorithm>
#include <cstdio>
#include <cstdlib>

#include <Tasks/Derived.h>
#include <Text/Bytes.h>
#include <Views/Outline.h>
#include <Views/Table.h>
#include <Views/Views.h>

#include "Frames.h"
#include "InventedFiles.h"

// How long tables and outlines keep a window waiting: FramesBenchmark [ROWS]
using namespace mac;
using namespace norvale;

namespace {

using Files = std::vector<InventedFile>;

// Without a slash rfind gives npos, which plus one is 0, so the whole path is the name.
std::string nameOf(const InventedFile& file) { return file.path.substr(file.path.rfind('/') + 1); }

View nameCell(const InventedFile& file) {
    return HStack({.spacing = 6}, {Symbol("doc"), Text(nameOf(file)).lineLimit(1).truncation(Truncation::middle)});
}
View sizeCell(const InventedFile& file) {
    return Text(byteCount(file.bytes)).monospacedDigits().foreground(Color::secondary);
}

/// Has every list ready, so that the figures are those of the table.
struct TableSession {
    using Shared = std::shared_ptr<const Files>;
    Shared largestFirst, smallestFirst, half;
    Observed<bool> showsHalf = false;
    Observed<std::set<std::string>> selection;
    Observed<SortOrder> order = SortOrder{{"size", false}};
    // showsHalf wins over the sort order, and the order must not be empty. The function holds
    // `this`, so a session has to stay where it was made.
    Derived<Shared> shown{[this] {
        return *showsHalf ? half : order->front().isAscending ? smallestFirst : largestFirst;
    }};

    explicit TableSession(std::size_t count) {
        Files files = inventedFiles(count);
        std::ranges::sort(files, std::greater(), &InventedFile::bytes);
        // A copy, because `files` is still needed for the other two lists.
        largestFirst = std::make_shared<const Files>(files);
        smallestFirst = std::make_shared<const Files>(files.rbegin(), files.rend());
        // Drops the files with an odd number of bytes; the rest stay largest first.
        std::erase_if(files, [](auto& file) { return file.bytes % 2; });
        half = std::make_shared<const Files>(std::move(files));
    }
};

struct TableScreen {
    TableSession& session;
    View body(Context&) const {
        return Table<InventedFile, std::string>(session.shown, &InventedFile::path, session.selection)
            .column({.title = "Name", .minWidth = 160, .idealWidth = 500}, nameCell)
            .column({.title = "Size", .idealWidth = 90, .sortKey = "size"}, sizeCell)
            .sorted(session.order)
            .named(nameOf);
    }
};

void useTable(std::size_t count) {
    std::printf("A table of %zu files\n", count);
    TableSession session(count);
    Frames frames(TableScreen{session});
    // Index 3 is the fourth row, near enough to the top to be on screen at the start. With fewer
    // than four files, at throws.
    const std::string third = nameOf(session.largestFirst->at(3));
    frames.click(third);
    frames.scroll(third, 3000);
    frames.key("down", Key::down, 5);
    frames.key("end", Key::end);
    frames.type("fin");
    frames.click("Size");
    frames.key("up", Key::up);
    // Chosen from `half`, so the row is still there when the next step removes the others. For
    // 500,000 files it is the one at index 125,000.
    frames.change("another row is chosen", [&] { session.selection = {session.half->at(count / 4).path}; });
    frames.change("half of the files go", [&] { session.showsHalf = true; });
    frames.key("select all", {'a', {.command = true}});
    frames.report();
}

struct Folder {
    std::size_t number;
    std::string name() const { return "Item " + std::to_string(number); }
};
using Folders = std::shared_ptr<const std::vector<Folder>>;

/// 500 folders that hold all the others.
struct OutlineSession {
    static constexpr std::size_t folderCount = 500;
    Folders top;
    std::vector<Folders> inside;
    Observed<std::set<std::size_t>> open;
    Observed<std::optional<std::size_t>> selection;
    Observed<int> ticks = 0;

    explicit OutlineSession(std::size_t count) : top(made(0, folderCount)) {
        std::set<std::size_t> all;
        // At least one, so that no folder is empty when the count is small. With 500,000 it is
        // 1,000, and folder 2 holds 2,500 to 3,499.
        const std::size_t each = std::max<std::size_t>(1, count / folderCount);
        for (std::size_t i = 0; i < folderCount; ++i) {
            inside.push_back(made(folderCount + i * each, each));
            all.insert(i);
        }
        open = all;
    }
    static Folders made(std::size_t first, std::size_t count) {
        std::vector<Folder> folders;
        for (std::size_t i = 0; i < count; ++i)
            folders.push_back({first + i});
        return std::make_shared<const std::vector<Folder>>(std::move(folders));
    }
};

struct OutlineScreen {
    OutlineSession& session;
    View body(Context&) const {
        // Refers to the session itself and not to this screen, which may be gone when the outline
        // asks. Only the top folders have a list; for the others null says that nothing is inside.
        auto inside = [&session = session](const Folder& folder) {
            return folder.number < session.inside.size() ? session.inside[folder.number] : nullptr;
        };
        return VStack(
            {Text(std::to_string(*session.ticks)),
             Outline<Folder, std::size_t>(session.top, &Folder::number, inside, session.open, session.selection)
                 .column({.title = "Name"}, [](const Folder& folder) { return Text(folder.name()); })});
    }
};

void useOutline(std::size_t count) {
    std::printf("\nAn outline with %zu open rows\n", count);
    OutlineSession session(count);
    Frames frames(OutlineScreen{session});
    for (int i = 0; i < 5; ++i)
        frames.change("a redraw", [&] { session.ticks = *session.ticks + 1; });
    frames.scroll("Item 0", 3000);
    // With 500,000 this is Item 499999, which lies in the last folder.
    frames.change("a row far below is chosen", [&] { session.selection = count - 1; });
    // Comes before the click on Item 0, which ends the program if nothing of that name is found
    // after the scroll.
    frames.change("the first row is chosen", [&] { session.selection = 0; });
    frames.click("Item 0");
    frames.key("left", Key::left);
    frames.key("right", Key::right);
    frames.key("down", Key::down, 5);
    frames.report();
}

} // namespace

int main(int count, char** arguments) {
    const std::size_t rows = count > 1 ? std::strtoull(arguments[1], nullptr, 10) : 500'000;
    useTable(rows);
    useOutline(rows);
}
