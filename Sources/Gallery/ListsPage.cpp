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

    std::string name() const { return path.substr(path.rfind('/') + 1); }
};

std::vector<Item> items(const SortOrder& order) {
    std::vector<Item> result;
    const char* names[] = {"Holiday.mov", "Backup.zip", "Installer.dmg", "Scan of the contract.pdf", "Podcast.mp3"};
    for (int number = 1; number <= 20'000; ++number)
        result.push_back({"/Users/ann/Movies/" + std::to_string(number) + " " + names[number % 5],
                          9'000'000'000 / number, number % 7 == 2});
    bool byName = order.front().key == "name";
    std::ranges::sort(result,
                      [&](const Item& a, const Item& b) { return byName ? a.name() < b.name() : a.bytes < b.bytes; });
    if (!order.front().isAscending) std::ranges::reverse(result);
    return result;
}

struct ListsPage {
    View body(Context& context) const {
        auto selection = context.state(std::set<std::string>{"/Users/ann/Movies/2 Installer.dmg"});
        auto order = context.state(SortOrder{{"size", false}});
        auto name = [](const Item& item) {
            return HStack{
                {.spacing = 8},
                FileIcon{item.path},
                Text(item.name()).lineLimit(1).truncation(Truncation::middle),
                item.isRunning ? View(StatusBadge{StatusBadge::Kind::caution, "Open"}) : View(),
            };
        };
        auto size = [](const Item& item) {
            return Text(ByteText::string(item.bytes)).monospacedDigits().foreground(Theme::textSecondary);
        };
        auto table =
            Table<Item, std::string>(items(order), &Item::path, selection)
                .column({.title = "Name", .minWidth = 200, .idealWidth = 600, .sortKey = "name"}, name)
                .column({.title = "Size", .width = 110, .sortKey = "size", .alignment = HorizontalAlignment::trailing},
                        size)
                .rowHeight(36)
                .sorted(order);
        return View(table).font(ThemeFont::body).background(glassPane(RoundedRectangle(14)));
    }
};

const GalleryPage page{"Lists", [] { return View(ListsPage{}); }};

} // namespace

} // namespace norvale
