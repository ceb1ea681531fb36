/*
 * Runs the gallery window: a sidebar with a button for each page and two switches, beside the page
 * that is shown. Pressing a title stores its index, and body picks both the page and its palette
 * by that index. The switches keep no state here, but read and force the settings of Application.
 */
#include "GalleryWindow.h"

#include <CommonUI/AppBackdrop.h>
#include <CommonUI/GlassTile.h>
#include <CommonUI/ModulePaletteStyle.h>
#include <CommonUI/ThemeFont.h>
#include <Desktop/Application.h>
#include <Desktop/Window.h>

namespace norvale {

const ModulePalette& galleryPalette(size_t pageNumber) {
    static const ModulePalette* const palettes[] = {
        &ModulePalette::cleanup,     &ModulePalette::spaceLens,   &ModulePalette::duplicates,
        &ModulePalette::performance, &ModulePalette::privacy,     &ModulePalette::similarImages,
        &ModulePalette::maintenance, &ModulePalette::uninstaller, &ModulePalette::largeFiles,
    };
    // There are nine palettes, so page 8 gets the last one and page 9 starts again with the first.
    return *palettes[pageNumber % std::size(palettes)];
}

View galleryScreen(const View& content, const ModulePalette& palette) {
    return ZStack{Alignment::center, AppBackdrop{palette}, content}.modifier(ModuleScreen{palette});
}

namespace {

struct GalleryRoot {
    View body(Context& context) const {
        // The index of a page counts in this sorted list. At least one page must be registered, as
        // shown starts at 0 and is used without a check.
        auto pages = GalleryPage::all();
        auto shown = context.state(size_t{0});
        Binding<bool> appearance(
            [] { return Application::colorScheme() == ColorScheme::dark; },
            [](bool isDark) { Application::forceColorScheme(isDark ? ColorScheme::dark : ColorScheme::light); });
        Binding<bool> motion(Application::reducesMotion,
                             [](bool isReduced) { Application::forceReducedMotion(isReduced); });
        std::vector<View> titles;
        for (size_t index = 0; index < pages.size(); ++index) {
            View title = Text(pages[index]->name).font(ThemeFont::bodyEmphasized).foreground(Theme::textPrimary);
            titles.push_back(View(Button(title, [=] { shown.set(index); }))
                                 .buttonStyle(GlassTileButtonStyle{index == shown, 10})
                                 .frame(180, 34));
        }
        View sidebar = VStack{
            {.alignment = HorizontalAlignment::leading, .spacing = 8},
            VStack({.spacing = 8}, std::move(titles)),
            Spacer(),
            Toggle("Dark", appearance),
            Toggle("Reduce motion", motion),
        };
        // All pages take the same place in the window, so the name is given as identity to tell
        // one from the next.
        View page = pages[shown]->content().id(pages[shown]->name).frame({.maxWidth = infinity, .maxHeight = infinity});
        return galleryScreen(HStack{{.spacing = 24}, sidebar, page}.padding(24), galleryPalette(shown));
    }
};

} // namespace

int runGallery(int argc, char** argv) {
    Application application(argc, argv);
    // The window is 1180 + 200 = 1380 wide and 720 high, which leaves room for the sidebar beside
    // a page. It is made after the application and so destroyed before it.
    Window window(GalleryRoot{},
                  {.title = "Gallery", .size = Size{galleryPageSize.width + 200, galleryPageSize.height}});
    window.show();
    return application.run();
}

} // namespace norvale
