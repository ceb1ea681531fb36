/*
 * Plays the Finder and other apps with windows of this program. Requests to reveal, open or launch
 * something end in a folder browser, a file preview or a plain notice, and the windows share one
 * list that keeps them alive. Folder windows poll the disk for changes, while an app's window
 * waits in a task for that app to end. A failed launch comes back as an error and leaves no window
 * behind.
 */
#include "Finder.h"

#include <map>
#include <set>

#include <Data/FileURL.h>
#include <Data/Utf8.h>
#include <Files/Attributes.h>
#include <Files/Covers.h>
#include <Files/PackageTypes.h>
#include <Files/Path.h>
#include <Services/Bundle.h>
#include <Services/QuitRequest.h>
#include <Views/Views.h>

#include "Alert.h"
#include "Application.h"
#include "FileBrowser.h"
#include "FinderMenu.h"

namespace mac {

std::shared_ptr<Window> Finder::show(View content, WindowOptions options) {
    // Windows that are no longer visible leave the list only here, so a closed one lives on until
    // the next is shown.
    std::erase_if(windows_, [](auto& window) { return !window->isVisible(); });
    options.isPanel = true;
    options.isOfOtherApp = true;
    windows_.push_back(std::make_shared<Window>(std::move(content), std::move(options)));
    windows_.back()->show();
    return windows_.back();
}

namespace {

/// Shows also what others change in the folder. A worker looks: the disk may sleep.
Task<void> follow(std::shared_ptr<FileBrowser> browser) {
    // The folder is worked out once, at the start. Without a status the time is the default
    // Date(), so the loss of a folder that had another time counts as a change.
    const auto lastChange = [folder = uncovered(browser->folder)] {
        const auto status = fileStatus(folder);
        return status ? status->modified : Date();
    };
    // The first reading is only the baseline. The test is for inequality, so a time that jumps
    // back refreshes too.
    for (auto shown = co_await onWorker(lastChange); !isCancelled(); co_await sleepFor(std::chrono::seconds(1))) {
        const auto now = co_await onWorker(lastChange);
        if (now != shown) browser->refresh();
        shown = now;
    }
}

struct FolderView {
    std::shared_ptr<FileBrowser> browser;

    View body(Context& context) const {
        // Holds the path under preview; without a value there is none.
        auto shown = context.state(std::optional<std::string>());
        auto open = [=](const std::string& path) {
            if (extension(path) != "app")
                shown = uncovered(path);
            else if (auto opened = Workspace::shared().openApplication(path); !opened)
                runAlert({.title = opened.error()});
        };
        // The callback holds the browser by shared pointer and refreshes it at once, ahead of the
        // next poll.
        auto menu = [shown = browser](const std::set<std::string>& paths) {
            return finderMenu(paths, [shown] { shown->refresh(); });
        };
        // `follow` settles its folder when it starts, so the task is given the current folder
        // along with its function.
        return View(FileBrowserView{*browser, {}, open, menu, true})
            .filePreview(shown)
            .task(browser->folder.get(), [shown = browser] { return follow(shown); });
    }
};

/// Stands for an app's windows. Its menu is the one that an app always has.
struct AppView {
    std::string name, bundlePath, text;

    View body(Context&) const {
        // Nothing here closes the window, and the result of the request is dropped. `closeWithApp`
        // closes it once the app has ended, so an app that stays open keeps its window.
        auto quit = [path = realCoveredPath(bundlePath)] { // with the helper apps that lie in it
            for (const auto& application : runningApplications())
                if (application.bundlePath == path || isInside(application.bundlePath, path))
                    (void)quitByPerson(application);
        };
        const KeyChord quitKeys('q', {.command = true});
        // `name = name` copies the member. With [=] alone the lambda would hold `this` and depend
        // on the view outliving the menu.
        auto menus = [=, name = name] {
            return std::vector{
                MenuItem::submenu(name, {{.title = "Quit " + name, .action = quit, .shortcut = quitKeys}})};
        };
        return VStack{{.spacing = 0},
                      HStack{{.spacing = 0}, MenuBar(menus), Spacer()}.padding({.horizontal = 6, .vertical = 4}),
                      Divider(),
                      ContentUnavailable(name, "app", text)}
            .keyboardShortcut(quitKeys, quit);
    }
};

} // namespace

bool Finder::reveal(const std::vector<std::string>& paths) {
    // Groups the items by parent, for one window a folder: /a/x, /a/y and /b/z give two windows.
    // The set drops duplicates.
    std::map<std::string, std::set<std::string>> folders;
    // Missing items are skipped, so the result is true as soon as one of the paths exists.
    for (auto& path : paths)
        if (fileStatus(uncovered(path))) folders[parent(path)].insert(path);
    for (auto& [folder, items] : folders) {
        auto browser = std::make_shared<FileBrowser>(folder);
        browser->selection = items;
        show(FolderView{browser}, {.title = "Finder", .size = Size{760, 440}});
    }
    return !folders.empty();
}

bool Finder::openFile(const std::string& path) {
    if (!fileStatus(uncovered(path))) return false;
    // A package is a folder on disk but is previewed like a file.
    if (folderExists(uncovered(path)) && !isPackage(path))
        show(FolderView{std::make_shared<FileBrowser>(path)}, {.title = "Finder", .size = Size{760, 440}});
    else
        show(FilePreview(uncovered(path)), {.title = repairText(lastComponent(path)), .size = Size{640, 460}});
    return true;
}

bool Finder::openURL(const std::string& url) {
    // File addresses come first, then settings; whatever is left gets a notice with the address
    // and counts as opened.
    if (auto path = pathFromURL(url)) return openFile(*path);
    if (url.starts_with("x-apple.systempreferences:"))
        return startApplication("/System/Applications/System Settings.app", {url}).has_value();
    show(ContentUnavailable("This address opens in your browser", "globe", url),
         {.title = "Browser", .size = Size{460, 260}});
    return true;
}

// The parameters are values because the task outlives the call that starts it. The weak pointer
// lets the window go while the task still waits.
static Task<void> closeWithApp(std::weak_ptr<Window> window, std::string bundlePath) {
    for (const auto& application : runningApplications())
        if (application.bundlePath == realCoveredPath(bundlePath)) co_await waitForEnd(application);
    if (auto open = window.lock()) open->close();
}

std::expected<void, std::string> Finder::open(const std::string& bundlePath, const std::string& text) {
    // A request for this very program brings it forward and needs no window to stand for it.
    if (realCoveredPath(bundlePath) == Bundle::main().path()) {
        Application::activate();
        return {};
    }
    auto opened = Workspace::openApplication(bundlePath);
    if (!opened) return opened;
    std::string name = repairText(withoutExtension(lastComponent(bundlePath)));
    auto window = show(AppView{name, bundlePath, text}, {.title = name, .size = Size{460, 260}});
    // Has to follow the launch: `closeWithApp` closes the window at once when it finds no running
    // app at that path.
    start(closeWithApp(window, bundlePath));
    return {};
}

std::expected<void, std::string> Finder::openApplication(const std::string& bundlePath) {
    return open(bundlePath, "This app is open.");
}

std::expected<void, std::string> Finder::openPage(const std::string& url, const std::string& bundlePath) {
    return open(bundlePath, url);
}

} // namespace mac
