#include "FailureTexts.h"

#include <Text/Lists.h>
#include <Text/Localized.h>

#include <array>
#include <regex>

namespace norvale {
namespace {

using mac::localized;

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

/// A text with numbers in it.
struct NumberedText {
    const char* pattern;
    std::string_view key;
};
constexpr NumberedText numberedTexts[] = {
    {R"(Problems were found \(code (\d+)\)\..*)",
     "Problems were found (code %@). Start your Mac in macOS Recovery and run First Aid in Disk Utility."},
    {R"((\d+) of (\d+) snapshots could not be deleted\.)", "%@ of %@ snapshots could not be deleted."},
    {R"(macOS did not accept the request \((\d+)\)\.)", "macOS did not accept the request (%@)."},
};

/// A text that ends in the words of a tool.
constexpr std::string_view quotingTexts[] = {
    "The check could not be completed: %@",
    "The check could not start: %@",
};

} // namespace

std::string FailureTexts::displayText(const std::string& text) {
    for (std::string_view known : knownTexts)
        if (text == known) return localized(known);
    for (auto& [pattern, key] : numberedTexts)
        if (std::smatch match; std::regex_match(text, match, std::regex(pattern)))
            return localized(key, match[1].str(), match[2].str());
    for (std::string_view key : quotingTexts)
        if (auto start = key.substr(0, key.size() - 2); text.starts_with(start))
            return localized(key, text.substr(start.size()));
    static const std::regex errorCode(R"(^\w+Domain -?\d+: )"); // as in "NSCocoaErrorDomain 4097: …"
    return std::regex_replace(text, errorCode, "", std::regex_constants::format_first_only);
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
    if (failures.empty()) failures = {localized("Something went wrong, and no details were reported.")};
    return ModuleNoticeText{.title = localized("%@ did not finish", MaintenanceTexts::of(task).title),
                            .message = mac::joinedTexts(failures, "\n\n"),
                            .rows = {}};
}

} // namespace norvale
