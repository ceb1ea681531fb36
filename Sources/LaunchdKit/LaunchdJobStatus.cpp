/*
 * Picks three properties out of the description that launchctl prints of a job. propertiesIn
 * gathers the job's own lines by name, and parsePrint looks up the names it needs. A path or
 * number that doesn't have the expected form leaves its field empty, as an absent one does.
 */
#include "LaunchdControlling.h"

#include <Text/Characters.h>

#include <charconv>
#include <map>

namespace norvale {

namespace {

/// The job's own properties: they stand after exactly one tab, those of nested blocks after more. The first one of a
/// name counts.
std::map<std::string_view, std::string> propertiesIn(std::string_view text) {
    // The names are views into the text, so the map must not outlive it.
    std::map<std::string_view, std::string> properties;
    while (!text.empty()) {
        auto line = text.substr(0, text.find('\n'));
        // The last line may have no line break, and then size + 1 would reach past the end.
        text.remove_prefix(std::min(line.size() + 1, text.size()));
        if (!line.starts_with('\t') || line.starts_with("\t\t")) continue;
        auto equals = line.find(" = ");
        // For "\tpid = 42" the sign is found at 4, which gives the name "pid" and the value "42".
        // emplace keeps the first of equal names.
        if (equals != std::string_view::npos)
            properties.emplace(line.substr(1, equals - 1), mac::trimmed(line.substr(equals + 3), mac::Blanks::spaces));
    }
    return properties;
}

std::optional<pid_t> numberIn(std::string_view text) {
    // from_chars takes no plus sign. "+-5" keeps its plus and so is refused, not read as -5.
    if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
    pid_t number = 0;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || end != text.data() + text.size()) return {};
    return number;
}

} // namespace

LaunchdJobStatus LaunchdJobStatus::parsePrint(std::string_view text) {
    LaunchdJobStatus status;
    auto properties = propertiesIn(text);
    if (auto path = properties.find("path"); path != properties.end() && path->second.starts_with('/'))
        status.path = path->second;
    if (auto parent = properties.find("parent bundle identifier"); parent != properties.end())
        status.parentBundleIdentifier = parent->second;
    if (auto pid = properties.find("pid"); pid != properties.end()) status.pid = numberIn(pid->second);
    return status;
}

} // namespace norvale
