#pragma once

#include <string>

namespace mac {

/// The version of macOS as people read it: "Version 15.5 (Build 24F74)".
std::string systemVersionText();

/// Whether the program was made for another processor and runs translated.
bool isTranslatedProcess();

} // namespace mac
