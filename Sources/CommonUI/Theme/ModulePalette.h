#pragma once

#include "Theme.h"

namespace norvale {

/// The two colours of a section's gradient, and the one for its texts and tints.
struct ModulePalette {
    Color start, end, text;
    bool operator==(const ModulePalette&) const = default;

    /// From the top leading to the bottom trailing corner.
    LinearGradient gradient() const { return {{start, end}, UnitPoint::topLeading, UnitPoint::bottomTrailing}; }

    /// The app itself: first run, help, and the window while no section is shown.
    static const ModulePalette app;
    static const ModulePalette cleanup, uninstaller, largeFiles, duplicates, similarImages, spaceLens, performance,
        maintenance, privacy;
};

inline constexpr ModulePalette ModulePalette::app{Theme::accentStart, Theme::accentEnd, Theme::accent};
inline constexpr ModulePalette ModulePalette::cleanup{Color{0x35E39A}, Color{0x18C7C9}, {0x11784D, 0x35E39A}};
inline constexpr ModulePalette ModulePalette::uninstaller{Color{0xFF4D6D}, Color{0xFF7A59}, {0xD70027, 0xFF4D6D}};
inline constexpr ModulePalette ModulePalette::largeFiles{Color{0xFFD84D}, Color{0xFFB020}, {0x836600, 0xFFD84D}};
inline constexpr ModulePalette ModulePalette::duplicates{Color{0xA07BFF}, Color{0xD46BFF}, {0x743EFF, 0xA07BFF}};
inline constexpr ModulePalette ModulePalette::similarImages{Color{0xFF6EC7}, Color{0xFF5FA0}, {0xCC007D, 0xFF6EC7}};
inline constexpr ModulePalette ModulePalette::spaceLens{Theme::accentStart, Theme::accentEnd, {0x0072A3, 0x4CC9FF}};
inline constexpr ModulePalette ModulePalette::performance{Color{0xFF8A3D}, Color{0xFFB443}, {0xB54800, 0xFF8A3D}};
inline constexpr ModulePalette ModulePalette::maintenance{Color{0xC6F24E}, Color{0x7BE35A}, {0x577308, 0xC6F24E}};
inline constexpr ModulePalette ModulePalette::privacy{Color{0x8C8BFF}, Color{0x6E7BFF}, {0x4F4EFF, 0x8C8BFF}};

} // namespace norvale
