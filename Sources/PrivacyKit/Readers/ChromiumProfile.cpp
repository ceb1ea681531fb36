/*
 * Turns Chrome's "Local State" into profiles and counts what each of them keeps. discover checks
 * the shape of the list, sorts it and hands each entry to profile, which looks for the folder and
 * asks ChromiumSync for the sync states. countTraces later goes to the disk under that folder: it
 * counts rows in the databases and bytes for tabs and website data. Each count of rows first
 * undoes a change that was cut off, so counting can write to a database.
 */
#include "ChromiumProfile.h"

#include "ChromiumSync.h"
#include "DatabaseFile.h"
#include "TraceReader.h"

#include <Data/Json.h>
#include <Files/Path.h>

#include <algorithm>
#include <map>

namespace norvale {

using mac::Json;

const std::set<PrivacyTraceKind> ChromiumProfile::removableKinds{
    PrivacyTraceKind::history, PrivacyTraceKind::searches, PrivacyTraceKind::downloads, PrivacyTraceKind::formEntries,
    PrivacyTraceKind::recentTabs};

namespace {

/// A name that leads into the data folder and nowhere else.
bool isFolderName(std::string_view key) {
    // The length is given because the literal would otherwise end at its zero byte, and only the
    // slash would be looked for. "Profile 1" passes; "../Default" and "a/b" don't.
    return !key.empty() && key != "." && key != ".." && key.find_first_of(std::string_view("/\0", 2)) == key.npos;
}

std::optional<ChromiumProfile> profile(const std::string& key, const Json& info, const std::string& dataFolder) {
    if (!isFolderName(key)) return std::nullopt;
    const auto folder = mac::joined(dataFolder, key);
    // Only a missing folder drops the profile. One with another failure stays in the list.
    if (TraceReader::probe(folder) == TraceReading::notFound()) return std::nullopt;

    const auto preferences = TraceReader::readJson(mac::joined(folder, "Preferences"));
    const auto name = info.find("name");
    return ChromiumProfile{.folder = folder,
                           .name = name != info.end() && name->is_string() ? name->get<std::string>() : key,
                           .historySync = ChromiumSync::state("typed_urls", info, preferences),
                           .formSync = ChromiumSync::state("autofill", info, preferences)};
}

/// As Chrome will find them. After a crash there is a change to undo first: until then its rows are missing or
/// unreadable.
TraceReading countRows(std::string_view table, const std::string& database) {
    DatabaseFile::undoCutOffChange(database);
    return TraceReader::countRows(table, database);
}

TraceReading formEntries(const std::string& database) {
    auto reading = countRows("autofill", database);
    // A failed first count is passed on as it is, without a look at the second table. Otherwise
    // both add up: 12 and 3 rows make 15.
    if (reading.kind == TraceReading::Kind::count)
        reading.amount += countRows("autocomplete", database).amount; // 0 without that table
    return reading;
}

} // namespace

std::optional<std::vector<ChromiumProfile>> ChromiumProfile::discover(const std::string& dataFolder,
                                                                      const Json& localState) {
    const auto* cache = ChromiumSync::object(ChromiumSync::object(&localState, "profile"), "info_cache");
    // A single entry that is no object makes the whole list count as unknown, so profile is given
    // only objects.
    if (!cache || !std::ranges::all_of(*cache, &Json::is_object)) return std::nullopt;
    std::map<std::string, Json> entries; // by name, whatever the order in the file
    for (const auto& [key, info] : cache->items())
        entries.emplace(key, info);
    std::vector<ChromiumProfile> profiles;
    for (const auto& [key, info] : entries)
        if (auto found = profile(key, info, dataFolder)) profiles.push_back(std::move(*found));
    return profiles;
}

std::vector<PrivacyTrace> ChromiumProfile::countTraces() const {
    using enum PrivacyTraceKind;
    const auto in = [&](std::string_view item) { return mac::joined(folder, item); };
    const auto sizeOf = [&](auto... names) { return TraceReader::folderSize({in(names)...}); };
    // Each reading stands alone: a locked "History" doesn't keep the cookies from being counted.
    // formEntries needs its namespace here, because using enum brings in a kind of the same name.
    return {{history, countRows("urls", in("History"))},
            {searches, countRows("keyword_search_terms", in("History"))},
            {downloads, countRows("downloads", in("History"))},
            {cookies, countRows("cookies", in("Cookies"))},
            {formEntries, norvale::formEntries(in("Web Data"))},
            {recentTabs, sizeOf(tabFolders[0], tabFolders[1])},
            {siteData,
             sizeOf("IndexedDB", "Local Storage", "Session Storage", "Service Worker", "File System", "WebStorage")}};
}

} // namespace norvale
