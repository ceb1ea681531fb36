/*
 * Shows the button styles of the app side by side for checking by eye. ButtonsPage lays out
 * sections, most of them a row from states(), which puts one style through four conditions;
 * palettes() adds a grid with one vivid button per module colour. The buttons have empty actions,
 * so pressing them changes nothing but their look.
 */
#include <CommonUI/PillButtons.h>

#include "GalleryPage.h"

namespace norvale {

namespace {

/// A style in a state that only the pointer or the keyboard would bring about.
struct Posed {
    // Held by value, so the pose keeps its style after states() has returned.
    ButtonStyle style;
    std::string title;
    bool isPressed, isFocused;

    // Calls the style directly instead of going through a Button, so the pressed flag is fixed.
    // Focus isn't part of what the style is handed and has to come through the environment.
    View body(Context& context) const {
        return style.body({Text(title), isPressed}, context).environment(env::isFocused, isFocused);
    }
};

// The first and last examples are real buttons that share one unstyled `button`; the two in
// between are posed, since a still page can't hold a press or the focus.
View states(const std::string& title, const ButtonStyle& style) {
    View button = Button(title, [] {});
    return HStack{
        {.spacing = 24},
        galleryExample("press me", button.buttonStyle(style)),
        galleryExample("pressed", Posed{style, title, true, false}),
        galleryExample("focused", Posed{style, title, false, true}),
        galleryExample("disabled", button.buttonStyle(style).disabled()),
    };
}

View palettes() {
    const std::pair<const char*, ModulePalette> sections[] = {
        {"Cleanup", ModulePalette::cleanup},
        {"Uninstaller", ModulePalette::uninstaller},
        {"Big & Forgotten", ModulePalette::largeFiles},
        {"Duplicates", ModulePalette::duplicates},
        {"Similar Images", ModulePalette::similarImages},
        {"Disk Anatomy", ModulePalette::spaceLens},
        {"Performance", ModulePalette::performance},
        {"Maintenance", ModulePalette::maintenance},
        {"Privacy", ModulePalette::privacy},
    };
    std::vector<View> buttons;
    // The style goes on before the frame, so the frame only widens the space around the finished
    // button and aligns it to the leading edge of its grid column.
    for (auto& [title, palette] : sections)
        buttons.push_back(View(Button(title, [] {}))
                              .buttonStyle(VividButtonStyle{PillSize::regular, palette})
                              .frame({.maxWidth = infinity, .alignment = Alignment::leading}));
    return AdaptiveGrid({.minimumColumnWidth = 150, .maximumColumnWidth = 170, .spacing = 26}, std::move(buttons));
}

struct ButtonsPage {
    View body(Context&) const {
        return VStack{
            {.alignment = HorizontalAlignment::leading, .spacing = 30},
            HStack{
                {.alignment = VerticalAlignment::top, .spacing = 70},
                VStack{
                    {.alignment = HorizontalAlignment::leading, .spacing = 38},
                    gallerySection("Vivid", states("Clean", VividButtonStyle{})),
                    gallerySection("Secondary", states("Cancel", PillButtonStyle{})),
                },
                VStack{
                    {.alignment = HorizontalAlignment::leading, .spacing = 30},
                    gallerySection("Vivid, large", states("Scan Again", VividButtonStyle{PillSize::large, {}})),
                    gallerySection("Secondary, large", states("Choose…", PillButtonStyle{PillSize::large})),
                },
            },
            gallerySection("Plain", states("Show in Finder", PlainActionButtonStyle{})),
            gallerySection("Every section's own", palettes()),
        };
    }
};

const GalleryPage page{"Buttons", [] { return View(ButtonsPage{}); }};

} // namespace

} // namespace norvale
