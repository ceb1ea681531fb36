/*
 * Reads a job's label or an app's bundle identifier from a property list, and decides which labels
 * are acceptable.
 */
#include "LaunchdPlist.h"

#include <Files/PropertyListFile.h>

#include <strings.h>
#include <unicode/uchar.h>
#include <unicode/utf8.h>

namespace norvale {

namespace {

constexpr std::string_view systemPrefix = "com.apple.";

bool isLabelCharacter(UChar32 character) {
    if (character == '.' || character == '_' || character == '-') return true;
    // Takes letters, marks and numbers of any script. U8_NEXT gives a negative value for malformed
    // UTF-8, which must be refused before the mask is taken.
    return character >= 0 && (U_GET_GC_MASK(character) & (U_GC_L_MASK | U_GC_M_MASK | U_GC_N_MASK)) != 0;
}

std::optional<std::string> textIn(const std::string& plist, std::string_view key) {
    auto text = mac::readPropertyList(plist).text(key);
    return text && !text->empty() ? text : std::nullopt;
}

} // namespace

bool LaunchdLabel::isValid(std::string_view label) {
    if (label.empty() || label.starts_with('-')) return false; // launchctl would read it as an option
    // Refuses other spellings such as "COM.Apple.x" too. The copy is needed because a string_view
    // need not end with a null.
    if (strncasecmp(std::string(label).c_str(), systemPrefix.data(), systemPrefix.size()) == 0) return false;
    for (std::size_t index = 0; index < label.size();) {
        UChar32 character = 0;
        // Moves the index past a whole character, so the loop has no step of its own.
        U8_NEXT(label.data(), index, label.size(), character);
        if (!isLabelCharacter(character)) return false;
    }
    return true;
}

std::optional<std::string> LaunchdPlist::label(const std::string& plist) { return textIn(plist, "Label"); }

std::optional<std::string> LaunchdPlist::bundleIdentifier(const std::string& bundle) {
    return textIn(bundle + "/Contents/Info.plist", "CFBundleIdentifier");
}

} // namespace norvale
