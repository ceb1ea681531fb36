/*
 * Lays the text out with no width limit and reads the block's width.
 */
#include "TextWidth.h"

#include "TextBlock.h"

namespace mac {

double textWidth(const std::string& text, const Font& font) {
    return TextBlock::make({.runs = {{.text = text}}, .font = font})->size.width;
}

} // namespace mac
