#include "Finder.h"

#include <map>
#include <set>

#include <Data/FileURL.h>
#include <Data/Utf8.h>
#include <Files/Attributes.h>
#include <Files/Covers.h>
#include <Files/PackageTypes.h>
#include <Files/Path.h>
#include <Services/QuitRequest.h>
#include <Views/Views.h>

#include "FileBrowser.h"

namespace mac {

std::shared_ptr<Window> Finder::show(View content, WindowOptions options) {
    std::erase_if(windows_, [](auto& window) { return !window->isVisible(); });
    options.isPanel = true;
    options.isOfOtherApp = true;
    windows_.push_back(std::make_shared<Window>(std::move(content), std::move(options)));
    windows_.back()->show();
    return windows_.back();
}

static View browserView(std::shared_ptr<FileBrowser> browser) {
    struct Kept {
        std::shared_ptr<FileBrowser> browser;
        View body(Context& context) const {
            auto shown = context.state(std::optional<std::string>());
            auto open = [=](const std::string& path) { shown = uncovered(path); };
            return View(FileBrowserView{*browser, {}, open}).filePreview(shown);
        }
    };
    return Kept{std::move(browser)};
}

bool Finder::reveal(const std::vector<std::string>& paths) {
    std::map<std::string, std::set<std::string>> folders;
    for (auto& path : paths)
        if (fileStatus(uncovered(path))) folders[parent(path)].insert(path);
    for (auto& [folder, items] : folders) {
        auto browser = std::make_shared<FileBrowser>(folder);
        browser->selection = items;
        show(browserView(browser), {.title = "Finder – " + repairText(lastComponent(folder)), .size = Size{760, 440}});
    }
    return !folders.empty();
}

bool Finder::openFile(const std::string& path) {
    if (!fileStatus(uncovered(path))) return false;
    std::string title = repairText(lastComponent(path));
    if (folderExists(uncovered(path)) && !isPackage(path))
        show(browserView(std::make_shared<FileBrowser>(path)), {.title = "Finder – " + title, .size = Size{760, 440}});
    else
        show(FilePreview(uncovered(path)), {.title = title, .size = Size{640, 460}});
    return true;
}

bool Finder::openURL(const std::string& url) {
    if (auto path = pathFromURL(url)) return openFile(*path);
    if (url.starts_with("x-apple.systempreferences:"))
        return startApplication("/System/Applications/System Settings.app", {url}).has_value();
    show(ContentUnavailable("This address opens in your browser", "globe", url),
         {.title = "Browser", .size = Size{460, 260}});
    return true;
}

static Task<void> closeWithApp(std::weak_ptr<Window> window, std::string bundlePath) {
    for (const auto& application : runningApplications())
        if (application.bundlePath == realCoveredPath(bundlePath)) co_await waitForEnd(application);
    if (auto open = window.lock()) open->close();
}

std::expected<void, std::string> Finder::open(const std::string& bundlePath, const std::string& text) {
    auto opened = Workspace::openApplication(bundlePath);
    if (!opened) return opened;
    std::string name = repairText(withoutExtension(lastComponent(bundlePath)));
    auto window = show(ContentUnavailable(name, "app", text), {.title = name, .size = Size{460, 260}});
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
