#pragma once

#include <CommonUI/Views.h>

namespace norvale {

/// The frame of the diagnostic cards: `VStack(…).modifier(DebugCard{})`.
struct DebugCard {
    View body(View content, Context&) const {
        return content.padding(16)
            .frame({.maxWidth = 620, .alignment = Alignment::leading})
            .background(RoundedRectangle(12).fill(Color::quaternary.opacity(0.4)));
    }
};

} // namespace norvale
