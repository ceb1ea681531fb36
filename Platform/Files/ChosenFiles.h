#pragma once

#include <string>

/// Files that the user chose in a save panel. A program in a sandbox may write them until it ends, also into a folder
/// that it can't read.
namespace mac {

void noteChosenFile(const std::string& path);

/// Where to write a file: past the covers when the user chose it.
std::string placeToWrite(const std::string& path);

} // namespace mac
