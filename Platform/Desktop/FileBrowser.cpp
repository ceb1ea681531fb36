/*
 * Lists a folder, keeps what is selected in it, and draws it as a table beside a column of places.
 * `go` is the one way to another folder: it reads the entries, then replaces folder, items,
 * selection and problem together, and refreshing, revealing and creating folders build on it.
 * Paths as the user sees them are kept in the state and pass through `uncovered` just before the
 * disk is touched. The view holds only a reference, so the browser must outlive it and its
 * callbacks.
 */
#include "FileBrowser.h"

#include <filesystem>

#include <Data/Utf8.h>
#include <Files/Covers.h>
#include <Files/Listing.h>
#include <Files/Mounts.h>
#include <Files/PackageTypes.h>
#include <Files/Path.h>
#include <Files/Trash.h>
#include <Services/Users.h>
#include <Services/VolumeChanges.h>
#include <Text/Bytes.h>
#include <Text/Compare.h>
#include <Text/Dates.h>
#include <Views/Table.h>
#include <Views/TitleButtonStyle.h>
#include <Views/Views.h>

namespace mac {

static std::string personsTrash() { return joined(homeFolder(), ".Trash"); }

// True for the home Trash and for a folder directly inside a `.Trashes`:
// `/Volumes/Disk/.Trashes/501` has the parent `/Volumes/Disk/.Trashes`, whose last component
// matches. `.Trashes` itself doesn't count.
bool isTrash(const std::string& folder) {
    return folder == personsTrash() || lastComponent(parent(folder)) == ".Trashes";
}

/// Each disk has a Trash of its own, and people see them as one.
static std::vector<std::string> shownWith(const std::string& folder) {
    std::vector<std::string> others;
    // Only the home Trash is shown together with others; for another folder the list stays empty.
    if (folder != personsTrash()) return others;
    for (const auto& volume : mountedVolumes())
        if (!volume.isRoot) others.push_back(volumeTrash(volume.path));
    return others;
}

static bool isShown(const std::string& folder, const FolderEntry& entry) {
    // All that a Mac shows at the top of its disk.
    constexpr std::string_view topFolders[] = {"Applications", "Library", "System", "Users"};
    if (folder == "/") return std::ranges::count(topFolders, entry.name) > 0;
    // Below the top, an entry is left out for a leading dot or for the hidden flag, either being
    // enough.
    return !entry.name.starts_with('.') && !(entry.status.flags & FileFlags::hidden);
}

/// Where its disk is mounted; nothing when the folder is gone.
static std::string diskOf(const std::string& folder) {
    const auto volume = volumeOf(uncovered(folder));
    return volume ? volume->path : "";
}

FileBrowser::FileBrowser(const std::string& first) {
    // Comes before observing, as it sets the `disk_` that the observer compares with.
    go(first);
    volumeObserver_ = observeVolumes([this] {
        // Once the disk is gone, the folder lies on another mount or on none, so the result
        // differs from the stored path. A change to some other disk leaves the browser where it
        // is.
        if (diskOf(folder) != disk_) go(homeFolder());
    });
}

// Everything is gathered in `found` before the state changes. A folder that can't be read still
// becomes the current one, with no items of its own and a problem text.
void FileBrowser::go(const std::string& path) {
    std::vector<Item> found;
    // Answers whether the folder could be read. An unreadable one adds nothing, through the empty
    // list in `value_or`.
    const auto add = [&](const std::string& shown) {
        const auto listed = listFolder(uncovered(shown));
        for (auto& entry : listed.value_or(std::vector<FolderEntry>())) {
            if (!isShown(shown, entry)) continue;
            std::string full = joined(shown, entry.name);
            // The second test takes in an entry whose own status is no folder but whose path leads
            // to one, such as a link. A package counts as a file even though it is a folder on the
            // disk.
            bool isFolder = (entry.status.isFolder() || folderExists(uncovered(full))) && !isPackage(entry.name);
            // The path keeps the name exactly as on the disk, since it identifies the item; only
            // the shown name is repaired.
            found.push_back({full, repairText(entry.name), isFolder, entry.status.modified});
            if (entry.status.isFile()) found.back().size = entry.status.size;
        }
        return listed.has_value();
    };
    const bool listed = add(path);
    // The results are ignored here: an unreadable Trash on another disk just adds nothing, and
    // only the folder asked for decides on `problem`.
    std::ranges::for_each(shownWith(path), add);
    // Sorted after all folders were added, so that items from several Trashes mix in one order.
    sortLikeFinder(found, &Item::name);
    folder = path;
    disk_ = diskOf(path);
    items.edit([&](auto& now) { now = std::move(found); });
    // The old selection holds paths of the former folder, which the new items needn't contain.
    selection = std::set<std::string>();
    problem = listed ? "" : "You don’t have permission to see the contents of this folder.";
}

void FileBrowser::refresh() {
    // Taken before `go`, which clears the selection. Afterwards the paths that are gone are
    // dropped: with A and B selected and B deleted, A stays selected.
    auto selected = selection.get();
    go(std::string(folder));
    std::erase_if(selected, [&](const std::string& path) { return !item(path); });
    selection = std::move(selected);
}

void FileBrowser::reveal(const std::string& path) {
    go(parent(path));
    // An item that is hidden or missing isn't in the list; then the parent is shown with nothing
    // selected.
    if (item(path)) selection = std::set{path};
}

bool FileBrowser::createFolder(const std::string& name) {
    std::error_code error;
    std::string path = joined(folder.get(), name);
    // Also false, without an error, when the folder already exists, so a name in use counts as a
    // failure and the browser stays where it is.
    if (!std::filesystem::create_directory(uncovered(path), error)) return false;
    go(path);
    return true;
}

// Searches by full path. The pointer leads into `items` and is void after the next `go`.
const FileBrowser::Item* FileBrowser::item(const std::string& path) const {
    auto found = std::ranges::find(items.get(), path, &Item::path);
    return found == items->end() ? nullptr : &*found;
}

namespace {

struct Place {
    std::string name, path, symbol;
};

std::vector<Place> favourites() {
    std::string home = homeFolder();
    std::vector<Place> places{{"Applications", "/Applications", "square.grid.2x2"},
                              {"Desktop", home + "/Desktop", "dock.rectangle"},
                              {"Documents", home + "/Documents", "doc"},
                              {"Downloads", home + "/Downloads", "arrow.down.circle"},
                              {lastComponent(home), home, "house"}};
    // Standard folders that don't exist here are left out, so no row leads nowhere.
    std::erase_if(places, [](auto& place) { return !folderExists(uncovered(place.path)); });
    return places;
}

std::vector<Place> disks() {
    std::vector<Place> places;
    for (auto& volume : mountedVolumes())
        if (volume.isBrowsable)
            places.push_back({volume.name.value_or(lastComponent(volume.path)), volume.path,
                              volume.isRoot ? "internaldrive" : "externaldrive"});
    return places;
}

struct PlaceRow {
    Place place;
    bool isSelected;
    std::function<void()> go;

