/*
 * Turns the state of a duplicate search into localized sentences: why a copy is locked, what
 * removing it frees, how far a search is and what it found. The functions keep no state, and the
 * order of their conditions decides which sentence wins when several would fit.
 */
#include "DuplicatesTexts.h"

#include <CommonUI/ByteText.h>
#include <Text/Localized.h>

namespace norvale {

using mac::localized;

std::string DuplicatesTexts::note(const DuplicateLock& lock) {
    // A lock without appData gets the one fixed sentence, so a new kind of lock needs its own case
    // here.
    return lock.appData ? norvale::note(*lock.appData) : localized("Part of CapCut's own data. Clear it in CapCut.");
}

std::string DuplicatesTexts::spaceNote(const DuplicateFile& file, const DuplicateStream& stream) {
    // Hard links come first: while another name exists, removing this one frees nothing, whatever
    // the stream says about shared space.
    if (file.linkCount > 1)
        return localized("This file has other names (hard links). Removing one name does not free space.");
    if (stream.files.size() > 1)
        return localized("Shares its disk space with another copy in this group. Space is freed only when all of them "
                         "are removed.");
    // Reached only when no other copy in the group shares the stream, so a zero here is put down
    // to a file outside the search.
    if (stream.freedBytes == 0)
        return localized("Shares its disk space with a file outside this search. Removing it does not free space.");
    return {};
}

static std::string readOfTotal(const DuplicateProgress& progress) {
    return localized("%@ of %@", ByteText::string(progress.readBytes), ByteText::string(progress.totalBytes));
}

std::string DuplicatesTexts::progress(const DuplicateProgress& progress) {
    // Comparing is asked first because bytes are its measure; the search before it can only count
    // files.
    if (progress.isComparing) return localized("Comparing files with the same size · %@", readOfTotal(progress));
    if (progress.filesScanned == 0) return localized("Looking for files…");
    return localized("Looking for files · %lld checked", progress.filesScanned);
}

std::string DuplicatesTexts::step(const DuplicateProgress& progress) {
    return progress.isComparing ? localized("Comparing files with the same size…") : localized("Looking for files…");
}

std::string DuplicatesTexts::detail(const DuplicateProgress& progress) {
    if (progress.isComparing) return readOfTotal(progress);
    // Empty at zero, so that no "0 files checked" appears at the start.
    return progress.filesScanned == 0 ? "" : localized("%lld files checked", progress.filesScanned);
}

std::string DuplicatesTexts::summary(const Summary& summary) {
    const std::string all = localized("%lld groups · up to %@ to free · %@", summary.found,
                                      ByteText::string(summary.freeableBytes), summary.place);
    // The full sentence becomes the second argument: with 3 of 12 groups shown it reads "Showing 3
    // of 12 groups · up to …".
    return summary.shown == summary.found ? all : localized("Showing %lld of %@", summary.shown, all);
}

std::string DuplicatesTexts::noDuplicates(std::int64_t minimumSize) {
    return localized("No copies larger than %@ that would free up space. Code projects (Git) and program files are "
                     "skipped.",
                     ByteText::string(minimumSize));
}

std::string DuplicatesTexts::checked(std::size_t count, std::int64_t freedBytes) {
    if (count == 0) return localized("Check the copies to move to the Trash");
    return localized("%lld copies checked · frees %@", count, ByteText::string(freedBytes));
}

} // namespace norvale
