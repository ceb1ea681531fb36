/*
 * Collects the gallery's pages as their objects are constructed, hands them out sorted, and lays
 * out headings and captions for examples.
 */
#include "GalleryPage.h"

#include <CommonUI/Theme.h>
#include <CommonUI/ThemeFont.h>

namespace norvale {

// The list is made on first use, because page objects in several files register before main, in an
// order that isn't fixed between files.
static std::vector<const GalleryPage*>& pages() {
    static std::vector<const GalleryPage*> pages;
    return pages;
}

GalleryPage::GalleryPage(std::string title, std::function<View()> make) :
    name(std::move(title)), content(std::move(make)) {
    // Only the address is kept, so a page must stay where it was constructed.
    pages().push_back(this);
}

std::vector<const GalleryPage*> GalleryPage::all() {
    // Sorts a copy, which leaves the list itself in the order of registration.
    auto result = pages();
    std::ranges::sort(result, {}, &GalleryPage::name);
    return result;
}

View gallerySection(const std::string& title, View examples) {
    return VStack{
        {.alignment = HorizontalAlignment::leading, .spacing = 12},
        Text(title).font(ThemeFont::bodyEmphasized).foreground(Theme::textPrimary),
        examples,
    };
}

View galleryExample(const std::string& name, View example) {
    return VStack{{.spacing = 10}, example, Text(name).font(ThemeFont::smallLabel).foreground(Theme::textSecondary)};
}

} // namespace norvale