    View body(Context& context) const {
        View label = HStack{{.spacing = 7},
                            Symbol(place.symbol).font(Font::system(13)).foreground(context[env::tint]).frame(18, 16),
                            Text(place.name).lineLimit(1),
                            Spacer(0)};
        View back = RoundedRectangle(6).fill(Color::primary.opacity(isSelected ? 0.1 : 0));
        return Button(label.padding({.horizontal = 8}).frame({.height = 26}).background(back), go)
            .buttonStyle(TitleButtonStyle{.ring = {}})
            .accessibilitySelected(isSelected);
    }
};

View placeList(FileBrowser& browser, const std::string& title, const std::vector<Place>& places) {
    View heading = Text(title).font(Font::system(11, Weight::semibold)).foreground(Color::secondary);
    return VStack{
        {.alignment = HorizontalAlignment::leading, .spacing = 1},
        heading.padding({.leading = 8, .bottom = 3}),
        ForEach(places, &Place::path,
                [&](const Place& place) {
                    // The path is copied, as the list of places may be gone when the row is
                    // clicked; the browser is only referred to.
                    return PlaceRow{place, browser.folder.get() == place.path,
                                    [&browser, path = place.path] { browser.go(path); }};
                }),
    };
}

std::string folderName(const std::string& path) {
    if (path == "/") return "Macintosh HD";
    return isTrash(path) ? "Trash" : repairText(lastComponent(path));
}

/// The folder's name; its menu leads to the folders around it.
View pathMenu(FileBrowser& browser) {
    return Menu(folderName(browser.folder), [&browser] {
        std::vector<MenuItem> around;
        // Walks up from the shown folder, which comes first itself. `/Users/Shared/Music` gives
        // Music, Shared, Users and Macintosh HD. The end is tested after adding, so that the top
        // is in the menu, too.
        for (std::string path = browser.folder;; path = parent(path)) {
            around.push_back(
                {.title = folderName(path), .action = [&browser, path] { browser.go(path); }, .symbol = "folder"});
            if (path == "/" || path.empty()) break;
        }
        return around;
    });
}

} // namespace

View FileBrowserView::body(Context&) const {
    auto* shown = &browser;
    // Folders keep full opacity even where they can't be chosen, because one can still go into
    // them. Without `canChoose` nothing is dimmed.
    auto dimming = [mayChoose = canChoose](const FileBrowser::Item& item) {
        return item.isFolder || !mayChoose || mayChoose(item) ? 1.0 : 0.4;
    };
    // Acts on exactly one item: a folder is entered, anything else is passed to `open` if there is
    // one. The path is copied, because `go` replaces the items that own it.
    auto choose = [shown, open = open](const std::set<std::string>& ids) {
        if (ids.size() != 1) return;
        auto* item = shown->item(*ids.begin());
        if (item && item->isFolder)
            shown->go(std::string(item->path));
        else if (item && open)
            open(std::string(item->path));
    };
    auto nameCell = [dimming](const FileBrowser::Item& item) {
        return HStack{{.spacing = 6},
                      fileIcon(uncovered(realCoveredPath(item.path))).frame(18, 18), // a linked folder opens, too
                      Text(item.name).lineLimit(1).truncation(Truncation::middle),
                      Spacer(0)}
            .opacity(dimming(item));
    };
    auto dateCell = [](const FileBrowser::Item& item) {
        return Text(shortDate(item.modified)).foreground(Color::secondary).lineLimit(1);
    };
    auto sizeCell = [](const FileBrowser::Item& item) {
        return Text(item.size ? byteCount(*item.size) : "--").foreground(Color::secondary).lineLimit(1);
    };
    View list = Table<FileBrowser::Item, std::string>(browser.items, &FileBrowser::Item::path, browser.selection)
                    .accessibilityLabel("Files")
                    .column({.title = "Name", .minWidth = 160, .idealWidth = 290}, nameCell)
                    .column({.title = "Date Modified", .minWidth = 90, .idealWidth = 110}, dateCell)
                    .column({.title = "Size", .minWidth = 60, .idealWidth = 80}, sizeCell)
                    .actions({.contextMenu = contextMenu, .primary = choose});
    // Takes the place of the table only; the bar and the places stay, so the user can go
    // elsewhere.
    if (!browser.problem->empty()) list = ContentUnavailable("Can’t Open This Folder", "lock", browser.problem);
    auto locations = disks();
    if (showsTrash) locations.push_back({"Trash", personsTrash(), "trash"});
    View places = VStack{{.alignment = HorizontalAlignment::leading, .spacing = 16},
                         placeList(browser, "Favorites", favourites()),
                         placeList(browser, "Locations", locations),
                         Spacer()};
    bool isTop = browser.folder.get() == "/";
    View up = Button(Symbol("chevron.up").font(Font::system(11, Weight::bold)),
                     [shown] { shown->reveal(std::string(shown->folder)); })
                  .disabled(isTop)
                  .accessibilityLabel("Enclosing Folder");
    View bar = HStack{{.spacing = 8}, up, pathMenu(browser), Spacer()}.padding({.horizontal = 10, .vertical = 8});
    // Equal minimum and maximum keep the side column at 160, so the files take up the rest of the
    // width.
    return SplitView({}, {{.content = places.padding(10), .minimum = 160, .maximum = 160},
                          {.content = VStack{{.spacing = 0}, bar, Divider(), list}, .minimum = 300}});
}

} // namespace mac
