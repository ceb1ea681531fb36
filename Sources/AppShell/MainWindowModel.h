#pragma once

#include "AppSection.h"

#include <Tasks/Observed.h>

namespace norvale {

/// What the main window shows.
class MainWindowModel {
public:
    explicit MainWindowModel(std::vector<AppSection> visible);

    const std::vector<AppSection> sections;

    AppSection section() const { return section_; }
    /// Nothing happens for the section on screen, or for one that the sidebar doesn't list.
    void show(AppSection section);

    bool isSidebarCollapsed() const { return isSidebarCollapsed_; }
    void toggleSidebar();

    mac::Observed<bool> showsOnboarding = false;

private:
    mac::Observed<AppSection> section_;
    mac::Observed<bool> isSidebarCollapsed_ = false;
};

} // namespace norvale
