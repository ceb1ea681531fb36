#include "UpdateFeed.h"

#include <Data/FileURL.h>
#include <Data/Json.h>
#include <Files/AtomicWrite.h>
#include <Files/ErrorCodes.h>
#include <Text/Compare.h>

namespace norvale {

std::expected<std::optional<UpdateItem>, UpdateError> findUpdate(const std::string& feedURL,
                                                                 const std::string& version) {
    auto path = mac::pathFromURL(feedURL);
    if (!path) return std::unexpected(UpdateError{"UpdateFeed", 1, "the feed is no local file"});
    auto bytes = mac::readFile(*path);
    if (!bytes) return std::unexpected(UpdateError{"POSIX", bytes.error(), mac::errorText(bytes.error())});

    auto json = mac::decode(*bytes);
    if (!json) return std::unexpected(UpdateError{"UpdateFeed", 2, json.error()});
    mac::JsonFields fields(*json);
    UpdateItem newest{fields.required<std::string>("displayVersion"), fields.required<std::string>("version")};
    auto item = fields.result(std::move(newest));
    if (!item) return std::unexpected(UpdateError{"UpdateFeed", 2, item.error()});
    if (mac::compareLikeFinder(item->version, version) <= 0) return std::nullopt;
    return *item;
}

} // namespace norvale
