#pragma once

#include <string>

/// What the usual menu items do, in the window in use.
namespace mac::standardActions {

void cut();
void copy();
void paste();
void selectAll();

void minimize();
void toggleFullScreen();
bool isFullScreen();

void hide();
void hideOthers();
void showAll();

/// A small window with icon, name and version of the program's bundle.
void showAbout();

} // namespace mac::standardActions
