#include "TakenItems.h"

#include "HelperPaths.h"

#include <CoreKit/RecordStore.h>
#include <Files/Path.h>
#include <HelperProtocol/Log.h>
#include <SafeDelete/PathCoding.h>

#include <fmt/format.h>

namespace norvale {
namespace {

/// Earlier versions wrote the disk's number in front. It can be another one after the next start of the Mac.
std::string withoutDisk(std::string id) {
    if (std::ranges::count(id, ':') == 2) id.erase(0, id.find(':') + 1);
    return id;
}

struct TakenItem {
    std::string id;
    std::string place;

    mac::Json toJson() const { return {{"id", id}, {"place", encodePath(place)}}; }
    static std::expected<TakenItem, std::string> fromJson(const mac::Json& json) {
        mac::JsonFields fields(json);
        return fields.result(TakenItem{withoutDisk(fields.required<std::string>("id")), requiredPath(fields, "place")});
    }
};

const RecordStore<TakenItem>& store() {
    constexpr std::size_t most = 2000;
    static const RecordStore<TakenItem> store(mac::joined(HelperPaths::logDirectory(), "taken-items.json"), most,
                                              Log::helper, "List of taken items");
    return store;
}

/// The date is part of it because the number of a file that is gone may be given to a new one.
std::expected<std::string, int> idOf(const mac::OpenedFolder& folder, const std::string& name) {
    auto file = folder.status(name);
    if (!file) return std::unexpected(file.error());
    return fmt::format("{}:{}", file->identity.fileID, file->birth.time_since_epoch().count());
}

} // namespace

std::expected<void, int> TakenItems::add(const mac::OpenedItem& item) {
    auto id = idOf(item.folder, item.name);
    if (!id) return std::unexpected(id.error());
    return store().addNow({*id, item.path});
}

std::optional<std::string> TakenItems::placeOf(const mac::OpenedFolder& folder, const std::string& name) {
    auto id = idOf(folder, name);
    if (!id) return std::nullopt;
    auto items = store().load();
    auto item = std::ranges::find_if(items, [&](const TakenItem& taken) { return taken.id == *id; });
    if (item == items.end()) return std::nullopt;
    return item->place;
}

} // namespace norvale
