/*
 * Keeps settings in property list files, one dictionary per file. Nothing is cached: each getter
 * reads the whole file and picks one value, and each setter reads it, changes the dictionary and
 * replaces the file. All of this goes through valueIn and change, which share one lock. A getter
 * answers nothing both for a missing key and for a value of another type.
 */
#include "Settings.h"

#include "Bundle.h"
#include "UnifiedLog.h"
#include "Users.h"

#include <Data/PropertyList.h>
#include <Files/AtomicWrite.h>
#include <Files/ErrorCodes.h>
#include <Files/Path.h>

#include <cmath>
#include <filesystem>
#include <functional>
#include <mutex>

namespace mac {

namespace {

std::mutex mutex; // of every settings file: they are small and seldom written

// Names both the settings file and the sender in the system log. A program without a bundle
// identifier goes by the file name of its executable.
std::string nameOfProgram() {
    std::error_code error;
    return Bundle::main().identifier().value_or(
        std::filesystem::read_symlink("/proc/self/exe", error).filename().native());
}

std::expected<PropertyList, std::string> parseDictionary(std::string_view bytes) {
    auto list = PropertyList::parse(bytes);
    // A file that parses but holds an array at its top, for example, is treated like a damaged
    // one.
    if (list && !list->dictionary()) return std::unexpected("not a dictionary");
    return list;
}

std::optional<PropertyList> valueIn(const std::string& path, std::string_view key) {
    std::lock_guard lock(mutex);
    auto bytes = readFile(path);
    if (!bytes) return {};
    auto settings = parseDictionary(*bytes);
    auto value = settings ? settings->find(key) : nullptr;
    if (!value) return {};
    // Copied, because the pointer leads into the dictionary, which goes when the function returns.
    return *value;
}

/// A damaged file is kept beside the new one. One that can't be read just now may be sound: it stays.
std::expected<PropertyList, int> readForChange(const std::string& path) {
    auto bytes = readFile(path);
    if (!bytes && bytes.error() != ErrorCode::noSuchFile) return std::unexpected(bytes.error());
    if (!bytes) return PropertyList();
    if (auto settings = parseDictionary(*bytes)) return std::move(*settings);
    std::error_code error;
    // "a.plist" becomes "a.plist.damaged", taking the place of an earlier one. The change then
    // starts from empty settings.
    std::filesystem::rename(path, path + ".damaged", error);
    return PropertyList();
}

using Change = std::function<void(PropertyList::Dictionary&)>;

std::expected<void, int> changeFile(const std::string& path, const Change& apply) {
    auto settings = readForChange(path);
    if (!settings) return std::unexpected(settings.error());
    apply(*settings->dictionary());
    std::error_code error;
    // This error isn't looked at: the answer of replaceFile decides whether the change was saved.
    std::filesystem::create_directories(parent(path), error);
    removeUnfinishedFiles(parent(path));
    return replaceFile(path, settings->binary(), 0600);
}

bool change(const std::string& path, const Change& apply) {
    // Held from reading to replacing; otherwise two threads could start from the same contents,
    // and the later one would undo the other's change. The lock can't be taken twice, so what is
    // passed as apply must not use Settings.
    std::lock_guard lock(mutex);
    auto changed = changeFile(path, apply);
    if (!changed)
        writeToSystemLog(nameOfProgram(), "settings", SystemLogType::error,
                         path + " could not be saved: " + errorText(changed.error()));
    return changed.has_value();
}

bool set(const std::string& path, std::string_view key, PropertyList value) {
    return change(path, [&](PropertyList::Dictionary& settings) {
        // The value is moved out, so this works for one call only, which is all that changeFile
        // makes.
        settings.insert_or_assign(std::string(key), std::move(value));
    });
}

} // namespace

Settings Settings::standard() { return Settings(libraryFolder() + "/Preferences/" + nameOfProgram() + ".plist"); }

Settings Settings::of(std::string_view identifier) {
    return Settings(homeFolder() + "/Library/Preferences/" + std::string(identifier) + ".plist");
}

Settings::Settings(std::string path) : path_(std::move(path)) {}

std::optional<bool> Settings::boolean(std::string_view key) const {
    auto value = valueIn(path_, key);
    return value ? value->boolean() : std::nullopt;
}

std::optional<std::int64_t> Settings::integer(std::string_view key) const {
    auto value = valueIn(path_, key);
    if (!value) return {};
    if (auto integer = value->integer()) return integer;
    auto real = value->real();
    // A real number is accepted when it is whole: 3.0 gives 3, 3.5 nothing. From 2^63 on, the
    // conversion would be undefined, as the largest integer is 2^63 - 1. Infinity fails the same
    // test, and NaN the one before, since it differs from itself.
    if (!real || std::trunc(*real) != *real || std::abs(*real) >= 0x1p63) return {};
    return static_cast<std::int64_t>(*real);
}

std::optional<double> Settings::number(std::string_view key) const {
    auto value = valueIn(path_, key);
    return value ? value->real() : std::nullopt;
}

std::optional<std::string> Settings::text(std::string_view key) const {
    auto value = valueIn(path_, key);
    if (!value || !value->string()) return {};
    return *value->string();
}

std::optional<std::string> Settings::data(std::string_view key) const {
    auto value = valueIn(path_, key);
    if (!value || !value->data()) return {};
    return value->data()->bytes;
}

std::optional<PropertyList> Settings::value(std::string_view key) const { return valueIn(path_, key); }

// These setters drop the answer, so a failure shows only in the system log. A caller that must
// know whether the value was saved uses setValue.
void Settings::setBoolean(std::string_view key, bool value) const { set(path_, key, value); }
void Settings::setInteger(std::string_view key, std::int64_t value) const { set(path_, key, value); }
void Settings::setNumber(std::string_view key, double value) const { set(path_, key, value); }
void Settings::setText(std::string_view key, std::string_view value) const { set(path_, key, std::string(value)); }

void Settings::setData(std::string_view key, std::string_view bytes) const {
    set(path_, key, PropertyList::Data{std::string(bytes)});
}

bool Settings::setValue(std::string_view key, PropertyList value) const { return set(path_, key, std::move(value)); }

void Settings::remove(std::string_view key) const {
    // The file is written anew even when the key wasn't in it.
    change(path_, [&](PropertyList::Dictionary& settings) { settings.erase(std::string(key)); });
}

} // namespace mac
