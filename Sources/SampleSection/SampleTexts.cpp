/*
 * Builds the sentences for a running search, the found files and the checked ones, with totals
 * from totalBytes.
 */
#include "SampleTexts.h"

#include <CommonUI/ByteText.h>
#include <Text/Localized.h>

namespace norvale {

using mac::localized;

std::string SampleTexts::searching(std::int64_t filesSeen) {
    // Zero means that no count has come in yet.
    return filesSeen == 0 ? localized("Looking for files…") : localized("%lld files checked", filesSeen);
}

std::string SampleTexts::summary(const std::vector<SampleFile>& files) {
    return localized("%lld files · %@", files.size(), ByteText::string(totalBytes(files)));
}

std::string SampleTexts::marked(const std::vector<SampleFile>& files) {
    // With nothing checked, a hint replaces the "0 files" line.
    if (files.empty()) return localized("Check files to move them to the Trash");
    return localized("%lld files checked · %@", files.size(), ByteText::string(totalBytes(files)));
}

} // namespace norvale
