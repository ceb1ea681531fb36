#pragma once

#include <string>

#include "Font.h"

namespace mac {

/// How wide a text is on one line, for layouts that choose a size by their texts.
double textWidth(const std::string& text, const Font& font);

} // namespace mac
