/*
 * Shows cards, the disk usage bar and callouts with fixed sample texts and figures, so the page
 * looks the same whatever is on the disk. card() builds the entries of the grid, and CardsPage
 * stacks them with the other samples.
 */
#include <CommonUI/Callout.h>
#include <CommonUI/DiskUsageBar.h>
#include <CommonUI/ModuleCard.h>
#include <CommonUI/ModuleTile.h>
#include <CommonUI/ThemeFont.h>

#include "GalleryPage.h"

namespace norvale {

namespace {

// `size` is shown as it is given, already formatted. The selection affects only the ModuleCard
// modifier, which wraps the finished row.
View card(const std::string& symbol, const std::string& title, const std::string& size, bool isSelected) {
    return HStack{
        {.spacing = 12},
        ModuleTile{symbol},
        VStack{
            {.alignment = HorizontalAlignment::leading, .spacing = 2},
            Text(title).font(ThemeFont::bodyEmphasized).foreground(Theme::textPrimary),
            Text(size).font(ThemeFont::caption).monospacedDigits().foreground(Theme::textSecondary),
        },
    }
        .modifier(ModuleCard{.isSelected = isSelected});
}

struct CardsPage {
    View body(Context&) const {
        using Kind = Callout::ButtonKind;
        // 64 bits wide because the products need it: 494 * gigabyte is 494,000,000,000, far beyond
        // a 32-bit int.
        constexpr int64_t gigabyte = 1'000'000'000;
        std::string access = "Some folders can't be checked without Full Disk Access.";
        // Kept apart from the full-width callout above it because it is framed to a width of 320,
        // where its text and button have little room.
        View narrow = Callout{"lock.shield", access, "Open Settings…", Kind::plain, [] {}};
        return VStack{
            {.spacing = 24},
            View(DiskUsageBar("Macintosh HD", 494 * gigabyte, 371 * gigabyte, 42 * gigabyte, 31 * gigabyte))
                .modifier(ModuleCard{}),
            ModuleCardGrid{
                250,
                400,
                {
                    card("trash", "Trash", "4.1 GB", false),
                    card("doc.text", "Logs", "212.4 MB", true),
                    card("photo", "Caches of other apps", "12.3 GB", false),
                    card("globe", "Browsers", "1.2 GB", false),
                },
            },
            Callout{"exclamationmark.triangle", "The helper is not running, so system files are left out.", "Turn On…",
                    Kind::secondary, [] {}},
            narrow.frame({.width = 320}),
        };
    }
};

const GalleryPage page{"Cards", [] { return View(CardsPage{}); }};

} // namespace

} // namespace norvale
