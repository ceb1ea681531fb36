#pragma once

#include <string>

namespace mac {

/// The version of macOS as people read it: "Version 15.5 (Build 24F74)".
std::string systemVersionText();
/// 15 for "15.5"; 0 when nobody knows.
int systemMajorVersion();

/// Whether the program was made for another processor and runs translated.
bool isTranslatedProcess();

} // namespace mac
