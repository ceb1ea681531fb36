#include "LoginItemLedger.h"

#include <Data/Json.h>

namespace norvale {

namespace {

using namespace std::chrono_literals;

constexpr mac::Date longAgo = mac::Date::min();
/// What stored dates are counted from: 2001-01-01.
constexpr std::int64_t referenceDate = 978'307'200;

} // namespace

void LoginItemLedger::update(const LoginItemsScan& scan, mac::Date now) {
    for (const LoginItem& item : scan.items)
        firstSeen.try_emplace(item.id, knownSources.contains(item.source) ? now : longAgo);
    knownSources.insert(scan.readSources.begin(), scan.readSources.end());
}

bool LoginItemLedger::isNew(const LoginItem& item, mac::Date now) const {
    const auto seen = firstSeen.find(item.id);
    return seen != firstSeen.end() && seen->second > now - 7 * 24h;
}

mac::Json LoginItemLedger::toJson() const {
    mac::Json dates = mac::Json::object();
    for (const auto& [id, date] : firstSeen)
        dates[id] = mac::unixSeconds(date) - referenceDate;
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
            ledger.firstSeen[id] = mac::dateFromUnix(date.get<double>() + referenceDate);
    }
    return fields.result(std::move(ledger));
}

} // namespace norvale
