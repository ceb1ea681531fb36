#include "LargeFilesTexts.h"

#include <CommonUI/ByteText.h>
#include <Text/Localized.h>

#include <array>

namespace norvale {

using mac::localized;

std::string LargeFilesTexts::title(AgeBucket age) {
    constexpr std::array titles{"Within a Week", "Over a Week", "Over a Month", "Over 6 Months", "Over a Year"};
    return localized(titles[std::size_t(age)]);
}

std::string LargeFilesTexts::title(SizeBucket size) {
    constexpr std::array titles{"Under 100 MB", "100 MB to 1 GB", "Over 1 GB"};
    return localized(titles[std::size_t(size)]);
}

std::string LargeFilesTexts::title(UsageSource source) {
    constexpr std::array titles{"Last opened", "Last read", "Last modified", "Added to folder", "Created"};
    return localized(titles[std::size_t(source)]);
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
    return summary.shown == summary.found ? list : localized("Showing %lld of %@", summary.shown, list);
}

std::string LargeFilesTexts::checked(std::size_t count, std::int64_t bytes) {
    if (count == 0) return localized("Check files to move them to the Trash");
    return localized("%lld files checked · %@", count, ByteText::string(bytes));
}

} // namespace norvale
