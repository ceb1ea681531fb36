#include "RemovedLoginItem.h"

#include <Data/Json.h>
#include <Files/Path.h>
#include <SafeDelete/PathCoding.h>

#include <algorithm>

namespace norvale {

std::vector<RemovedLoginItem> RemovedLoginItem::listedAgain(const std::vector<RemovedLoginItem>& records,
                                                            const std::vector<LoginItem>& items) {
    std::set<std::string> listed;
    for (const LoginItem& item : items)
        if (item.kind == LoginItemKind::openAtLogin && item.state == LoginItemState::on &&
            item.source == LoginItemSource::openAtLogin && item.url)
            listed.insert(mac::standardized(*item.url));
    std::vector<RemovedLoginItem> found;
    std::ranges::copy_if(records, std::back_inserter(found), [&](const RemovedLoginItem& record) {
        return listed.contains(mac::standardized(record.path));
    });
    return found;
}

mac::Json RemovedLoginItem::toJson() const {
    return {{"id", mac::toJson(id)}, {"name", name}, {"path", pathText(path)}, {"date", mac::toJson(date)}};
}

std::expected<RemovedLoginItem, std::string> RemovedLoginItem::fromJson(const mac::Json& json) {
    mac::JsonFields fields(json);
    return fields.result(RemovedLoginItem{.id = fields.required<mac::Uuid>("id"),
                                          .name = fields.required<std::string>("name"),
                                          .path = pathOfText(fields.required<std::string>("path")),
                                          .date = fields.required<mac::Date>("date")});
}

} // namespace norvale
