#include "DeletionJournal.h"

#include "PathRules.h"

#include <CoreKit/LogFormat.h>
#include <Data/Utf8.h>
#include <Files/AtomicWrite.h>

#include <algorithm>
#include <fcntl.h>
#include <fmt/format.h>

namespace norvale {

void DeletionJournal::writeOutcome(const DeletionOutcome& outcome, bool dryRun) const {
    const auto& request = outcome.request;
    writeLine(fmt::format("{}{} bytes={} mode={}{} {}", dryRun ? "[DRY] " : "", outcome.result.journalWord(),
                          request.expectedBytes, request.mode == DeletionMode::trash ? "trash" : "remove",
                          request.contentsOnly ? "/contents" : "", standardizedPath(request.url)));
}

void DeletionJournal::writeLine(std::string_view text) const {
    // A file's name may hold line ends: it must not pass for a line of its own.
    auto line = mac::repairText(text);
    std::ranges::replace_if(line, [](char byte) { return byte == '\n' || byte == '\r'; }, ' ');
    append(fmt::format("{} {}\n", LogTimestamp::string(mac::now()), line));
}

void DeletionJournal::append(std::string_view line) const {
    // The system moves to the end and writes in one step, so that lines of several writers never overlap.
    mac::Descriptor file(::open(url.c_str(), O_RDWR | O_APPEND | O_CREAT | O_CLOEXEC, 0666));
    if (file.isOpen()) mac::appendLine(file, line);
}

} // namespace norvale
