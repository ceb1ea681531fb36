/*
 * Builds the menu bar as data from the state at the moment of the call. The full-screen title, the
 * checked section and the enabled items are fixed then, so a later change shows only in the menus
 * of the next call. Actions capture the window by reference, so it has to outlive the menus they
 * belong to.
 */
#include "MainMenu.h"

#include <Desktop/Application.h>
#include <Desktop/StandardActions.h>
#include <Text/Localized.h>

namespace norvale {

namespace {

constexpr Modifiers command{.command = true};
constexpr Modifiers commandOption{.option = true, .command = true};
constexpr Modifiers commandControl{.control = true, .command = true};

MenuItem appMenu(const std::string& appName, AppUpdater* updater) {
    // About comes first and the updates item right after it, which is why the remaining items are
    // added only once the updater has been checked. Without an updater the separator follows About
    // directly.
    std::vector<MenuItem> items{{localized("About %@", appName), standardActions::showAbout}};
    if (updater) items.push_back({localized("Check for Updates…"), [updater] { updater->checkForUpdates(); }});
    items.insert(
        items.end(),
        {MenuItem::separator(),
         {.title = localized("Hide %@", appName), .action = standardActions::hide, .shortcut = KeyChord{'h', command}},
         {.title = localized("Hide Others"),
          .action = standardActions::hideOthers,
          .shortcut = KeyChord{'h', commandOption}},
         {localized("Show All"), standardActions::showAll},
         MenuItem::separator(),
         {.title = localized("Quit %@", appName),
          .action = [] { Application::quit(); },
          .shortcut = KeyChord{'q', command}}});
    return MenuItem::submenu(appName, std::move(items));
}

MenuItem editMenu() {
    return MenuItem::submenu(
        localized("Edit"),
        {{.title = localized("Cut"), .action = standardActions::cut, .shortcut = KeyChord{'x', command}},
         {.title = localized("Copy"), .action = standardActions::copy, .shortcut = KeyChord{'c', command}},
         {.title = localized("Paste"), .action = standardActions::paste, .shortcut = KeyChord{'v', command}},
         {.title = localized("Select All"), .action = standardActions::selectAll, .shortcut = KeyChord{'a', command}}});
}

MenuItem viewMenu(MainWindowController& window) {
    // Only the title depends on this; the action toggles in either case.
    bool isFullScreen = standardActions::isFullScreen();
    return MenuItem::submenu(localized("View"),
                             {{.title = localized("Toggle Sidebar"),
                               .action = [&window] { window.toggleSidebar(); },
                               .shortcut = KeyChord{'s', commandControl}},
                              {.title = localized(isFullScreen ? "Exit Full Screen" : "Enter Full Screen"),
                               .action = standardActions::toggleFullScreen,
                               .shortcut = KeyChord{'f', commandControl}}});
}

MenuItem windowMenu(MainWindowController& window) {
    std::vector<MenuItem> items{
        {.title = localized("Minimize"), .action = standardActions::minimize, .shortcut = KeyChord{'m', command}},
        MenuItem::separator()};
    char32_t digit = '1';
    // Hands out Command-1 to Command-9 by position, not by section: Privacy gets Command-9 when
    // Maintenance is listed and Command-8 when it isn't. After '9' the counter stands at ':',
    // which compares greater, so a tenth section would still be listed but have no shortcut.
    const auto nextKey = [&] { return digit > '9' ? std::nullopt : std::optional(KeyChord{digit++, command}); };
    // An open sheet disables these items, so the menu can't switch the section behind it. The
    // check mark compares each section with the one the model shows now.
    for (AppSection section : window.model().sections)
        items.push_back({.title = titleOf(section),
                         .action = [&window, section] { window.showSection(section); },
                         .isChecked = section == window.model().section(),
                         .isEnabled = !window.hasSheet(),
                         .shortcut = nextKey()});
    return MenuItem::submenu(localized("Window"), std::move(items));
}

MenuItem helpMenu(const std::string& appName, MainWindowController& window) {
    return MenuItem::submenu(localized("Help"), {{.title = localized("%@ Help", appName),
                                                  .action = [&window] { window.showHelp(); },
                                                  .shortcut = KeyChord{'?', command}}});
}

} // namespace

// The order here is the order in the menu bar. Only the app menu needs the updater, which may be
// null.
std::vector<MenuItem> mainMenu(const AppContext& context, MainWindowController& window) {
    auto& appName = context.environment.appName;
    return {appMenu(appName, context.updater), editMenu(), viewMenu(window), windowMenu(window),
            helpMenu(appName, window)};
}

} // namespace norvale
