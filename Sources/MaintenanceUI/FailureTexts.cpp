/*
 * Puts failed reports, whose texts are in English, into the user's language. displayText tries
 * whole texts first, then patterns with numbers, then texts that quote a tool, and at last returns
 * the text itself without a leading error code. lines applies it to the name and the error of
 * failed steps, and notice joins those lines into one message.
 */
#include "FailureTexts.h"

#include <Text/Lists.h>
#include <Text/Localized.h>

#include <algorithm>

namespace norvale {
namespace {

using mac::localized;

// Compared letter for letter: "Clear icon cache" has to match the step name in IconCache.cpp, for
// example. If the wording changes in one place alone, the user sees the English text.
constexpr std::string_view knownTexts[] = {
    "Helper",
    "Local snapshots",
    "Flush DNS cache",
    "Clear icon cache",
    "This disk is not connected or Spotlight is off for it.",
    "Time Machine is backing up. Try again when the backup is finished.",
    "Could not check whether Time Machine is backing up. Nothing was deleted.",
    "macOS did not clear the cache. It accepts one request per minute; try again later.",
    "Norvale's helper is restarting; try again",
};

/// A text with a number for each "#" in its pattern. A "*" at the end stands for whatever follows.
struct NumberedText {
    // The key has a "%@" for each "#", in the same order, and displayText passes on two numbers at
    // most.
    std::string_view pattern, key;
};
constexpr NumberedText numberedTexts[] = {
    {"Problems were found (code #).*",
     "Problems were found (code %@). Start your Mac in macOS Recovery and run First Aid in Disk Utility."},
    {"# of # snapshots could not be deleted.", "%@ of %@ snapshots could not be deleted."},
    {"macOS did not accept the request (#).", "macOS did not accept the request (%@)."},
};

/// A text that ends in the words of a tool.
constexpr std::string_view quotingTexts[] = {
    "The check could not be completed: %@",
    "The check could not start: %@",
};

/// The numbers in a text that fits the pattern. Tools may write texts of any length, which std::regex can't take: it
/// goes a step deeper with each letter.
std::optional<std::vector<std::string>> numbersIn(std::string_view text, std::string_view pattern) {
    // Walks through the pattern and cuts what fits off the front of the text. "3 of 12 snapshots
    // could not be deleted." against "# of # snapshots could not be deleted." gives "3" and "12".
    std::vector<std::string> numbers;
    for (const char expected : pattern) {
        if (expected == '*') return numbers;
        std::size_t length = text.starts_with(expected) ? 1 : 0;
        if (expected == '#') {
            // When digits run to the end of the text the search returns npos, which min brings
            // down to the length that is left.
            length = std::min(text.find_first_not_of("0123456789"), text.size());
            numbers.emplace_back(text.substr(0, length));
        }
        // Reached by a letter that differs and by a "#" without a digit. This is an empty
        // optional, unlike an empty list of numbers, which means that the text fits.
        if (length == 0) return {};
        text.remove_prefix(length);
    }
    // Without a "*" the pattern has to cover the whole text, so left-over words mean no fit.
    if (!text.empty()) return {};
    return numbers;
}

/// "Couldn’t reach it." of "NSCocoaErrorDomain 4097: Couldn’t reach it."
std::string withoutErrorCode(const std::string& text) {
    // In a text without a space the domain is the whole text and the code is empty, so neither
    // pattern fits and the text is returned unchanged.
    const std::size_t domainEnd = std::min(text.find(' '), text.size());
    const std::string_view code = std::string_view(text).substr(domainEnd);
    const bool hasCode = std::string_view(text).substr(0, domainEnd).ends_with("Domain") &&
                         (numbersIn(code, " #: *") || numbersIn(code, " -#: *"));
    // The patterns have made sure that ": " is there. In " 4097: Couldn’t reach it." it is found
    // at 5, and the description starts at 7.
    return hasCode ? std::string(code.substr(code.find(": ") + 2)) : text;
}

} // namespace

std::string FailureTexts::displayText(const std::string& text) {
    for (std::string_view known : knownTexts)
        if (text == known) return localized(known);
    for (const auto& [pattern, key] : numberedTexts)
        if (auto numbers = numbersIn(text, pattern)) {
            // front and back need something to refer to. "Problems were found (code 8)." yields
            // one number, so the second becomes an empty text for which the key has no place.
            numbers->resize(2);
            return localized(key, numbers->front(), numbers->back());
        }
    // Cutting off the two characters of "%@" leaves the beginning to look for, so a key in this
    // list has to end in "%@". The tool's own words are passed on as they are.
    for (std::string_view key : quotingTexts)
        if (auto start = key.substr(0, key.size() - 2); text.starts_with(start))
            return localized(key, text.substr(start.size()));
    return withoutErrorCode(text);
}

std::vector<std::string> FailureTexts::lines(const MaintenanceReport& report) {
    std::vector<std::string> lines;
    for (const MaintenanceStep& step : report.steps)
        if (step.error) lines.push_back(displayText(step.name) + ": " + displayText(*step.error));
    return lines;
}

std::optional<ModuleNoticeText> FailureTexts::notice(MaintenanceTask task, const MaintenanceReport& report) {
    if (report.succeeded()) return std::nullopt;
    auto failures = lines(report);
    // A report without steps is no success but yields no lines, and the notice would have no
    // message.
    if (failures.empty()) failures = {localized("Something went wrong, and no details were reported.")};
    return ModuleNoticeText{.title = localized("%@ did not finish", MaintenanceTexts::of(task).title),
                            .message = mac::joinedTexts(failures, "\n\n"),
                            .rows = {}};
}

} // namespace norvale
