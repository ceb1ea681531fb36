/*
 * Reads the background records of several users from their archived database files and joins them
 * into one list. For each user the newest file is picked by the version in its name, its bytes are
 * opened as a keyed archive, and each archived object is turned into a record. Reading is all or
 * nothing: one unsound record or one unreadable file makes the whole call fail instead of giving a
 * shorter list. A user without a file is skipped.
 */
#include "BackgroundRecord.h"

#include <Data/FileURL.h>
#include <Data/KeyedArchive.h>
#include <Files/AtomicWrite.h>
#include <Files/ErrorCodes.h>
#include <Files/Listing.h>
#include <Files/Path.h>

#include <algorithm>
#include <charconv>
#include <string_view>

namespace norvale {

using mac::KeyedArchive;
using mac::PropertyList;

namespace {

using Records = std::vector<BackgroundRecord>;

constexpr const char* unknownFormat = "unknown format";

/// The whole text as a number: "13", "-2", "+4".
std::optional<std::int64_t> number(std::string_view text) {
    // from_chars accepts a minus but no plus, so one plus is dropped here. "+-4" keeps its plus
    // and fails, where dropping it would have given -4.
    if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
    std::int64_t value = 0;
    const auto [end, error] = std::from_chars(text.begin(), text.end(), value);
    // The check of the end refuses trailing characters: "13a" stops at the "a" and gives nothing.
    // An empty text and a number beyond 64 bits fail by their error.
    return error == std::errc() && end == text.end() ? std::optional(value) : std::nullopt;
}

// Text without the scheme "file:" is taken as a path that may be relative. Its percent escapes are
// decoded and one closing slash is dropped, so "Contents/X.app/" becomes "Contents/X.app"; a lone
// "/" stays.
std::optional<std::string> pathOf(const std::string& url) {
    if (url.starts_with("file:")) return mac::pathFromURL(url);
    auto path = mac::percentDecode(url);
    if (path && path->size() > 1 && path->ends_with('/')) path->pop_back();
    return path;
}

/// Reads the fields of one archived record. A field of the wrong kind spoils the record.
struct RecordFields {
    const KeyedArchive& archive;
    const PropertyList& record;
    bool isSound = true;

    std::optional<std::string> text(std::string_view key) { return value(key, &KeyedArchive::text); }
    std::optional<std::string> path(std::string_view key) {
        const auto url = value(key, &KeyedArchive::url);
        // A URL that was read but gives no path leaves the record sound, just without a path.
        return url ? pathOf(*url) : std::nullopt;
    }
    std::int64_t integer(std::string_view key) {
        const PropertyList* field = archive.field(record, key);
        // A missing field is fine and counts as 0. One that is there but no integer clears the
        // flag, which then stays cleared.
        isSound = isSound && (!field || field->integer());
        return field ? field->integer().value_or(0) : 0;
    }

private:
    std::optional<std::string> value(std::string_view key,
                                     std::optional<std::string> (KeyedArchive::*read)(const PropertyList&) const) {
        const PropertyList* field = archive.field(record, key);
        if (!field) return std::nullopt;
        auto read_ = (archive.*read)(*field);
        isSound = isSound && read_;
        return read_;
    }
};

std::optional<BackgroundRecord> recordOf(const KeyedArchive& archive, const PropertyList& archived) {
    if (archive.className(archived) != "ItemRecord") return std::nullopt;
    RecordFields fields{archive, archived};
    const auto identifier = fields.text("identifier");
    BackgroundRecord record{.identifier = identifier.value_or(""),
                            .name = fields.text("name"),
                            .developer = fields.text("developerName"),
                            .kind = fields.integer("type"),
                            .disposition = fields.integer("disposition"),
                            .url = fields.path("url"),
                            .container = fields.text("container")};
    // The flag is looked at last, as each field read above may clear it. A missing identifier
    // doesn't clear it and so needs its own check.
    return identifier && fields.isSound ? std::optional(std::move(record)) : std::nullopt;
}

std::optional<Records> recordsIn(std::string_view bytes) {
    const auto archive = KeyedArchive::read(bytes);
    const PropertyList* store = archive ? archive->root("userStore") : nullptr;
    if (!store || archive->className(*store) != "BTMUserStore") return std::nullopt;
    const PropertyList* list = archive->field(*store, "records");
    const auto archived = list ? archive->list(*list) : std::nullopt;
    if (!archived) return std::nullopt;
    Records records;
    for (const PropertyList* one : *archived) {
        auto record = recordOf(*archive, *one);
        if (!record) return std::nullopt;
        records.push_back(std::move(*record));
    }
    return records;
}

} // namespace

std::string BackgroundRecord::jobLabel() const {
    const std::size_t dot = identifier.find('.');
    // The part before the first dot is cut only if it is a number, so "com.example.agent" stays
    // whole.
    return dot != std::string::npos && number(identifier.substr(0, dot)) ? identifier.substr(dot + 1) : identifier;
}

std::expected<Records, std::string> BackgroundRecordStore::records(const std::vector<std::string>& users) const {
    const auto names = mac::namesInFolder(directory);
    if (!names) return std::unexpected(mac::errorText(names.error()));
    Records all;
    for (const std::string& user : users) {
        const auto file = databaseFile(user, *names);
        if (!file) continue;
        const auto bytes = mac::readFile(mac::joined(directory, *file));
        if (!bytes) return std::unexpected(mac::errorText(bytes.error()));
        auto records = recordsIn(*bytes);
        if (!records) return std::unexpected(unknownFormat);
        std::ranges::move(*records, std::back_inserter(all));
    }
    return all;
}

std::optional<std::string> BackgroundRecordStore::databaseFile(const std::string& user,
                                                               const std::vector<std::string>& names) {
    constexpr std::string_view start = "BackgroundItems-v";
    const std::string end = "-" + user + ".btm";
    std::optional<std::string> newest;
    std::int64_t newestVersion = 0;
    for (const std::string& name : names) {
        // The size check keeps start and end from overlapping in a short name, and the length
        // computed below from wrapping around. For the user "A", "BackgroundItems-v13-A.btm" has
        // 25 characters, of which 17 and 6 are taken, leaving "13".
        if (name.size() < start.size() + end.size() || !name.starts_with(start) || !name.ends_with(end)) continue;
        const auto version =
            number(std::string_view(name).substr(start.size(), name.size() - start.size() - end.size()));
        // Versions are compared as numbers, so 13 beats 9, which would come later as text. Of
        // equal versions the first name stays.
        if (!version || (newest && *version <= newestVersion)) continue;
        newest = name;
        newestVersion = *version;
    }
    return newest;
}

} // namespace norvale
