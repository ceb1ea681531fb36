/*
 * Turns files and folders into readings: a count of entries, a number of bytes, or the reason why
 * there is neither. plistCount, countCookies and folderSize ask probe first, so a missing place
 * and one that can't be opened are told apart before any content is read. A file that opens but
 * can't be read or parsed then ends as an unknown format. safariTraces gathers such readings for
 * Safari from fixed paths below the home folder.
 */
#include "TraceReader.h"

#include <Data/Json.h>
#include <Data/PropertyList.h>
#include <FileScanKit/FileScanner.h>
#include <Files/AtomicWrite.h>
#include <Files/Descriptor.h>

#include <cerrno>
#include <fcntl.h>

namespace norvale::TraceReader {
namespace {

/// Far above what a browser writes. A file of a false size must not fill the memory.
constexpr std::size_t largestFile = 256 << 20;

} // namespace

std::optional<TraceReading> probe(const std::string& path) {
    const mac::Descriptor file(::open(path.c_str(), O_RDONLY | O_CLOEXEC | O_NONBLOCK)); // a pipe must not block
    if (file.isOpen()) return std::nullopt;
    // ENOTDIR means that a parent in the path is no folder, so nothing can lie there either. Any
    // other error, such as EACCES, doesn't prove absence and must not read as notFound:
    // ChromiumCleaner drops its requests for files with that reading.
    if (errno == ENOENT || errno == ENOTDIR) return TraceReading::notFound();
    return TraceReading::unavailable(TraceFailure::noAccess);
}

TraceReading plistCount(std::string_view key, const std::string& file) {
    if (auto failure = probe(file)) return *failure;
    const auto unknown = TraceReading::unavailable(TraceFailure::unknownFormat);
    const auto bytes = mac::readFile(file, largestFile);
    if (!bytes) return unknown;
    const auto list = mac::PropertyList::parse(*bytes);
    if (!list || !list->dictionary()) return unknown;
    const auto* value = list->find(key);
    // A list without the key is a known format with nothing recorded, so it counts as 0. A value
    // that is no array is unknown instead.
    if (!value) return TraceReading::count(0);
    return value->array() ? TraceReading::count(std::ssize(*value->array())) : unknown;
}

TraceReading countCookies(const std::string& file) {
    if (auto failure = probe(file)) return *failure;
    const auto bytes = mac::readFile(file, largestFile);
    const auto count = bytes ? cookieCount(*bytes) : std::nullopt;
    return count ? TraceReading::count(*count) : TraceReading::unavailable(TraceFailure::unknownFormat);
}

mac::Json readJson(const std::string& file) {
    const auto bytes = mac::readFile(file, largestFile);
    return bytes ? mac::decode(*bytes).value_or(mac::Json()) : mac::Json();
}

TraceReading folderSize(const std::vector<std::string>& folders) {
    auto size = TraceReading::notFound();
    for (const std::string& folder : folders) {
        if (auto failure = probe(folder)) {
            // A missing folder adds nothing, and if all are missing the initial notFound stands.
            // Any other failure ends the sum, since a partial total would pass for the whole.
            if (*failure == TraceReading::notFound()) continue;
            return *failure;
        }
        const auto report = FileScanner().scan(folder);
        if (!report) return TraceReading::unavailable(TraceFailure::noAccess);
        size = TraceReading::bytes(size.amount + report->totals.allocatedBytes);
    }
    return size;
}

std::vector<PrivacyTrace> safariTraces(const std::string& home) {
    using enum PrivacyTraceKind;
    const std::string safari = home + "/Library/Safari";
    const std::string container = home + "/Library/Containers/com.apple.Safari/Data/Library";
    return {{history, countRows("history_items", safari + "/History.db")},
            {searches, plistCount("RecentWebSearches", container + "/Preferences/com.apple.Safari.plist")},
            {downloads, plistCount("DownloadHistory", safari + "/Downloads.plist")},
            {cookies, countCookies(container + "/Cookies/Cookies.binarycookies")},
            {recentTabs, plistCount("ClosedTabOrWindowPersistentStates", safari + "/RecentlyClosedTabs.plist")},
            {siteData, folderSize({container + "/WebKit/WebsiteData"})}};
}

} // namespace norvale::TraceReader
