/*
 * Collects the identifiers, names and groups that link files to an app. AppProfile::of starts with
 * what InstalledApp already holds, adds what embeddedBundles reads from folders inside the app,
 * then the groups in its signature, and last the keys of its names. Embedded bundles are known by
 * their extension and property list, bare programs by their signature. Nothing is searched deeper
 * than the listed folders, so an app inside an app adds itself but not its own contents.
 */
#include "AppProfile.h"

#include "AcceptedIdentifier.h"

#include <Data/Utf8.h>
#include <Files/Attributes.h>
#include <Files/Listing.h>
#include <Files/Path.h>
#include <Messages/CodeSignature.h>
#include <SafeDelete/PathRules.h>
#include <Services/Bundle.h>
#include <Text/Characters.h>
#include <Text/Compare.h>

#include <algorithm>
#include <unicode/uchar.h>

namespace norvale {
namespace {

constexpr std::string_view bundleFolders[] = {"PlugIns",
                                              "Library/LoginItems",
                                              "Library/LaunchServices",
                                              "Library/SystemExtensions",
                                              "Helpers",
                                              "XPCServices",
                                              "Frameworks",
                                              "MacOS"};
constexpr std::string_view bundleExtensions[] = {"app", "appex", "xpc", "systemextension"};
// These are also among bundleFolders: there they are searched for bundles, here for bare program
// files.
constexpr std::string_view programFolders[] = {"MacOS", "Helpers", "Library/LaunchServices"};

// Compared with finished keys, so entries must be in lower case and without spaces or signs, or
// they would never match.
constexpr std::string_view genericNames[] = {
    "app",     "apps",  "application", "applications", "helper",  "data",   "cache",     "caches", "logs",  "log",
    "support", "files", "settings",    "preferences",  "plugins", "google", "microsoft", "adobe",  "apple", "macos"};

constexpr std::size_t shortestKey = 3;
// The dot at the end keeps out identifiers such as "com.applesauce.notes".
constexpr std::string_view applePrefix = "com.apple.";

/// Lists of a few texts.
bool contains(const auto& texts, std::string_view text) { return std::ranges::find(texts, text) != std::end(texts); }

// Marks count too, so a letter written as base plus accent keeps its accent.
bool isAlphanumeric(char32_t character) {
    return (U_GET_GC_MASK(static_cast<UChar32>(character)) & (U_GC_L_MASK | U_GC_M_MASK | U_GC_N_MASK)) != 0;
}

std::vector<std::string> itemsIn(const std::string& app, std::string_view folder) {
    const std::string path = mac::joined(app + "/Contents", folder);
    auto names = mac::namesInFolder(path);
    if (!names) return {};
    for (std::string& name : *names)
        name = mac::joined(path, name);
    return std::move(*names);
}

std::optional<AppProfile::EmbeddedBundle> readBundle(const std::string& path) {
    if (!contains(bundleExtensions, mac::extension(path))) return {};
    const mac::Bundle bundle(path);
    return AppProfile::EmbeddedBundle{acceptedIdentifier(bundle.identifier()), bundle.infoText("CFBundleExecutable")};
}

/// Tools are often signed with their bare file name. Other programs of that name have files, too, so only a full
/// identifier says whose a file is.
std::optional<AppProfile::EmbeddedBundle> readProgram(const std::string& path) {
    const auto status = mac::fileStatus(path);
    // Any one of the three execute bits is enough.
    if (!status || !status->isFile() || (status->permissions & 0111) == 0) return {};
    const auto signature = mac::CodeSignature::read(path);
    if (!signature) return {};
    AppProfile::EmbeddedBundle program{.executable = mac::lastComponent(path)};
    // Signed as "updater", a tool adds only its file name; as "org.example.updater", both.
    if (signature->identifier.contains('.')) program.identifier = acceptedIdentifier(signature->identifier);
    return program;
}

void addOnce(std::vector<std::string>& texts, const std::string& text) {
    if (!contains(texts, text)) texts.push_back(text);
}

std::vector<std::string> namesOf(const InstalledApp& app) {
    auto names = app.alternateNames;
    names.push_back(app.name);
    return names;
}

} // namespace

AppProfile AppProfile::of(InstalledApp app) {
    AppProfile profile{.app = std::move(app)};
    // The app's own values go in before the embedded ones, which keeps them first in both lists.
    if (profile.app.bundleIdentifier) profile.identifiers.push_back(*profile.app.bundleIdentifier);
    if (profile.app.executableName) profile.executableNames.push_back(*profile.app.executableName);

    for (const EmbeddedBundle& bundle : embeddedBundles(profile.app.path())) {
        // nameKey serves only as a test here; the name is kept in its own spelling.
        if (bundle.executable && nameKey(*bundle.executable)) addOnce(profile.executableNames, *bundle.executable);
        // An Apple component inside another maker's app is not that app's own: its identifier
        // would claim files of Apple's software.
        const bool isForeign =
            bundle.identifier && bundle.identifier->starts_with(applePrefix) && !profile.app.isApple();
        if (bundle.identifier && !isForeign) addOnce(profile.identifiers, *bundle.identifier);
    }
    profile.appGroups = applicationGroups(profile.app.path());

    for (const std::string& name : namesOf(profile.app))
        if (auto key = nameKey(name)) profile.matchNames.insert(std::move(*key));
    return profile;
}

std::vector<std::string> AppProfile::namesWithoutNumber(const InstalledApp& app) {
    auto names = namesOf(app);
    // "Longhand 5.1" has its last other character at 7 and is cut to 8 characters. A name of
    // digits alone has none: npos + 1 wraps to 0 and the name becomes empty.
    for (std::string& name : names)
        name.resize(name.find_last_not_of("0123456789. ") + 1);
    return names;
}

std::vector<AppProfile::EmbeddedBundle> AppProfile::embeddedBundles(const std::string& app) {
    std::vector<EmbeddedBundle> found;
    for (std::string_view folder : bundleFolders)
        for (const std::string& path : itemsIn(app, folder))
            if (auto bundle = readBundle(path)) found.push_back(std::move(*bundle));
    for (std::string_view folder : programFolders)
        for (const std::string& path : itemsIn(app, folder))
            if (auto program = readProgram(path)) found.push_back(std::move(*program));
    return found;
}

std::vector<std::string> AppProfile::applicationGroups(const std::string& app) {
    const auto signature = mac::CodeSignature::read(app);
    return signature ? signature->applicationGroups : std::vector<std::string>();
}

std::string AppProfile::alphanumericForm(std::string_view text) {
    std::string kept;
    for (char32_t character : mac::codePoints(text))
        if (isAlphanumeric(character)) mac::appendCodePoint(kept, character);
    return kept;
}

bool AppProfile::isGenericName(std::string_view key) { return contains(genericNames, key); }

std::optional<std::string> AppProfile::nameKey(std::string_view text) {
    std::string key = canonicalName(alphanumericForm(mac::lowercased(text)));
    // Counted in characters after the signs are gone: "X 1" leaves "x1", which is 2 and too short.
    // "Notes" and "Notes+" get the same key.
    if (mac::characterCount(key) < shortestKey || isGenericName(key)) return {};
    return key;
}

} // namespace norvale
