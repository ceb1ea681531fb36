/*
 * Chooses the picture that stands for a path, going by its suffix, its file status and, for links,
 * the target. fileIcon tries the cases from special to general and returns at the first that fits:
 * link, app, mount point, plain folder, program and, last of all, a document. Small constant
 * tables turn folder names and suffixes into symbols, and drawn wraps the chosen drawing function
 * in a view.
 */
#include "FileIcons.h"

#include <algorithm>
#include <cctype>
#include <filesystem>
#include <span>

#include <Files/Attributes.h>
#include <Files/Path.h>

#include "AppIcon.h"
#include "Drawing.h"
#include "FileIconDrawing.h"
#include "Image.h"

namespace mac {

namespace {

struct Named {
    std::string_view name, symbol;
};

/// Folders that the Finder marks.
constexpr Named markedFolders[] = {
    {"Applications", "square.grid.2x2"},
    {"Desktop", "dock.rectangle"},
    {"Documents", "doc.text"},
    {"Downloads", "arrow.down.circle"},
    {"Library", "book"},
    {"Movies", "film"},
    {"Music", "music.note"},
    {"Pictures", "photo"},
    {"Users", "person.2"},
};

// Suffixes must stand here in lower case, because fileIcon lowers a file's suffix before it
// searches: "JPG" finds "jpg". A suffix without an entry gives a sheet without a symbol.
constexpr Named documentKinds[] = {
    {"aif", "music.note"},    {"aiff", "music.note"},   {"avi", "film"},       {"bmp", "photo"},
    {"bz2", "archivebox"},    {"dmg", "externaldrive"}, {"doc", "doc.text"},   {"docx", "doc.text"},
    {"flac", "music.note"},   {"gif", "photo"},         {"gz", "archivebox"},  {"heic", "photo"},
    {"iso", "externaldrive"}, {"jpeg", "photo"},        {"jpg", "photo"},      {"json", "doc.text"},
    {"log", "doc.text"},      {"m4a", "music.note"},    {"m4v", "film"},       {"md", "doc.text"},
    {"mkv", "film"},          {"mov", "film"},          {"mp3", "music.note"}, {"mp4", "film"},
    {"pages", "doc.text"},    {"pdf", "doc.text"},      {"pkg", "archivebox"}, {"plist", "gearshape"},
    {"png", "photo"},         {"rar", "archivebox"},    {"raw", "photo"},      {"rtf", "doc.text"},
    {"tar", "archivebox"},    {"tif", "photo"},         {"tiff", "photo"},     {"txt", "doc.text"},
    {"wav", "music.note"},    {"webp", "photo"},        {"xz", "archivebox"},  {"zip", "archivebox"},
};

/// Folders that the Finder shows as one file.
constexpr std::string_view packages[] = {"bundle", "framework", "kext", "photoslibrary", "plugin", "prefPane", "xpc"};

// An unknown name gives an empty symbol. The result points into the table, not into `name`, so a
// temporary name is fine.
std::string_view symbolOf(std::span<const Named> table, std::string_view name) {
    auto found = std::ranges::find(table, name, &Named::name);
    return found == table.end() ? std::string_view() : found->symbol;
}

std::string lowered(std::string text) {
    for (char& letter : text)
        letter = char(std::tolower(static_cast<unsigned char>(letter)));
    return text;
}

template <class Draw>
View drawn(Draw draw) {
    return View(Drawing(std::move(draw))).accessibilityHidden();
}

} // namespace

View fileIcon(const std::string& path) {
    std::string suffix = extension(path);
    auto status = fileStatus(path);
    if (status && status->isLink()) {
        // Safari lies with the system. To people, its link in "Applications" is the app itself.
        std::error_code error;
        const auto target = std::filesystem::read_symlink(path, error).native();
        if (!isInside(target, "/System/Cryptexes")) return drawn(drawLinkIcon);
        // From here on the status is the target's, while suffix and name still come from the
        // link's own path.
        status = fileStatus(target);
    }
    // False without a status, so `status->` behind `isFolder &&` never touches an empty one.
    bool isFolder = status && status->kind == FileKind::folder;
    if (suffix == "app" && (isFolder || !status)) { // one that was just removed keeps its icon
        if (Picture icon = appIcon(path)) return View(Image(icon).resizable()).accessibilityHidden();
        return drawn(drawAppIcon);
    }
    // This must come before the test for plain folders, since a mount point is a folder too.
    if (isFolder && status->isMountPoint) return drawn(drawDriveIcon);
    // A package such as "Some.framework" fails this test and ends as a document sheet with its
    // suffix as the label. The lambda owns its copy of the symbol because it is kept beyond this
    // call.
    if (isFolder && std::ranges::find(packages, suffix) == std::end(packages))
        return drawn([mark = std::string(symbolOf(markedFolders, lastComponent(path)))](Canvas& canvas, Size size) {
            drawFolderIcon(canvas, size, mark);
        });
    // 0111 covers the execute bits of owner, group and others; one of them is enough. A file with
    // a suffix, such as "run.sh", stays a document even when it can be executed.
    if (!isFolder && suffix.empty() && status && (status->permissions & 0111)) return executableIcon();
    // Only the search uses the lowered suffix; the label keeps the letters as they are in the
    // name.
    return drawn([symbol = std::string(symbolOf(documentKinds, lowered(suffix))), suffix](Canvas& canvas, Size size) {
        drawDocumentIcon(canvas, size, symbol, suffix);
    });
}

View executableIcon() { return drawn(drawExecutableIcon); }

} // namespace mac
