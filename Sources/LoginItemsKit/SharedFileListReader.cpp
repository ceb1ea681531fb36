#include "SharedFileListReader.h"

#include <SafeDelete/PathRules.h>
#include <Services/SharedFileList.h>

#include <algorithm>
#include <set>

namespace norvale {
namespace {

using Item = mac::SharedFileList::Item;

/// The list, opened, and its items at this moment.
struct OpenList {
    mac::SharedFileList list;
    std::vector<Item> items;
};

std::optional<OpenList> open() {
    auto list = mac::SharedFileList::create(mac::SharedFileList::Kind::sessionLoginItems);
    auto items = list ? list->snapshot() : std::nullopt;
    if (!items) return std::nullopt;
    return OpenList{std::move(*list), std::move(*items)};
}

bool isSameApp(const std::optional<std::string>& path, const std::string& app) {
    return path && isSamePath(standardizedPath(*path), standardizedPath(app));
}

bool isListed(const std::string& app, const std::vector<Item>& items) {
    return std::ranges::any_of(items, [&](const Item& item) { return isSameApp(item.path, app); });
}

} // namespace

std::optional<std::vector<OpenAtLoginEntry>> SharedFileListReader::entries() {
    auto opened = open();
    if (!opened) return std::nullopt;
    std::vector<OpenAtLoginEntry> entries;
    for (const Item& item : opened->items)
        entries.push_back({item.name, item.path});
    return entries;
}

bool SharedFileListReader::contains(const std::string& app) {
    auto opened = open();
    return opened && isListed(app, opened->items);
}

bool SharedFileListReader::add(const std::string& app) {
    auto opened = open();
    if (!opened) return false;
    return isListed(app, opened->items) || (opened->list.append(app) && contains(app));
}

bool SharedFileListReader::remove(const std::string& app) {
    auto opened = open();
    if (!opened) return false;
    for (const Item& item : opened->items)
        if (isSameApp(item.path, app)) opened->list.remove(item.id);
    auto left = opened->list.snapshot();
    return left && !isListed(app, *left);
}

std::optional<std::vector<OpenAtLoginAppEntry>> SharedFileListReader::entriesOf(const std::string& app) {
    auto opened = open();
    if (!opened) return std::nullopt;
    std::vector<OpenAtLoginAppEntry> found;
    for (const Item& item : opened->items)
        if (item.path && isSameOrInside(standardizedPath(*item.path), standardizedPath(app)))
            found.push_back({item.id, *item.path});
    return found;
}

std::size_t SharedFileListReader::removeEntries(const std::vector<OpenAtLoginAppEntry>& entries) {
    std::set<std::uint32_t> wanted;
    for (const OpenAtLoginAppEntry& entry : entries)
        wanted.insert(entry.id);
    auto opened = wanted.empty() ? std::nullopt : open();
    if (!opened) return 0;
    auto isWanted = [&](const Item& item) { return wanted.contains(item.id); };
    std::size_t removed = 0;
    for (const Item& item : opened->items)
        if (isWanted(item) && opened->list.remove(item.id)) ++removed;
    auto left = opened->list.snapshot();
    if (!left) return removed;
    return wanted.size() - static_cast<std::size_t>(std::ranges::count_if(*left, isWanted));
}

std::shared_ptr<OpenAtLoginAppEntries> OpenAtLogin::appEntries() { return std::make_shared<SharedFileListReader>(); }

} // namespace norvale
