#pragma once

#include "HelpModel.h"

#include <Desktop/Window.h>

namespace norvale {

/// The help window. Closing it keeps what it shows.
class HelpWindowController {
public:
    HelpWindowController(Edition edition, const std::map<std::string, HelpTopicStyle>& styles);

    /// Brings the window to the front, at that topic if there is one of that id.
    void show(std::string_view topicID);

private:
    HelpModel model_;
    Window window_;
};

} // namespace norvale
