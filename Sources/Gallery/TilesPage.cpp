/*
 * Shows the sections' tiles: a sidebar of rows to select, a grid of large tiles, and one symbol in
 * three sizes. The sidebar and the grid both run through sections, so an entry added there appears
 * in both, in the same order. Only Sidebar has state, the index of the selected row, and selecting
 * a row changes nothing in the grid.
 */
#include <CommonUI/GlassTile.h>
#include <CommonUI/ModuleTile.h>
#include <CommonUI/ThemeFont.h>

#include "GalleryPage.h"

namespace norvale {

namespace {

struct Section {
    const char* title;
    const char* symbol;
    ModulePalette palette;
};

const Section sections[] = {
    {"Cleanup", "sparkles", ModulePalette::cleanup},
    {"Uninstaller", "xmark.app", ModulePalette::uninstaller},
    {"Big & Forgotten", "doc.badge.clock", ModulePalette::largeFiles},
    {"Duplicates", "square.on.square", ModulePalette::duplicates},
    {"Similar Images", "photo.stack", ModulePalette::similarImages},
    {"Disk Anatomy", "chart.pie", ModulePalette::spaceLens},
    {"Performance", "gauge.with.dots.needle.67percent", ModulePalette::performance},
    {"Maintenance", "wrench.and.screwdriver", ModulePalette::maintenance},
    {"Privacy", "hand.raised", ModulePalette::privacy},
};

struct Sidebar {
    View body(Context& context) const {
        // An index into sections, so Cleanup is selected at first.
        auto selected = context.state(0);
        std::vector<View> rows;
        // The loop counts by hand beside the range. The step at its end must be reached on every
        // pass, or two rows would share an index and be selected together.
        for (int index = 0; const Section& section : sections) {
            // Goes to the icon tile and to the button's style alike, so that both change together.
            bool isSelected = selected == index;
            View label =
                HStack{
                    {.spacing = 10},
                    ModuleIconTile{section.symbol, 28, section.palette, isSelected},
                    Text(section.title).font(ThemeFont::bodyEmphasized).foreground(Theme::textPrimary),
                    Spacer(),
                }
                    .padding({.horizontal = 10});
            // The closure copies index, so each button keeps the number of its own row while the
            // loop counts on.
            rows.push_back(View(Button(label, [=] { selected.set(index); }))
                               .buttonStyle(GlassTileButtonStyle{isSelected, 13})
                               .frame(210, 46));
            ++index;
        }
        return VStack({.spacing = 9}, std::move(rows));
    }
};

struct TilesPage {
    View body(Context&) const {
        std::vector<View> large;
        for (const Section& section : sections)
            large.push_back(ModuleTile{section.symbol, ModuleTile::Size::large, section.palette});
        // The grid's width fits three columns exactly: 3 × 64 for the tiles and 2 × 44 for the
        // gaps make 280. The nine sections fill three rows. Whoever changes the tile width or the
        // spacing has to work out the 280 again.
        return HStack{
            {.spacing = 60},
            Sidebar{},
            VStack{
                {.alignment = HorizontalAlignment::leading, .spacing = 50},
                AdaptiveGrid({.minimumColumnWidth = 64, .maximumColumnWidth = 64, .spacing = 44}, std::move(large))
                    .frame({.width = 280}),
                HStack{
                    {.spacing = 24},
                    ModuleTile{"sparkles", ModuleTile::Size::small},
                    ModuleTile{"sparkles", ModuleTile::Size::medium},
                    ModuleTile{"sparkles", ModuleTile::Size::large},
                },
            },
        };
    }
};

const GalleryPage page{"Tiles", [] { return View(TilesPage{}); }};

} // namespace

} // namespace norvale
