/*
 * Shows the controls of a scan in set conditions: the round button, rings, search progress, check
 * marks and badges. ScanPage itself has no state and its actions are empty, so its examples stay
 * as they are written. Only Marks reacts, through a state of its own.
 */
#include <CommonUI/ModuleCheckbox.h>
#include <CommonUI/ScanOrb.h>
#include <CommonUI/ScanRing.h>
#include <CommonUI/SearchProgress.h>
#include <CommonUI/StatusBadge.h>

#include "GalleryPage.h"

namespace norvale {

namespace {

struct Marks {
    View body(Context& context) const {
        using Mark = ModuleCheckbox::Mark;
        auto isOn = context.state(true);
        // The checkbox is told its mark and doesn't keep one, so the mark is worked out from the
        // state each time body runs. A press flips the state.
        Mark mark = isOn ? Mark::on : Mark::off;
        return HStack{
            {.spacing = 28},
            galleryExample("press me", ModuleCheckbox{mark, [=] { isOn.set(!isOn); }}),
            galleryExample("on", ModuleCheckbox{Mark::on, [] {}}),
            galleryExample("mixed", ModuleCheckbox{Mark::mixed, [] {}}),
            galleryExample("off", ModuleCheckbox{Mark::off, [] {}}),
            galleryExample("disabled", View(ModuleCheckbox{Mark::on, [] {}}).disabled()),
        };
    }
};

struct ScanPage {
    View body(Context&) const {
        using Kind = StatusBadge::Kind;
        // Used twice below, once as it is and once disabled, so both have the same title and
        // style.
        View orb = View(Button("Scan", [] {})).buttonStyle(ScanOrbButtonStyle{});
        // Progress is given as a share from 0 to 1, and std::nullopt leaves it open. The words and
        // the share are separate values that must be kept in step: "120 of 300" goes with 0.4, as
        // 120 / 300 is 0.4.
        return VStack{
            {.alignment = HorizontalAlignment::leading, .spacing = 44},
            HStack{
                {.spacing = 72},
                orb,
                orb.disabled(),
                View(OrbSurface{60, true}).frame(60, 60),
            }
                .padding({.vertical = 16, .leading = 16}),
            HStack{
                {.spacing = 56},
                ScanRing{std::nullopt, "Scanning…"},
                ScanRing{0.42, "Scanning…"},
                ScanRing{1, "Finishing…"},
            },
            HStack{
                {.spacing = 56},
                SearchProgress{"Looking for files…", "", std::nullopt, [] {}},
                SearchProgress{"Looking at your photos…", "120 of 300", 0.4, [] {}},
            },
            HStack{
                {.spacing = 60},
                Marks{},
                HStack{
                    {.spacing = 12},
                    StatusBadge{Kind::caution, "Running"},
                    StatusBadge{Kind::critical, "2 failed"},
                    StatusBadge{Kind::done, "Cleaned"},
                },
            },
        };
    }
};

const GalleryPage page{"Scan", [] { return View(ScanPage{}); }};

} // namespace

} // namespace norvale
