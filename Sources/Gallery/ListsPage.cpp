/*
 * Shows a table of 20,000 made-up files that can be sorted, checked, previewed and removed from
 * the list. One static Files holds the items and all that is chosen among them, and the cells, the
 * menu and the table work on that object. Items go from all through shown, which sorts a copy by
 * the current order, into the table. A row is known by its path throughout: in the selection, the
 * checks, the preview and the removal.
 */
#include <Tasks/Derived.h>
#include <Text/Compare.h>
#include <Views/Table.h>

#include <CommonUI/ByteText.h>
#include <CommonUI/FileIcon.h>
#include <CommonUI/GlassPane.h>
#include <CommonUI/StatusBadge.h>
#include <CommonUI/ThemeFont.h>

#include "GalleryPage.h"

namespace norvale {
namespace {

struct Item {
    std::string path;
    int64_t bytes;
    bool isRunning;

    // Without a slash rfind gives npos, and npos + 1 is 0, so the whole path becomes the name.
    std::string name() const { return path.substr(path.rfind('/') + 1); }
};

// The number in each name keeps the paths distinct, as rows are told apart by them. Number 2 gives
// "Installer 2.dmg" with 4,500,000,000 bytes, marked as running because 2 % 7 is 2. Sizes fall as
// the number rises, down to 450,000 bytes at 20,000.
std::vector<Item> items() {
    std::vector<Item> result;
    constexpr std::pair<const char*, const char*> names[] = {{"Holiday ", ".mov"},
                                                             {"Backup ", ".zip"},
                                                             {"Installer ", ".dmg"},
                                                             {"Scan of the contract ", ".pdf"},
                                                             {"Podcast ", ".mp3"}};
    for (int number = 1; number <= 20'000; ++number) {
        const auto& [name, ending] = names[number % 5];
        result.push_back(
            {"/Users/ann/Movies/" + (name + std::to_string(number)) + ending, 9'000'000'000 / number, number % 7 == 2});
    }
    return result;
}

/// What a section's session would hold.
struct Files {
    Observed<std::vector<Item>> all = items();
    Observed<std::set<std::string>> selection, checked;
    Observed<std::optional<std::string>> previewed;
    // Largest first, so the table opens with "Backup 1.zip" at 9,000,000,000 bytes.
    Observed<SortOrder> order = SortOrder{{"size", false}};
    // The closure holds this, so a Files must stay where it was made. It also reads the first
    // entry of order, which must never be empty.
    Derived<std::vector<Item>> shown{[this] {
        auto sorted = *all;
        // Any key other than "name" sorts by size, so another sortable column needs a branch of
        // its own here.
        if (order->front().key == "name")
            mac::sortLikeFinder(sorted, &Item::name);
        else
            std::ranges::sort(sorted, {}, &Item::bytes);
        // Both branches sort upwards, and turning the result round gives the descending order.
        if (!order->front().isAscending) std::ranges::reverse(sorted);
        return sorted;
    }};

    // Takes the paths out of the list only; nothing on disk is touched.
    void remove(const std::set<std::string>& paths) {
        all.edit(
            [&](auto& items) { std::erase_if(items, [&](const Item& item) { return paths.contains(item.path); }); });
    }
};

// The closures hold a reference to files and a copy of the path, so files must outlive the cell,
// while item need not.
View checkCell(Files& files, const Item& item) {
    const Binding<bool> isChecked{[&files, path = item.path] { return files.checked->contains(path); },
                                  [&files, path = item.path](bool isOn) {
                                      // Changes a copy and assigns the whole set back. The casts
                                      // to void are there because insert and erase return
                                      // different types, which a conditional can't join.
                                      auto next = *files.checked;
                                      isOn ? void(next.insert(path)) : void(next.erase(path));
                                      files.checked = std::move(next);
                                  }};
    return View(Toggle("Check", isChecked)).environment(env::showsLabels, false);
}

View nameCell(const Item& item) {
    return HStack{
        {.spacing = 8},
        FileIcon{item.path},
        Text(item.name()).lineLimit(1).truncation(Truncation::middle),
        item.isRunning ? View(StatusBadge{StatusBadge::Kind::caution, "Open"}) : View(),
    };
}

View sizeCell(const Item& item) {
    return Text(ByteText::string(item.bytes)).monospacedDigits().foreground(Theme::textSecondary);
}

struct ListsPage {
    View body(Context&) const {
        // Static, so that the list and the choices outlast a single run of body, and the lambdas
        // below can use it without capturing it.
        static Files files;
        // No paths give no entries, one gives "Remove" and three give "Remove 3". The action keeps
        // its own copy of the paths, as the argument is only a reference.
        const auto menu = [](const std::set<std::string>& paths) -> std::vector<MenuItem> {
            if (paths.empty()) return {};
            return {{paths.size() == 1 ? "Remove" : "Remove " + std::to_string(paths.size()),
                     [paths] { files.remove(paths); }}};
        };
        const auto preview = [](const std::set<std::string>& paths) {
            // A set is ordered by its strings, so this need not be the topmost selected row: of
            // "Backup 6.zip" and "Backup 11.zip" it takes the second.
            if (!paths.empty()) files.previewed = *paths.begin();
        };
        auto table = Table<Item, std::string>(files.shown, &Item::path, files.selection)
                         .column({.width = 22, .help = "Check what is to go"},
                                 [](const Item& item) { return checkCell(files, item); })
                         .column({.title = "Name", .minWidth = 200, .idealWidth = 600, .sortKey = "name"}, nameCell)
                         .column({.title = "Size",
                                  .minWidth = 90,
                                  .idealWidth = 110,
                                  .sortKey = "size",
                                  .alignment = HorizontalAlignment::trailing,
                                  .grows = false},
                                 sizeCell)
                         .sorted(files.order)
                         .rowHeight(36)
                         .actions({.contextMenu = menu, .primary = preview, .preview = preview});
        return View(table)
            .font(ThemeFont::body)
            .filePreview(files.previewed)
            .background(glassPane(RoundedRectangle(14)));
    }
};

const GalleryPage page{"Lists", [] { return View(ListsPage{}); }};

} // namespace
} // namespace norvale
