/*
 * Matches Claude's session records with temporary folders by a number hashed from each session's
 * id. archivedFolders has readRecords parse the files that recordFiles finds, and sorts the folder
 * names into those of sessions that are over and those still in use. Being in use wins. A single
 * unreadable record ends the answer with nothing, as it could be the one that shows a folder to be
 * in use.
 */
#include "ClaudeSessions.h"

#include "Log.h"

#include <Data/Json.h>
#include <FileScanKit/Sha256.h>
#include <Files/AtomicWrite.h>
#include <Files/Listing.h>
#include <Files/Path.h>

#include <fmt/format.h>

#include <span>

namespace norvale::ClaudeSessions {
namespace {

constexpr double secondsUntilIdle = 3600;

struct Record {
    std::optional<std::string> cliSessionId;
    std::optional<std::string> lastAssistantCliSessionId;
    std::optional<bool> isArchived;
    std::optional<std::string> title;
    std::optional<double> lastActivityAt; ///< milliseconds since 1970

    static std::expected<Record, std::string> fromJson(const mac::Json& json) {
        mac::JsonFields fields(json);
        return fields.result(Record{
            .cliSessionId = fields.optional<std::string>("cliSessionId"),
            .lastAssistantCliSessionId = fields.optional<std::string>("lastAssistantCliSessionId"),
            .isArchived = fields.optional<bool>("isArchived"),
            .title = fields.optional<std::string>("title"),
            .lastActivityAt = fields.optional<double>("lastActivityAt"),
        });
    }

    // A record can name two sessions and so two folders. Equal ids give one key.
    std::set<std::string> folderKeys() const {
        std::set<std::string> keys;
        for (const auto& id : {cliSessionId, lastAssistantCliSessionId})
            if (id) keys.insert(folderKey(*id));
        return keys;
    }

    /// A session that was active a moment ago may still write, whatever its record says.
    bool isOver(mac::Date now) const {
        // A record without the archive mark or without a time isn't over, so its folders count as
        // in use. The time is in milliseconds: activity at 1,000,000,000 is second 1,000,000, and
        // the session is over from second 1,003,600 on.
        return isArchived.value_or(false) && lastActivityAt &&
               mac::unixSeconds(now) - *lastActivityAt / 1000 >= secondsUntilIdle;
    }
};

std::string sessionsFolder(const std::string& home) {
    return mac::joined(home, "Library/Application Support/Claude/claude-code-sessions");
}

/// What can't be listed holds nothing.
std::vector<std::string> entriesOf(const std::vector<std::string>& folders) {
    std::vector<std::string> entries;
    for (const std::string& folder : folders)
        for (const std::string& name : mac::namesInFolder(folder).value_or(std::vector<std::string>()))
            entries.push_back(mac::joined(folder, name));
    return entries;
}

// A failed read, broken JSON and fields that don't fit all give the same answer, nothing, which
// makes readRecords give up.
std::optional<Record> readRecord(const std::string& path) {
    const auto bytes = mac::readFile(path);
    if (!bytes) return {};
    const auto json = mac::decode(*bytes);
    if (!json) return {};
    auto record = Record::fromJson(*json);
    return record ? std::optional(std::move(*record)) : std::nullopt;
}

std::optional<std::vector<Record>> readRecords(const std::string& home) {
    const auto files = recordFiles(home);
    if (!files) {
        Log::cleanup.info("Claude sessions: no session records at " + sessionsFolder(home) + "; nothing listed");
        return {};
    }
    std::vector<Record> records;
    for (const std::string& file : *files) {
        auto record = readRecord(file);
        if (!record) {
            Log::cleanup.error("Claude sessions: unreadable record " + mac::lastComponent(file) + "; nothing listed");
            return {};
        }
        records.push_back(std::move(*record));
    }
    return records;
}

} // namespace

// Reads the first eight bytes of the SHA-256 digest as one number, highest byte first, and keeps
// its last twelve decimal digits. Bytes 1 and 2 make 258 after two rounds. Leading zeros are
// filled in, so a remainder of 42 becomes "000000000042"; without them the name wouldn't match the
// folder's.
std::string folderKey(std::string_view sessionID) {
    Sha256 hash;
    hash.add(std::as_bytes(std::span(sessionID)));
    const auto digest = hash.finish();
    std::uint64_t number = 0;
    for (int index = 0; index < 8; ++index)
        number = number << 8 | std::to_integer<std::uint64_t>(std::byte{digest[static_cast<std::size_t>(index)]});
    return fmt::format("{:012}", number % 1'000'000'000'000);
}

std::optional<std::vector<std::string>> recordFiles(const std::string& home) {
    const std::string folder = sessionsFolder(home);
    // Asked here because entriesOf gives an empty list both for an empty folder and for one that
    // can't be listed.
    if (!mac::namesInFolder(folder)) return {};
    // Each call goes one level down, so "a/b/local_x.json" below the sessions folder is found, but
    // "a/local_x.json" is not.
    std::vector<std::string> files = entriesOf(entriesOf(entriesOf({folder})));
    std::erase_if(files, [](const std::string& file) {
        const std::string name = mac::lastComponent(file);
        return !name.starts_with("local_") || !name.ends_with(".json");
    });
    return files;
}

std::map<std::string, std::string> archivedFolders(const std::string& home, const std::set<std::string>& folderNames,
                                                   mac::Date now) {
    const auto records = readRecords(home);
    if (!records) return {};

    std::map<std::string, std::string> archived;
    std::set<std::string> inUse;
    for (const Record& record : *records) {
        // Several records can lead to one key. Both sets are filled first and compared after the
        // loop, so the order of the records doesn't decide whether a folder is in use. Of two
        // titles for one key the later stays, and a session without a title goes by its key.
        for (const std::string& key : record.folderKeys()) {
            if (record.isOver(now))
                archived.insert_or_assign(key, record.title.value_or(key));
            else
                inUse.insert(key);
        }
    }
    std::erase_if(archived,
                  [&](const auto& entry) { return !folderNames.contains(entry.first) || inUse.contains(entry.first); });
    const auto usedCount = std::ranges::count_if(folderNames, [&](const auto& name) { return inUse.contains(name); });
    Log::cleanup.info(fmt::format("Claude sessions: records={} folders={} inUse={} archived={}", records->size(),
                                  folderNames.size(), usedCount, archived.size()));
    return archived;
}

} // namespace norvale::ClaudeSessions
