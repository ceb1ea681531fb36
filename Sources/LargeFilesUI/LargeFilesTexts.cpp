/*
 * Builds the section's sentences from plain values and reads no state of the session. Each title
 * function leaves its switch by break for the last case, so the return below it serves every path
 * and the compiler can still warn of a missing case. The other functions choose a sentence by
 * whether a value is empty, zero or equal to another, and let ByteText write the sizes.
 */
#include "LargeFilesTexts.h"

#include <CommonUI/ByteText.h>
#include <Text/Localized.h>

namespace norvale {

using mac::localized;

std::string LargeFilesTexts::title(AgeBucket age) {
    switch (age) {
    case AgeBucket::lastWeek: return localized("Within a Week");
    case AgeBucket::overAWeek: return localized("Over a Week");
    case AgeBucket::overAMonth: return localized("Over a Month");
    case AgeBucket::overSixMonths: return localized("Over 6 Months");
    case AgeBucket::overAYear: break;
    }
    return localized("Over a Year");
}

std::string LargeFilesTexts::title(SizeBucket size) {
    switch (size) {
    // The limits are only words here, so these texts must follow if the buckets are cut
    // differently.
    case SizeBucket::small: return localized("Under 100 MB");
    case SizeBucket::medium: return localized("100 MB to 1 GB");
    case SizeBucket::huge: break;
    }
    return localized("Over 1 GB");
}

std::string LargeFilesTexts::title(UsageSource source) {
    switch (source) {
    case UsageSource::opened: return localized("Last opened");
    case UsageSource::accessed: return localized("Last read");
    case UsageSource::modified: return localized("Last modified");
    case UsageSource::added: return localized("Added to folder");
    case UsageSource::created: break;
    }
    return localized("Created");
}

std::string LargeFilesTexts::lookingIn(const std::string& place) {
    return localized("Looking for large files in %@…", place.empty() ? localized("your Home folder") : place);
}

std::string LargeFilesTexts::counts(std::int64_t files, std::int64_t found) {
    return files < 1 ? "" : localized("%lld files checked · %lld found", files, found);
}

std::string LargeFilesTexts::summary(const Summary& summary) {
    const std::string list =
        localized("%lld files over %@ · %@ · %@", summary.found, ByteText::string(summary.minimumSize),
                  ByteText::string(summary.bytes), summary.place);
    // The whole list sentence goes into the second placeholder: 3 shown of 12 found reads "Showing
    // 3 of 12 files over …".
    return summary.shown == summary.found ? list : localized("Showing %lld of %@", summary.shown, list);
}

std::string LargeFilesTexts::checked(std::size_t count, std::int64_t bytes) {
    // With nothing checked, a hint takes the place of a total of zero.
    if (count == 0) return localized("Check files to move them to the Trash");
    return localized("%lld files checked · %@", count, ByteText::string(bytes));
}

} // namespace norvale
