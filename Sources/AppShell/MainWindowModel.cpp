/*
 * Keeps the section on screen and the sidebar's state as observed values, and logs each change
 * made to them here.
 */
#include "MainWindowModel.h"

#include <CoreKit/Log.h>

#include <algorithm>

namespace norvale {

static void logSection(AppSection section) { Log::ui.info("Show section: " + std::string(factsOf(section).name)); }

// `visible` must not be empty, as its first section is the one shown at the start. `section_` is
// initialized after `sections`, so it reads the filled member.
MainWindowModel::MainWindowModel(std::vector<AppSection> visible) :
    sections(std::move(visible)), section_(sections.front()) {
    logSection(section_);
}

void MainWindowModel::show(AppSection section) {
    if (section == section_ || std::ranges::find(sections, section) == sections.end()) return;
    section_ = section;
    logSection(section);
}

void MainWindowModel::toggleSidebar() {
    isSidebarCollapsed_ = !isSidebarCollapsed_;
    Log::ui.info(std::string("Toggle sidebar: collapsed=") + (isSidebarCollapsed_ ? "true" : "false"));
}

} // namespace norvale
