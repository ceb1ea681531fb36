#pragma once

#include "PillButtons.h"

namespace norvale {

/// Opens what a section removed lately.
struct ModuleHistoryButton {
    std::string title;
    PillSize size = PillSize::regular;
    std::function<void()> action;

    View body(Context&) const {
        return Button(Label(title, "clock.arrow.circlepath"), action).buttonStyle(PillButtonStyle{size});
    }
};

} // namespace norvale
