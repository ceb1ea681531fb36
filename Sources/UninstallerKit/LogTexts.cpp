/*
 * Formats values for log lines; an empty list is handled apart, because joining nothing would
 * leave a pair of quotes.
 */
#include "LogTexts.h"

#include <Text/Lists.h>

#include <fmt/format.h>

namespace norvale {

std::string quotedList(const std::vector<std::string>& names) {
    return names.empty() ? "[]" : "[\"" + mac::joinedTexts(names, "\", \"") + "\"]";
}

std::string secondsText(std::chrono::nanoseconds duration) {
    return fmt::format("{} seconds", std::chrono::duration<double>(duration).count());
}

} // namespace norvale
