/*
 * Reads and changes the property list files in which the system keeps a user's login items and
 * recently used things. Nothing is held between calls but the file's path: append and remove read
 * the whole list, alter it and write it back, and snapshot reads it anew. One lock, shared by all
 * lists, covers each of these rounds, so that two threads of the program can't overwrite each
 * other's changes.
 */
#include "SharedFileList.h"

#include "Users.h"

#include <Data/FileURL.h>
#include <Data/PropertyList.h>
#include <Files/AtomicWrite.h>
#include <Files/Attributes.h>
#include <Files/Covers.h>
#include <Files/ErrorCodes.h>
#include <Files/Path.h>

#include <algorithm>
#include <filesystem>
#include <mutex>

/// Each list is a property list with the key "items": dictionaries with "id", "name" and "url".
namespace mac {

namespace {

std::string fileName(SharedFileList::Kind kind) {
    switch (kind) {
    case SharedFileList::Kind::sessionLoginItems: return "SessionLoginItems";
    case SharedFileList::Kind::recentApplications: return "RecentApplications";
    case SharedFileList::Kind::recentDocuments: return "RecentDocuments";
    case SharedFileList::Kind::recentServers: break;
    }
    return "RecentServers";
}

std::mutex mutex;

// A missing file counts as an empty list, so the first append can create it. Any other failure, or
// a file without an array under "items", gives nothing, which keeps append and remove from writing
// over a list they couldn't read.
std::optional<PropertyList::Array> readItems(const std::string& file) {
    auto bytes = readFile(file);
    if (!bytes) return bytes.error() == ErrorCode::noSuchFile ? std::optional(PropertyList::Array()) : std::nullopt;
    auto list = PropertyList::parse(*bytes);
    auto items = list ? list->find("items") : nullptr;
    if (!items || !items->array()) return {};
    return *items->array();
}

bool writeItems(const std::string& file, PropertyList::Array items) {
    std::error_code error;
    std::filesystem::create_directories(parent(file), error);
    PropertyList::Dictionary list{{"items", std::move(items)}};
    return replaceFile(file, PropertyList(std::move(list)).binary(), 0600).has_value();
}

// An item whose "id" is missing or not an integer counts as 0.
std::uint32_t idOf(const PropertyList& item) {
    auto id = item.find("id");
    return id ? static_cast<std::uint32_t>(id->integer().value_or(0)) : 0;
}

SharedFileList::Item read(const PropertyList& item) {
    auto path = pathFromURL(item.text("url").value_or(""));
    // The item stays in the list with its name when its file has gone; only the path is dropped.
    if (path && !fileExists(uncovered(*path))) path.reset();
    return {idOf(item), item.text("name").value_or(""), path};
}

} // namespace

std::optional<SharedFileList> SharedFileList::create(Kind kind) {
    SharedFileList list(uncovered(homeFolder() +
                                  "/Library/Application Support/com.apple.sharedfilelist/com.apple.LSSharedFileList." +
                                  fileName(kind) + ".sfl3"));
    // A trial read, so that a caller gets an object only for a list that could be read at that
    // moment.
    if (!list.snapshot()) return {};
    return list;
}

std::optional<std::vector<SharedFileList::Item>> SharedFileList::snapshot() const {
    std::lock_guard lock(mutex);
    auto stored = readItems(file_);
    if (!stored) return {};
    std::vector<Item> items;
    std::ranges::transform(*stored, std::back_inserter(items), read);
    return items;
}

bool SharedFileList::append(const std::string& path) const {
    std::lock_guard lock(mutex);
    auto items = readItems(file_);
    if (!items || !fileExists(uncovered(path))) return false;
    // The new id is one above the highest in the list, not the count: ids 3, 7 and 5 give 8. Thus
    // it can't meet one that is left after removals.
    std::uint32_t last = 0;
    for (const auto& item : *items)
        last = std::max(last, idOf(item));
    items->push_back(PropertyList::Dictionary{{"id", last + 1},
                                              {"name", withoutExtension(lastComponent(path))},
                                              {"url", fileURL(path, folderExists(uncovered(path)))}});
    return writeItems(file_, std::move(*items));
}

bool SharedFileList::remove(std::uint32_t id) const {
    std::lock_guard lock(mutex);
    auto items = readItems(file_);
    // When no item has the id, the file isn't written at all.
    if (!items || std::erase_if(*items, [&](const PropertyList& item) { return idOf(item) == id; }) == 0) return false;
    return writeItems(file_, std::move(*items));
}

bool SharedFileList::removeAll() const {
    std::lock_guard lock(mutex);
    // The old content isn't read first, so this also replaces a list that can't be parsed.
    return writeItems(file_, {});
}

} // namespace mac
