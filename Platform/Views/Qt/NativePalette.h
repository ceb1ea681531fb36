#pragma once

// Only source files include it.
#include <QPalette>

#include "EnvironmentKeys.h"
#include "PainterTools.h"

namespace mac {

/// The colours of the texts around, for a control of the window system.
inline QPalette nativePalette(const Context& context) {
    ColorScheme scheme = context[env::colorScheme];
    auto* color = std::get_if<Color>(&context[env::foreground].value());
    QColor text = toQt((color ? *color : Color::primary).in(scheme));
    QColor faint = text;
    faint.setAlphaF(text.alphaF() * 0.6f);
    QPalette palette;
    palette.setColor(QPalette::Text, text);
    palette.setColor(QPalette::WindowText, text);
    palette.setColor(QPalette::PlaceholderText, faint);
    palette.setColor(QPalette::Base, Qt::transparent);
    palette.setColor(QPalette::Window, Qt::transparent);
    palette.setColor(QPalette::Highlight, toQt(context[env::tint].opacity(0.35).in(scheme)));
    palette.setColor(QPalette::HighlightedText, text);
    return palette;
}

} // namespace mac
