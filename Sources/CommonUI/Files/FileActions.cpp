/*
 * Hands sets of paths to the Finder and the pasteboard, and turns kinds of files and their folders
 * into what a row shows.
 */
#include "FileActions.h"

#include <Files/FileType.h>
#include <Files/Path.h>
#include <Services/Pasteboard.h>
#include <Services/Workspace.h>
#include <Text/Lists.h>
#include <Views/FileIcons.h>

namespace norvale {

void FileActions::reveal(const std::set<std::string>& paths) {
    if (!paths.empty()) mac::Workspace::shared().reveal({paths.begin(), paths.end()});
}

void FileActions::copyPaths(const std::set<std::string>& paths) {
    // The lines follow the order of the set, sorted by path, and not the order of a table.
    mac::Pasteboard::general().setText(mac::joinedTexts(std::vector(paths.begin(), paths.end()), "\n"));
}

View FileActions::typeIcon(const std::optional<std::string>& typeIdentifier) {
    auto type = typeIdentifier ? mac::FileType::named(*typeIdentifier) : std::nullopt;
    // The icon is looked up with a made-up name such as "file.pdf". An absent or unknown kind
    // gives an empty name.
    return fileIcon(type ? "file." + std::string(type->usualExtension()) : "");
}

std::string FileActions::folderBreadcrumb(const std::string& path, const std::string& home) {
    std::string folder = mac::parent(path), base = mac::standardized(home);
    // A file directly in the home folder gets an empty text.
    if (folder == base) return {};
    // The slash keeps siblings out: with the home "/Users/me", the folder "/Users/media" must not
    // count as being inside it.
    if (!base.ends_with('/')) base += '/';
    if (!folder.starts_with(base)) return folder;
    std::string crumbs;
    // For "/Users/me/Documents/Work/a.txt", cutting off "/Users/me/" leaves "Documents/Work",
    // whose slash becomes " › ". Going byte by byte is fine in UTF-8, where a slash is never part
    // of a longer character.
    for (char byte : folder.substr(base.size()))
        byte == '/' ? crumbs += " › " : crumbs += byte;
    return crumbs;
}

} // namespace norvale
