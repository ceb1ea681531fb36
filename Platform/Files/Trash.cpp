/*
 * Finds or makes the Trash that belongs to an item and moves items there under a name that is
 * free. `openTrash` chooses between the home folder's ".Trash" and the user's own folder in a
 * volume's ".Trashes", and checks its owner before anything is moved. Names are never looked up
 * beforehand: `namesInTrash` proposes them, and a move that can't replace anything finds out which
 * is free. `hide` and `showAgain` rename in the same way, but within the item's own folder.
 */
#include "Trash.h"

#include "ErrorCodes.h"
#include "Mounts.h"
#include "Path.h"

#include <array>
#include <chrono>
#include <cstdio>
#include <ctime>
#include <optional>
#include <unistd.h>

namespace mac {
namespace {

/// Anyone may make a Trash of his own in it, nobody may list it.
constexpr unsigned sharedTrashes = 01333;

// Work is done through `folder`; `path` only goes into results.
struct Place {
    OpenedFolder folder;
    std::string path;
};

std::expected<Place, int> openPlace(const std::string& path) {
    // `OpenedFolder::open` refuses links, so they are resolved first. The path that is told stays
    // as the caller wrote it.
    auto resolved = realPath(path);
    if (!resolved) return std::unexpected(resolved.error());
    auto folder = OpenedFolder::open(*resolved);
    if (!folder) return std::unexpected(folder.error());
    return Place{std::move(*folder), path};
}

std::expected<Place, int> enterOrMake(const Place& place, const std::string& name, unsigned permissions) {
    auto made = place.folder.makeFolder(name, permissions);
    // Making comes first, and a folder that exists already is the normal case. Any other error
    // counts only if nothing has the name: on a disk that refuses new folders, an existing one is
    // still entered.
    if (!made && made.error() != ErrorCode::fileExists && !place.folder.status(name))
        return std::unexpected(made.error());
    auto folder = place.folder.openFolder(name);
    if (!folder)
        return std::unexpected(folder.error() == ErrorCode::tooManyLinks ? ErrorCode::notPermitted : folder.error());
    return Place{std::move(*folder), joined(place.path, name)};
}

/// "/Volumes/Backup" for what lies on another volume than the home folder.
std::optional<std::string> otherVolume(const std::string& path, const std::string& home) {
    constexpr std::string_view volumes = "/Volumes/";
    if (!path.starts_with(volumes)) return std::nullopt;
    // The search begins behind "/Volumes/", at 9: in "/Volumes/Backup/a.txt" it finds the slash at
    // 15, which leaves "/Volumes/Backup". Without a further slash the whole path is the root.
    auto root = path.substr(0, path.find('/', volumes.size()));
    // A home folder on that same volume uses its own Trash, and so does an item in a plain folder
    // of "/Volumes" on which nothing is mounted.
    if (isInside(home, root) || !isMountPoint(root)) return std::nullopt;
    return root;
}

std::expected<Place, int> openTrash(const std::string& itemPath, const std::string& home) {
    auto volume = otherVolume(itemPath, home);
    auto place = openPlace(volume.value_or(home));
    // Each step runs only if the one before it succeeded, so the first error is the one returned.
    if (place && volume) place = enterOrMake(*place, ".Trashes", sharedTrashes);
    if (place) place = enterOrMake(*place, volume ? std::to_string(::geteuid()) : ".Trash", 0700);
    if (!place) return place;
    auto status = place->folder.status();
    if (!status) return std::unexpected(status.error());
    // Others can make folders in the shared ".Trashes", also one named after this user's number.
    // Only a folder that the effective user owns is taken.
    if (status->owner != ::geteuid()) return std::unexpected(ErrorCode::notPermitted);
    return place;
}

std::string timeOfDay() {
    auto now = std::chrono::system_clock::now();
    // Only the part below a second, 0 to 999; the rest comes from `seconds`.
    auto milliseconds = std::chrono::duration_cast<std::chrono::milliseconds>(now.time_since_epoch()).count() % 1000;
    std::time_t seconds = std::chrono::system_clock::to_time_t(now);
    std::tm local{};
    ::localtime_r(&seconds, &local);
    std::array<char, 32> text;
    std::snprintf(text.data(), text.size(), "%02d-%02d-%02d-%03d", local.tm_hour, local.tm_min, local.tm_sec,
                  static_cast<int>(milliseconds));
    return text.data();
}

/// At most `size` bytes, and only whole characters.
std::string_view beginning(std::string_view name, std::size_t size) {
    auto continuesCharacter = [](char byte) { return (byte & 0xC0) == 0x80; };
    if (name.size() <= size) return name;
    // In UTF-8, the first byte left out must not continue a character. "aé" has three bytes; cut
    // to two, byte 2 continues the "é", so the cut moves to 1 and leaves "a".
    while (size > 0 && continuesCharacter(name[size]))
        --size;
    return name.substr(0, size);
}

} // namespace

std::vector<std::string> namesInTrash(std::string_view name) {
    constexpr std::size_t longestName = 255;
    auto stamp = " " + timeOfDay();
    // A stamp like " 14-05-09-042" has 13 bytes and " 20" has 3, so 255 - 13 - 3 = 239 remain for
    // the name and its suffix, and even the last numbered name fits.
    auto room = longestName - stamp.size() - std::string_view(" 20").size();

    auto suffix = extension(name);
    if (!suffix.empty()) suffix.insert(0, ".");
    if (suffix.size() >= room) suffix.clear(); // a dot in a long name, not an extension
    name.remove_suffix(suffix.size());
    auto stamped = std::string(beginning(name, room - suffix.size())) + stamp;
    // The first is the name as it was, the second has the time: "a.txt", then "a
    // 14-05-09-042.txt". The loop adds " 2" to " 20" before the suffix, which makes 21 names.
    std::vector<std::string> names{std::string(name) + suffix, stamped + suffix};
    for (int number = 2; number <= 20; ++number)
        names.push_back(stamped + " " + std::to_string(number) + suffix);
    return names;
}

std::expected<std::string, int> moveUnderFreeName(const OpenedItem& item, const OpenedFolder& trash) {
    for (const auto& name : namesInTrash(item.name)) {
        // The move itself tests whether the name is free, so nobody can take it between a question
        // and the move. Only a taken name leads to the next try; another error would come again
        // and ends the search.
        auto moved = moveExclusively(item.folder, item.name, trash, name, item.held);
        if (moved) return name;
        bool isTaken = moved.error() == ErrorCode::fileExists || moved.error() == ErrorCode::notEmpty;
        if (!isTaken) return std::unexpected(moved.error());
    }
    return std::unexpected(ErrorCode::fileExists);
}

std::expected<void, int> hide(const OpenedItem& item, const std::string& hiddenName) {
    const auto hidden = moveExclusively(item.folder, item.name, item.folder, hiddenName, item.held);
    // A network disk that has lost the answer may show the item under its old name, and take it for another one.
    if (!hidden || item.liesIn(item.folder, hiddenName) || item.liesIn(item.folder, item.name)) return hidden;
    // Passed on without `held`: what has the hidden name now is another entry, and a move that
    // insisted on the held one would put it back.
    showAgain({item.folder, item.name, item.path}, hiddenName); // another one took its name right before
    return std::unexpected(ErrorCode::noSuchFile);
}

std::optional<std::string> showAgain(const OpenedItem& item, const std::string& hiddenName) {
    // Begins with the old name. Unlike `moveUnderFreeName` it goes on after any error, and when
    // every name fails, the item keeps its hidden name.
    for (const auto& name : namesInTrash(item.name))
        if (moveExclusively(item.folder, hiddenName, item.folder, name, item.held)) return name;
    return std::nullopt;
}

// Just the text: unlike `openTrash` this neither makes the folder nor checks its owner.
std::string volumeTrash(const std::string& volume) { return joined(volume, ".Trashes/" + std::to_string(::geteuid())); }

std::expected<std::string, int> trashFor(const std::string& itemPath, const std::string& home) {
    // Not a mere question: a Trash that doesn't exist yet is made.
    auto trash = openTrash(itemPath, home);
    if (!trash) return std::unexpected(trash.error());
    return trash->path;
}

std::expected<std::string, int> moveToTrash(const OpenedItem& item, const std::string& home) {
    auto trash = openTrash(item.path, home);
    if (!trash) return std::unexpected(trash.error());
    auto name = moveUnderFreeName(item, trash->folder);
    if (!name) return name;
    return joined(trash->path, *name);
}

} // namespace mac
