#pragma once

#include <string>

#include "View.h"

namespace mac {

/// A system symbol by name, as large as the text beside it: `Symbol("lock.fill").font(Font::system(9, Weight::bold))`.
struct Symbol : View {
    Symbol(std::string name);
};

bool hasSymbol(const std::string& name);

/// A symbol and a text side by side.
struct Label : View {
    Label(std::string title, std::string symbol);
};

} // namespace mac
