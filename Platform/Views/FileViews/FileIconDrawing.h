#pragma once

#include <string>

#include "Canvas.h"

/// The pictures behind `fileIcon`, drawn so that they are sharp at any size.
namespace mac {

/// `mark` is a symbol on the folder's front, or empty.
void drawFolderIcon(Canvas& canvas, Size size, const std::string& mark);
/// A sheet of paper with a symbol for its kind and a label such as "pdf"; both may be empty.
void drawDocumentIcon(Canvas& canvas, Size size, const std::string& symbol, const std::string& label);
void drawLinkIcon(Canvas& canvas, Size size);
void drawAppIcon(Canvas& canvas, Size size);
void drawDriveIcon(Canvas& canvas, Size size);
void drawExecutableIcon(Canvas& canvas, Size size);

} // namespace mac
