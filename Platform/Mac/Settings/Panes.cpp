/*
 * Holds the fixed table of settings pages and finds a page in it by its address. Each entry joins
 * the texts, symbol and color of a row at the side with a function that builds the page, so a page
 * is only made once somebody calls that function. Pages with switches hand SwitchList a command to
 * run, while the Spotlight page is text alone.
 */
#include "Panes.h"

#include "OpenAtLogin.h"
#include "SwitchList.h"

#include <algorithm>

#include <Views/Views.h>

namespace mac::settings {
namespace {

// Shared by pages that turn one feature. What follows it in a command stays in front of what
// SwitchList adds, as in: feature-agent com.apple.wallpaper.agent "Moving wallpaper" refuse ID.
constexpr const char* featureAgent = "/usr/libexec/mac/feature-agent";

View loginItems() {
    return VStack{{.alignment = HorizontalAlignment::leading, .spacing = 24},
                  OpenAtLogin{},
                  SwitchList{.title = "Allow in the Background",
                             .explanation = "These may work while their app isn’t open, such as to look for updates.",
                             .command = {"/usr/libexec/mac/login-items"}}};
}

View fullDiskAccess() {
    return SwitchList{.title = "Full Disk Access",
                      .explanation = "These apps may read what macOS otherwise keeps from them: the data of Mail, "
                                     "Messages and Safari.",
                      .command = {"/usr/libexec/mac/full-disk-access"}};
}

View siri() {
    return SwitchList{.title = "Siri & Apple Intelligence",
                      .explanation = "Answers questions, and learns in the background what you may ask next.",
                      .command = {featureAgent, "com.apple.assistantd", "Siri"},
                      .listsPrograms = false};
}

View spotlight() {
    return SettingsSection{.title = "Spotlight",
                           .explanation = "Finds files by what is in them. This Mac keeps no index of its disks, so "
                                          "there is nothing to exclude from it."};
}

View wallpaper() {
    return SwitchList{.title = "Wallpaper",
                      .explanation = "When it is off, a still picture takes the place of the moving one.",
                      .command = {featureAgent, "com.apple.wallpaper.agent", "Moving wallpaper"},
                      .listsPrograms = false};
}

// Order matters: the first entry is the fallback of paneAt, and the entries of a group must stand
// together, since SettingsView starts a heading wherever the group changes. Addresses must differ,
// for they are also the ids of the rows.
constexpr SettingsPane allPanes[] = {
    {"General", "Login Items & Extensions", "com.apple.LoginItems-Settings.extension", "power", Color::gray,
     loginItems},
    {"Privacy & Security", "Full Disk Access", "com.apple.preference.security?Privacy_AllFiles", "hand.raised",
     Color::blue, fullDiskAccess},
    {"macOS Features", "Siri", "com.apple.Siri-Settings.extension", "waveform", Color(0xAF52DE, 0xBF5AF2), siri},
    {"macOS Features", "Spotlight", "com.apple.Spotlight-Settings.extension", "magnifyingglass", Color::gray,
     spotlight},
    {"macOS Features", "Wallpaper", "com.apple.Wallpaper-Settings.extension", "photo", Color(0x32ADE6, 0x64D2FF),
     wallpaper},
};

} // namespace

std::span<const SettingsPane> panes() { return allPanes; }

const SettingsPane& paneAt(std::string_view address) {
    // Without a colon, find gives npos, and npos + 1 wraps to 0, so the whole text is compared and
    // a pane's bare address works too. The match is exact, including what follows a "?".
    const auto found = std::ranges::find_if(
        allPanes, [&](const SettingsPane& pane) { return address.substr(address.find(':') + 1) == pane.address; });
    return found == std::end(allPanes) ? allPanes[0] : *found;
}

} // namespace mac::settings
