/*
 * Finds the folder of a bundle and reads what its Info.plist, its language folders and its
 * resources say. The Info.plist is read once, when the bundle is made, and copies share it;
 * localized texts, string tables and resources are looked up on the disk at each call. Localized
 * texts and string tables both follow the order that comes from matching the user's languages with
 * the bundle's. For the running program, a description in its own section takes the place of the
 * file's.
 */
#include "Bundle.h"

#include "Users.h"

#include <Files/Attributes.h>
#include <Files/Covers.h>
#include <Files/Listing.h>
#include <Files/Path.h>
#include <Files/PropertyListFile.h>

#include <filesystem>
#include <set>

// The linker's names for the ends of the section "info_plist"; null in a program without one.
extern "C" [[gnu::weak]] const char __start_info_plist[];
extern "C" [[gnu::weak]] const char __stop_info_plist[];

namespace mac {

namespace {

// "/Applications/Mail.app/Contents/MacOS/Mail" gives "/Applications/Mail.app"; "/usr/bin/tool"
// isn't laid out like that and gives "/usr/bin".
std::string pathOfMainBundle() {
    std::error_code error;
    auto folder = parent(std::filesystem::read_symlink("/proc/self/exe", error).native());
    auto contents = parent(folder);
    return lastComponent(folder) == "MacOS" && lastComponent(contents) == "Contents" ? parent(contents) : folder;
}

std::set<std::string> languagesOf(const std::string& bundle) {
    std::set<std::string> languages;
    // "fr.lproj" adds "fr". "Base.lproj" names no language, and a bundle whose folder can't be
    // listed has none here.
    for (const auto& name : namesInFolder(bundle + "/Contents/Resources").value_or(std::vector<std::string>()))
        if (extension(name) == "lproj" && name != "Base.lproj") languages.insert(withoutExtension(name));
    return languages;
}

std::vector<std::string> languagesOfUser() {
    std::vector<std::string> languages;
    auto global = readPropertyList(uncovered(homeFolder() + "/Library/Preferences/.GlobalPreferences.plist"));
    // Entries that are no strings are passed over. English stands in when that leaves nothing.
    if (auto list = global.find("AppleLanguages"); list && list->array())
        for (const auto& language : *list->array())
            if (language.string()) languages.push_back(*language.string());
    return languages.empty() ? std::vector<std::string>{"en"} : languages;
}

} // namespace

const Bundle& Bundle::main() {
    static const Bundle& bundle = []() -> const Bundle& {
        // Never deleted, so the reference holds even while static objects are destroyed at exit.
        auto& made = *new Bundle(pathOfMainBundle());
        if (!__start_info_plist) return made;
        std::string_view embedded(__start_info_plist, __stop_info_plist);
        // When the section can't be parsed, a default list takes its place, not the file that the
        // constructor read.
        made.info_ = std::make_shared<PropertyList>(PropertyList::parse(embedded).value_or(PropertyList()));
        made.isDescribedByProgram_ = true;
        return made;
    }();
    return bundle;
}

Bundle::Bundle(std::string path) :
    path_(std::move(path)), info_(std::make_shared<PropertyList>(readPropertyList(path_ + "/Contents/Info.plist"))) {}

std::optional<std::string> Bundle::infoText(std::string_view key) const { return info_->text(key); }

std::optional<std::string> Bundle::localizedInfoText(std::string_view key) const {
    // Without this, an InfoPlist.strings on the disk could replace texts that the program carries
    // in itself.
    if (isDescribedByProgram_) return infoText(key);
    for (const auto& language : preferredLocalizations())
        if (auto text =
                readPropertyList(path_ + "/Contents/Resources/" + language + ".lproj/InfoPlist.strings").text(key))
            return text;
    return infoText(key);
}

std::optional<std::string> Bundle::identifier() const {
    auto identifier = infoText("CFBundleIdentifier");
    if (identifier && identifier->empty()) return {};
    return identifier;
}

std::optional<std::string> Bundle::executablePath() const {
    auto name = infoText("CFBundleExecutable");
    if (!name || name->empty()) return {};
    auto path = path_ + "/Contents/MacOS/" + *name;
    if (!fileExists(path)) return {};
    return path;
}

std::vector<std::string> Bundle::preferredLocalizations() const {
    auto available = languagesOf(path_);
    auto developed = infoText("CFBundleDevelopmentRegion");
    if (developed) available.insert(*developed);

    std::vector<std::string> preferred;
    auto add = [&](const std::string& language) {
        // Erasing succeeds only for a language that the bundle has and that wasn't added before,
        // so there are no duplicates.
        if (available.erase(language)) preferred.push_back(language);
    };
    for (const auto& language : languagesOfUser()) {
        add(language);
        // With "de-AT" and "en" for the user and "de" and "en" in the bundle, "de-AT" isn't there,
        // "de" is added in its place, and "en" follows. A name without a hyphen is tried twice,
        // the second time without effect.
        add(language.substr(0, language.find('-')));
    }
    // When none of the user's languages fits, the one that the bundle was developed in is still
    // better than nothing.
    if (preferred.empty() && developed) preferred.push_back(*developed);
    return preferred;
}

StringTables Bundle::stringTables() const {
    const auto languages = preferredLocalizations();
    if (languages.empty()) return {};
    const std::string tables = path_ + "/Contents/Resources/" + languages.front() + ".lproj/Localizable.";
    return {languages.front(), readPropertyList(tables + "strings"), readPropertyList(tables + "stringsdict")};
}

std::optional<std::string> Bundle::resource(std::string_view name) const {
    auto path = joined(path_ + "/Contents/Resources", name);
    if (!fileExists(path)) return {};
    return path;
}

} // namespace mac
