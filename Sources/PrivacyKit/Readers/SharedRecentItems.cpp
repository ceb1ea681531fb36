/*
 * Reads and empties the system's lists of recent items. The three in the Apple menu go through
 * mac::SharedFileList, and listKind finds the list that belongs to a kind. The apps' own lists are
 * counted as files in a folder instead, so appListsReading supplies them and not reading. source
 * puts both together, and clear judges its success by a fresh reading.
 */
#include "SharedRecentItems.h"

#include "TraceReader.h"

#include <Files/ErrorCodes.h>
#include <Files/Path.h>
#include <Services/SharedFileList.h>
#include <Text/Localized.h>

#include <filesystem>

namespace norvale {
namespace {

std::optional<mac::SharedFileList::Kind> listKind(PrivacyTraceKind kind) {
    switch (kind) {
    case PrivacyTraceKind::recentApplications: return mac::SharedFileList::Kind::recentApplications;
    case PrivacyTraceKind::recentDocuments: return mac::SharedFileList::Kind::recentDocuments;
    case PrivacyTraceKind::recentServers: return mac::SharedFileList::Kind::recentServers;
    // appRecentDocuments ends here, too: reading answers notFound for it, and clear answers false.
    default: return std::nullopt;
    }
}

TraceReading appListsReading(const std::string& home) {
    if (auto failure = TraceReader::probe(SharedRecentItems::appListFolder(home))) return *failure;
    const auto files = SharedRecentItems::appRecentDocumentFiles(home);
    // Counts lists, not documents: three files give 3, however many documents each of them names.
    // A folder that exists but can't be listed counts as no access.
    return files ? TraceReading::count(std::ssize(*files)) : TraceReading::unavailable(TraceFailure::noAccess);
}

} // namespace

PrivacySource SharedRecentItems::source(const std::string& home) const {
    using enum PrivacyTraceKind;
    return {.id = std::string(sourceID),
            .name = mac::localized("Recent Items"),
            .removableKinds = {recentApplications, recentDocuments, recentServers, appRecentDocuments},
            .traces = {{recentApplications, reading(recentApplications)},
                       {recentDocuments, reading(recentDocuments)},
                       {recentServers, reading(recentServers)},
                       {appRecentDocuments, appListsReading(home)}}};
}

TraceReading SharedRecentItems::reading(PrivacyTraceKind kind) const {
    const auto wanted = listKind(kind);
    if (!wanted) return TraceReading::notFound();
    const auto list = mac::SharedFileList::create(*wanted);
    // An empty list and one that can't be read stay apart: the first gives a count of 0, the
    // second no access.
    const auto items = list ? list->snapshot() : std::nullopt;
    return items ? TraceReading::count(std::ssize(*items)) : TraceReading::unavailable(TraceFailure::noAccess);
}

bool SharedRecentItems::clear(PrivacyTraceKind kind) const {
    const auto wanted = listKind(kind);
    const auto list = wanted ? mac::SharedFileList::create(*wanted) : std::nullopt;
    if (!list) return false;
    list->removeAll();
    // A list that can't be read afterwards differs from a count of 0, so the answer is false then
    // as well.
    return reading(kind) == TraceReading::count(0);
}

std::string SharedRecentItems::appListFolder(const std::string& home) {
    return home + "/Library/Application Support/com.apple.sharedfilelist/"
                  "com.apple.LSSharedFileList.ApplicationRecentDocuments";
}

std::expected<std::vector<std::string>, int> SharedRecentItems::appRecentDocumentFiles(const std::string& home) {
    std::vector<std::string> files;
    std::error_code error;
    // With the error code, a failure to open or to advance isn't thrown: it ends the loop. So the
    // error must be looked at afterwards, or a list that was cut short would pass for a whole one.
    for (std::filesystem::directory_iterator entry(appListFolder(home), error), end; !error && entry != end;
         entry.increment(error)) {
        auto path = entry->path().native();
        // Takes any extension with this start, such as "sfl2". It is read before the path is moved
        // away.
        if (mac::extension(path).starts_with("sfl")) files.push_back(std::move(path));
    }
    if (error) return std::unexpected(mac::errorCode(error.value()));
    return files;
}

} // namespace norvale
