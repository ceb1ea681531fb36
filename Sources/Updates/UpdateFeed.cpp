/*
 * Reads a version file out of a local app bundle and decides whether that app is newer. The
 * outcome has three forms: an error, no value for nothing newer, or the item. Error code 1 means
 * that the feed is no local path, 2 that the JSON can't be used; reading errors keep their system
 * number.
 */
#include "UpdateFeed.h"

#include <Data/FileURL.h>
#include <Data/Json.h>
#include <Files/AtomicWrite.h>
#include <Files/ErrorCodes.h>
#include <Text/Compare.h>

namespace norvale {

static constexpr std::size_t largestFeed = 64 * 1024;

UpdateError UpdateError::ofSystem(int code) { return {"POSIX", code, mac::errorText(code)}; }

std::expected<std::optional<UpdateItem>, UpdateError> findUpdate(const std::string& feedURL,
                                                                 const std::string& version) {
    auto app = mac::pathFromURL(feedURL);
    if (!app) return std::unexpected(UpdateError{"UpdateFeed", 1, "the feed is no local app"});
    auto bytes = mac::readFile(*app + "/Contents/Resources/updates.json", largestFeed);
    if (!bytes) return std::unexpected(UpdateError::ofSystem(bytes.error()));

    auto json = mac::decode(*bytes);
    if (!json) return std::unexpected(UpdateError{"UpdateFeed", 2, json.error()});
    mac::JsonFields fields(*json);
    // A missing field shows only in result(), so `newest` can't be relied on before that.
    UpdateItem newest{fields.required<std::string>("displayVersion"), fields.required<std::string>("version"), *app};
    auto item = fields.result(std::move(newest));
    if (!item) return std::unexpected(UpdateError{"UpdateFeed", 2, item.error()});
    // Equal versions count as nothing new. Numbers compare by value, as in Finder: "118" is newer
    // than "99".
    if (mac::compareLikeFinder(item->version, version) <= 0) return std::nullopt;
    return *item;
}

} // namespace norvale
