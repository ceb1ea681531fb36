/*
 * Builds the menu for a selection of files and carries out its commands by running launchctl once
 * for each path. A selection that lies wholly in the Trash can be put back; one with any item
 * outside it can be moved to the Trash.
 */
#include "FinderMenu.h"

#include <algorithm>

#include <Data/FileURL.h>
#include <Data/Utf8.h>
#include <Files/Path.h>
#include <Services/Process.h>

#include "Alert.h"
#include "FileBrowser.h"

namespace mac {
namespace {

bool isInTrash(const std::string& path) { return isTrash(parent(path)); }

/// launchd moves things for the Finder: it is in no sandbox, and may move what belongs to the system.
ProgramResult ask(const char* verb, const std::string& path) {
    auto result = runProgram("/bin/launchctl", {verb, fileURL(path)});
    // A tool that can't be run becomes status -1, so callers need to test only the status.
    return result ? *result : ProgramResult{.status = -1, .error = result.error()};
}

bool canBePutBack(const std::string& path) { return ask("trashed-from", path).status == 0; }

MenuItem item(const std::string& title, const char* verb, const std::set<std::string>& paths,
              const std::function<void()>& moved) {
    return {title, [=] {
                for (const std::string& path : paths) {
                    const ProgramResult result = ask(verb, path);
                    if (result.status == 0) continue;
                    runAlert({.title = "“" + repairText(lastComponent(path)) + "” can’t be moved.",
                              .message = result.error});
                    // Stops at the first failure. Earlier items have moved by then, so `moved` is
                    // called all the same.
                    break;
                }
                moved();
            }};
}

} // namespace

std::vector<MenuItem> finderMenu(const std::set<std::string>& paths, const std::function<void()>& moved) {
    if (paths.empty()) return {};
    if (!std::ranges::all_of(paths, isInTrash)) return {item("Move to Trash", "trash", paths, moved)};
    MenuItem putBack = item("Put Back", "put-back", paths, moved);
    // Runs the tool while the menu is built, until one path fails.
    putBack.isEnabled = std::ranges::all_of(paths, canBePutBack);
    return {putBack};
}

} // namespace mac
