#include "LoginItemLedger.h"

#include <Data/Json.h>
#include <Data/ReferenceDate.h>
#include <Data/Utf8.h>

namespace norvale {

namespace {

using namespace std::chrono_literals;

constexpr mac::Date longAgo = mac::Date::min();

/// As it comes back from the file: names that are no text are repaired there.
std::string keyOf(const LoginItem& item) { return mac::repairText(item.id); }

} // namespace

void LoginItemLedger::update(const LoginItemsScan& scan, mac::Date now) {
    for (const LoginItem& item : scan.items) {
        // An entry that has lost its app isn't new, though its id is: that was made from the app's path.
        const bool isNew = item.url && knownSources.contains(item.source);
        firstSeen.try_emplace(keyOf(item), isNew ? now : longAgo);
    }
    knownSources.insert(scan.readSources.begin(), scan.readSources.end());
}

bool LoginItemLedger::isNew(const LoginItem& item, mac::Date now) const {
    const auto seen = firstSeen.find(keyOf(item));
    return seen != firstSeen.end() && seen->second > now - 7 * 24h;
}

mac::Json LoginItemLedger::toJson() const {
    mac::Json dates = mac::Json::object();
    for (const auto& [id, date] : firstSeen)
        dates[id] = mac::secondsSince2001(date);
    return {{"firstSeen", dates},
            {"knownSources", mac::toJson(std::vector<LoginItemSource>(knownSources.begin(), knownSources.end()))}};
}

std::expected<LoginItemLedger, std::string> LoginItemLedger::fromJson(const mac::Json& json) {
    mac::JsonFields fields(json);
    const auto sources = fields.required<std::vector<LoginItemSource>>("knownSources");
    const auto dates = fields.required<mac::Json>("firstSeen");
    LoginItemLedger ledger{.firstSeen = {}, .knownSources = {sources.begin(), sources.end()}};
    if (!dates.is_object()) fields.fail("firstSeen: not an object");
    for (const auto& [id, date] : dates.items()) {
        if (!date.is_number())
            fields.fail(id + ": not a date");
        else
            ledger.firstSeen[id] = mac::dateSince2001(date.get<double>());
    }
    return fields.result(std::move(ledger));
}

} // namespace norvale
