/*
 * Guesses which installed app a leftover may belong to. The constructor indexes the apps by
 * developer and by the words of their identifiers and names; `of` then tries the strongest
 * evidence first: a known analytics library, the same developer, a shared word. Both sides are
 * compared in lower case.
 */
#include "RelatedAppHint.h"

#include "AppProfile.h"
#include "EntryNames.h"
#include "LeftoverNames.h"

#include <Text/Compare.h>
#include <Text/Localized.h>

#include <algorithm>

namespace norvale {
namespace {

constexpr std::string_view analyticsIdentifiers[] = {"com.amplitude", "com.crashlytics", "com.firebase",
                                                     "com.google.gmp"};

constexpr std::string_view genericWords[] = {
    "app",       "apps",       "mac",    "macos",    "osx",     "desktop",     "helper", "helpers", "agent",
    "shared",    "group",      "groups", "data",     "storage", "cache",       "caches", "service", "services",
    "extension", "extensions", "plugin", "plugins",  "main",    "default",     "client", "update",  "updater",
    "launcher",  "test",       "tests",  "settings", "prefs",   "preferences", "daemon", "widget",  "widgets"};
// Adjacent literals merge when a comma is missing, which would lose two words silently; the count
// notices it.
static_assert(std::size(genericWords) == 36);

constexpr std::size_t shortestWord = 4;

bool isAnalytics(const std::string& identifier) {
    return std::ranges::any_of(analyticsIdentifiers, [&](std::string_view own) {
        return identifier == own || identifier.starts_with(std::string(own) + ".");
    });
}

/// "com.example" of "com.example.tool", in lower case.
std::string developerOf(const std::vector<std::string>& parts) {
    return parts.size() > 1 ? parts[0] + "." + parts[1] : parts.empty() ? "" : parts[0];
}

// Applied to the leftover's words only. That is enough, since a match needs the word on both
// sides.
bool tellsAnApp(const std::string& word) {
    return word.size() >= shortestWord && std::ranges::find(genericWords, word) == std::end(genericWords) &&
           !LeftoverNames::isGeneratedComponent(word);
}

} // namespace

RelatedAppHint::RelatedAppHint(const std::vector<InstalledIdentity>& installed) {
    for (const InstalledIdentity& app : installed) {
        std::unordered_set<std::string> words;
        for (const std::string& identifier : app.identifiers) {
            const auto parts = identifierParts(mac::lowercased(identifier));
            // Keeps the first app of each developer, so the order of `installed` decides which
            // name the hint shows.
            developers_.try_emplace(developerOf(parts), app.name);
            words.insert(parts.begin(), parts.end());
        }
        if (auto key = AppProfile::nameKey(app.name)) words.insert(std::move(*key));
        words_.emplace_back(app.name, std::move(words));
    }
}

std::optional<std::string> RelatedAppHint::of(const std::string& identifier) const {
    const std::string lower = mac::lowercased(identifier);
    // Comes first because such files carry the library's identifier, which says nothing about the
    // app that contains it.
    if (isAnalytics(lower)) return mac::localized("Written by an analytics library inside an app");
    auto parts = identifierParts(lower);
    if (parts.size() < 2) return {};
    if (const auto app = developers_.find(developerOf(parts)); app != developers_.end())
        return mac::localized("Same developer as %@", app->second);

    // The first part, such as "com", tells nothing. From "com.acme.longhand.helper", "acme" and
    // "longhand" remain, as "helper" is generic. The first app that has one of them wins, even if
    // a later app shares more.
    parts.erase(parts.begin());
    std::erase_if(parts, std::not_fn(tellsAnApp));
    for (const auto& [name, words] : words_)
        for (const std::string& word : parts)
            if (words.contains(word)) return mac::localized("Shares “%@” with %@", word, name);
    return {};
}

} // namespace norvale
