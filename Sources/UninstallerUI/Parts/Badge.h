#pragma once

#include <CommonUI/Theme.h>
#include <CommonUI/Views.h>

namespace norvale {

/// A word about a file, in its colour; resting on it explains it.
struct Badge {
    std::string text;
    Color color;
    std::string help;

    View body(Context&) const {
        return Text(text)
            .font(Font::caption2.weighing(Weight::semibold))
            .lineLimit(1)
            .fixedSize()
            .foreground(color)
            .padding({.horizontal = 5, .vertical = 1})
            .background(Capsule().fill(color.opacity(0.2)))
            .help(help);
    }
};

} // namespace norvale
