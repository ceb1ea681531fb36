#pragma once

#include <CommonUI/Views.h>

namespace norvale {

/// One page of the gallery. A file adds its page by itself:
///
///     static const GalleryPage page{"Buttons", [] { return View(ButtonsPage{}); }};
struct GalleryPage {
    std::string name;
    std::function<View()> content;

    GalleryPage(std::string title, std::function<View()> make);
    /// In the order of their names.
    static std::vector<const GalleryPage*> all();
};

/// A heading over some examples.
View gallerySection(const std::string& title, View examples);
/// An example with its name below.
View galleryExample(const std::string& name, View example);

} // namespace norvale
