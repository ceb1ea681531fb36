#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "View.h"

namespace mac {

class MenuLayer;
class PreviewLayer;
class SheetQueue;

/// What a window can show over its content: one sheet at a time, the preview of a file, and menus over everything.
struct WindowLayers {
    std::shared_ptr<SheetQueue> sheets;
    std::shared_ptr<PreviewLayer> previews;
    std::shared_ptr<MenuLayer> menus;
    /// The window's own title bar, which stays in reach while a sheet is up. Set before the tree's root.
    View chrome;

    WindowLayers();
    View around(View content) const;
};

/// The layers fill the room that the content is offered and change nothing about its size and place.
View layered(View content, std::vector<View> layers);
/// While `isReachable` answers false, the keyboard, the pointer and assistive technology don't get inside.
View reachable(View content, std::function<bool()> isReachable);

} // namespace mac
