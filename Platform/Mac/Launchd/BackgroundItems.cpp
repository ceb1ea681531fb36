#include "BackgroundItems.h"

#include <Data/FileURL.h>
#include <Data/KeyedArchive.h>
#include <Files/AtomicWrite.h>
#include <Services/UserIdentifier.h>

#include <algorithm>

namespace mac::launchd {
namespace {

constexpr uid_t person = 501;
// Bits of an item's type and disposition.
constexpr int64_t daemon = 0x10, jobFile = 0x10000, allowed = 2;

std::string store() {
    return "/private/var/db/com.apple.backgroundtaskmanagement/BackgroundItems-v13-" +
           userIdentifier(person).value_or("") + ".btm";
}

std::optional<KeyedArchive> readArchive() {
    auto bytes = readFile(store());
    return bytes ? KeyedArchive::read(*bytes) : std::nullopt;
}

std::vector<const PropertyList*> recordsIn(const KeyedArchive& archive) {
    const PropertyList* user = archive.root("userStore");
    const PropertyList* records = user ? archive.field(*user, "records") : nullptr;
    return records ? archive.list(*records).value_or(std::vector<const PropertyList*>())
                   : std::vector<const PropertyList*>();
}

int64_t number(const PropertyList& record, std::string_view key) {
    const PropertyList* value = record.find(key);
    return value ? value->integer().value_or(0) : 0;
}

/// Identifiers begin with a number that tells the type: "16.com.example.daemon".
BackgroundItem itemOf(const KeyedArchive& archive, const PropertyList& record) {
    auto text = [&](std::string_view key) {
        const PropertyList* field = archive.field(record, key);
        return field ? archive.text(*field).value_or("") : "";
    };
    const std::string identifier = text("identifier");
    const int64_t type = number(record, "type");
    BackgroundItem item{.label = identifier.substr(identifier.find('.') + 1),
                        .name = text("name"),
                        .domain = type & daemon ? Domain{} : Domain{Domain::Kind::gui, person},
                        .isAllowed = (number(record, "disposition") & allowed) != 0};
    const PropertyList* url = archive.field(record, "url");
    if (url && type & jobFile) item.file = pathFromURL(archive.url(*url).value_or("")).value_or("");
    return item;
}

} // namespace

std::vector<BackgroundItem> backgroundItems() {
    std::vector<BackgroundItem> items;
    if (auto archive = readArchive())
        for (const PropertyList* record : recordsIn(*archive))
            items.push_back(itemOf(*archive, *record));
    return items;
}

std::optional<bool> isAllowed(const std::string& file) {
    auto items = backgroundItems();
    auto found = std::ranges::find(items, file, &BackgroundItem::file);
    return found == items.end() ? std::nullopt : std::optional(found->isAllowed);
}

bool setAllowed(const std::string& label, bool isAllowed) {
    auto archive = readArchive();
    if (!archive) return false;
    for (const PropertyList* record : recordsIn(*archive)) {
        if (itemOf(*archive, *record).label != label) continue;
        const int64_t before = number(*record, "disposition");
        archive->setField(*record, "disposition", isAllowed ? before | allowed : before & ~allowed);
    }
    return replaceFile(store(), archive->binary()).has_value();
}

} // namespace mac::launchd
