#include "TakenItems.h"

#include "HelperPaths.h"

#include <CoreKit/RecordStore.h>
#include <Files/ErrorCodes.h>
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
    std::optional<std::string> folder = {}; ///< the ID of the one that it lay in, among apps; once there was none

    mac::Json toJson() const {
        mac::Json json{{"id", id}, {"place", encodePath(place)}};
        mac::putOptional(json, "folder", folder);
        return json;
    }
    static std::expected<TakenItem, std::string> fromJson(const mac::Json& json) {
        mac::JsonFields fields(json);
        return fields.result(TakenItem{withoutDisk(fields.required<std::string>("id")), requiredPath(fields, "place"),
                                       fields.optional<std::string>("folder")});
    }
};

const RecordStore<TakenItem>& store() {
    constexpr std::size_t most = 2000;
    static const RecordStore<TakenItem> store(mac::joined(HelperPaths::logDirectory(), "taken-items.json"), most,
                                              Log::helper, "List of taken items");
    return store;
}

/// The date is part of it because the number of a file that is gone may be given to a new one. Some disks keep none.
std::expected<std::string, int> idOf(const std::expected<mac::EntryStatus, int>& file) {
    if (!file) return std::unexpected(file.error());
    if (file->birth == mac::Date()) return std::unexpected(mac::ErrorCode::notSupported);
    return fmt::format("{}:{}", file->identity.fileID, file->birth.time_since_epoch().count());
}

/// On a disk of his own, a user can give any number and date to a file.
bool isOnSystemDisk(const mac::OpenedFolder& folder) {
    const auto status = folder.status();
    const auto system = mac::fileStatus("/Library");
    return status && system && status->identity.device == system->device;
}

} // namespace

std::expected<void, int> TakenItems::add(const mac::OpenedItem& item) {
    auto id = idOf(item.folder.status(item.name)), folder = idOf(item.folder.status());
    if (!id || !folder) return std::unexpected(id ? folder.error() : id.error());
    if (!isOnSystemDisk(item.folder)) return std::unexpected(mac::ErrorCode::crossDevice);
    // Elsewhere only root can exchange a folder, and an installer may have to make one anew.
    const bool isAmongApps = ApplicationRoots::root(item.path, HelperPaths::applicationRoots()).has_value();
    return store().addNow({*id, item.path, isAmongApps ? std::optional(*folder) : std::nullopt});
}

std::optional<std::string> TakenItems::placeOf(const mac::OpenedFolder& folder, const std::string& name,
                                               const mac::OpenedFolder& destination) {
    auto id = idOf(folder.status(name)), itsFolder = idOf(destination.status());
    if (!id || !itsFolder) return std::nullopt;
    auto items = store().load();
    auto item = std::ranges::find_if(items, [&](const TakenItem& taken) { return taken.id == *id; });
    if (item == items.end() || item->folder.value_or(*itsFolder) != *itsFolder) return std::nullopt;
    return item->place;
}

} // namespace norvale
