#pragma once

#include <CommonUI/ModulePalette.h>

#include <string>

namespace norvale {

/// A topic's icon, and the colours of the window while the topic is shown.
struct HelpTopicStyle {
    std::string symbol = "book";
    ModulePalette palette = ModulePalette::app;
};

} // namespace norvale
