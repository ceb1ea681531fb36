#pragma once

#include "AppSection.h"

#include <functional>
#include <string>
#include <vector>

namespace norvale {

/// One large tile for each section. Together they fill the height.
struct SidebarView {
    std::vector<AppSection> sections;
    AppSection selected;
    std::function<void(AppSection)> choose;

    View body(Context& context) const;

    /// One size for all titles, with which the longest word of any fits beside its icon.
    static double titleFontSize(const std::vector<std::string>& titles, double rowHeight, double width);
};

} // namespace norvale
