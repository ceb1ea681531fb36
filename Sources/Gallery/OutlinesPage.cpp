/*
 * Shows rows that are grouped or nested: a list with headings, a list with boxes and a group that
 * folds away, an outline of folders, and a table in sections. OutlinesPage lays these four out
 * together with a disclosure group. Each example takes its own state for the selection, the checks
 * or the open rows from its context. Rows are identified by their names, so the names within one
 * example have to differ.
 */
#include <Text/Bytes.h>
#include <Views/List.h>
#include <Views/Outline.h>
#include <Views/Table.h>

#include "GalleryPage.h"

namespace norvale {
namespace {

// Declared ahead, because a Folder holds a list of Folders. The shared pointer can name the type
// while it is still incomplete.
struct Folder;
using Folders = std::shared_ptr<const std::vector<Folder>>;
struct Folder {
    std::string name;
    // Written out for each entry and not added up: Library has 9,000,000,000, while the two
    // folders inside it come to 7,020,000,000.
    std::int64_t bytes = 0;
    // Null for an entry that holds nothing, such as "notes.txt".
    Folders inside = {};
};
// Moves the entries into a shared constant list, so copies of a Folder point to the same contents
// and don't copy the tree.
Folders folders(std::vector<Folder> all) { return std::make_shared<const std::vector<Folder>>(std::move(all)); }

// Only "Videos" gets the film symbol; any other name, "Audio" too, gets the photo. The size is the
// same text in every row.
View line(const std::string& name) {
    return HStack{{.spacing = 8},
                  Symbol(name == "Videos" ? "film" : "photo"),
                  Text(name),
                  Spacer(),
                  Text("1.2 GB").foreground(Color::secondary).monospacedDigits()}
        .frame({.height = 26});
}

View title(const char* text) {
    return Text(text).font(Font::system(11, Weight::semibold)).foreground(Color::secondary).frame({.height = 26});
}

struct ListExample {
    View body(Context& context) const {
        auto selection = context.state(std::optional<std::string>("Videos"));
        // The selection holds one of the row values. The single row states its value as the last
        // argument, while the others use their own string through std::identity, so "Videos" is
        // selected at first.
        return List<std::string>(selection)
            .row("All Files", line("All Files"), "All Files")
            .header(title("Kind"))
            .rows(std::vector<std::string>{"Videos", "Pictures", "Audio"}, std::identity{}, line)
            .header(title("Last Used"))
            .rows(std::vector<std::string>{"Within a Week", "Over a Year"}, std::identity{}, line);
    }
};

/// Rows with boxes, and others that fold away.
struct FoldingExample {
    View body(Context& context) const {
        auto checked = context.state(std::set<std::string>{"Caches 2"});
        auto showsStaying = context.state(false);
        // The getter looks into the state whenever it is asked, and the setter replaces the whole
        // set with a changed copy. This way the toggle itself stores nothing.
        auto box = [=](const std::string& name) {
            auto set = [=](bool isOn) {
                auto next = *checked;
                isOn ? void(next.insert(name)) : void(next.erase(name));
                checked.set(std::move(next));
            };
            return Toggle("Check", {[=] { return checked->contains(name); }, set});
        };
        auto row = [=](const std::string& name) {
            return HStack{{.spacing = 8}, View(box(name)).environment(env::showsLabels, false), Text(name)}.padding(
                {.vertical = 3});
        };
        std::vector<std::string> files, staying;
        // Every fourth number goes into staying, which makes 10 names there (4, 8 and so on up to
        // 40) and 30 in files. The "(10)" in the group's heading is plain text and has to change
        // along with this. "Caches 2", which starts checked, is among the files, as 2 % 4 isn't 0.
        for (int number = 1; number <= 40; ++number)
            (number % 4 ? files : staying).push_back("Caches " + std::to_string(number));
        return List<std::string>()
            .header(title("Application"))
            .rows(files, std::identity{}, row)
            .group(Text("Stays on your Mac (10)").font(Font::headline), showsStaying, staying, std::identity{},
                   [](const std::string& name) { return Text(name); });
    }
};

struct OutlineExample {
    View body(Context& context) const {
        // Made once and shared by all later runs of body.
        static const Folders top = std::make_shared<const std::vector<Folder>>(std::vector<Folder>{
            {"Library", 9'000'000'000,
             folders({{"Caches", 7'000'000'000, folders({{"Browser", 1'000'000}})}, {"Logs", 20'000'000}})},
            {"Movies", 4'000'000'000, folders({{"Film.mov", 4'000'000'000}})},
            {"notes.txt", 4'000}});
        // These are names from the tree. With Library and Caches open, "Browser" can be seen at
        // once, while Movies starts closed. "Logs", selected below, lies in the open Library.
        auto open = context.state(std::set<std::string>{"Library", "Caches"});
        auto selection = context.state(std::set<std::string>{"Logs"});
        return Outline<Folder, std::string>(top, &Folder::name, &Folder::inside, open, selection)
            .column({.title = "Name", .idealWidth = 260},
                    [](const Folder& folder) { return Text(folder.name).lineLimit(1); })
            .column({.title = "Size", .width = 90, .alignment = HorizontalAlignment::trailing},
                    [](const Folder& folder) { return Text(mac::byteCount(folder.bytes)).monospacedDigits(); });
    }
};

struct SectionsExample {
    View body(Context& context) const {
        using Names = std::vector<std::string>;
        auto selection = context.state(std::set<std::string>());
        // Makes a cell function that ignores its row and gives the same text each time. It keeps
        // only the pointer, so what must be a literal or live as long as the table.
        auto text = [](const char* what) { return [what](const std::string&) { return Text(what).lineLimit(1); }; };
        // Both sections share one selection, and a name in the second must not repeat one from the
        // first.
        return Table<std::string, std::string>(
                   std::vector<TableSection<std::string>>{{"Open at Login", Names{"Calendar", "Notes"}},
                                                          {"Background", Names{"Updater", "Printer", "Sync"}}},
                   std::identity{}, selection)
            .column({.title = "Name", .minWidth = 140}, [](const std::string& name) { return Text(name).lineLimit(1); })
            .column({.title = "Developer", .minWidth = 150}, text("Somebody"))
            .column({.title = "Starts", .minWidth = 120}, text("At login"))
            .column({.title = "Status", .minWidth = 120}, text("Running"));
    }
};

struct OutlinesPage {
    View body(Context& context) const {
        auto showsMore = context.state(true);
        // The two lists are held at 250 each and the outline gets no width here. The lower row is
        // fixed at 230 in height, which leaves the rest to the upper one.
        return VStack{{.spacing = 24},
                      HStack{{.spacing = 24},
                             View(ListExample{}).frame({.width = 250}),
                             View(FoldingExample{}).frame({.width = 250}),
                             OutlineExample{}},
                      HStack{{.alignment = VerticalAlignment::top, .spacing = 24},
                             View(SectionsExample{}).frame({.width = 420}),
                             DisclosureGroup{Text("3 snapshots"), showsMore,
                                             [] {
                                                 return VStack({.alignment = HorizontalAlignment::leading},
                                                               {Text("Monday"), Text("Tuesday"), Text("Friday")});
                                             }}}
                          .frame({.height = 230})}
            .padding(24);
    }
};

const GalleryPage page{"Lists and outlines", [] { return View(OutlinesPage{}); }};

} // namespace
} // namespace norvale
