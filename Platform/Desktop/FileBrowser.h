#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include <Data/Dates.h>
#include <Tasks/Observed.h>
#include <Views/Menu.h>
#include <Views/View.h>

namespace mac {

/// A folder that a person looks through: in the panels for opening and saving, and in the Finder's stand-in. Shows also
/// what a sandbox hides from the program. When its disk is pulled out, it shows the home folder.
class FileBrowser {
public:
    struct Item {
        std::string path, name;
        bool isFolder = false;
        Date modified;
        std::optional<std::int64_t> size; ///< of a plain file
    };

    explicit FileBrowser(const std::string& folder);

    void go(const std::string& folder);
    /// Shows the folder as it is now.
    void refresh();
    /// Shows the item in its folder.
    void reveal(const std::string& path);
    /// Makes a folder and goes there. Answers whether it could be made.
    bool createFolder(const std::string& name);

    Observed<std::string> folder;
    Observed<std::vector<Item>> items;
    Observed<std::set<std::string>> selection;
    /// Why the folder shows nothing.
    Observed<std::string> problem;

    const Item* item(const std::string& path) const;

private:
    std::string disk_; ///< may be pulled out
    std::shared_ptr<void> volumeObserver_;
};

/// Whether the folder is the person's Trash, or the part of it on another disk.
bool isTrash(const std::string& folder);

struct FileBrowserView {
    FileBrowser& browser;
    /// Items that can't be chosen are dimmed.
    std::function<bool(const FileBrowser::Item&)> canChoose;
    /// A double click on something that isn't a folder.
    std::function<void(const std::string& path)> open;
    /// What a Control-click offers for these paths.
    std::function<std::vector<MenuItem>(const std::set<std::string>& paths)> contextMenu;
    /// Among the places at the side, as there is no Dock.
    bool showsTrash = false;

    View body(Context& context) const;
};

} // namespace mac
