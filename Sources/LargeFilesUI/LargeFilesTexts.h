#pragma once

#include <LargeFilesKit/LargeFile.h>

#include <cstdint>
#include <string>

/// What the section tells the user. Pure functions, so that a test can read every sentence.
namespace norvale::LargeFilesTexts {

std::string title(AgeBucket age);
std::string title(SizeBucket size);
/// "Last opened"
std::string title(UsageSource source);

/// While a search runs. `place` is empty when none is selected.
std::string lookingIn(const std::string& place);
/// "12345 files checked · 12 found"; empty before the first report.
std::string counts(std::int64_t files, std::int64_t found);

struct Summary {
    std::size_t shown = 0, found = 0;
    std::int64_t minimumSize = 0, bytes = 0;
    std::string place;
};
std::string summary(const Summary& summary);

/// The line beside "Move to Trash…".
std::string checked(std::size_t count, std::int64_t bytes);

} // namespace norvale::LargeFilesTexts
