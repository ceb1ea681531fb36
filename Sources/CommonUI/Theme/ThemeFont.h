/*
 * Font constants from 52 points down to 11, all built from the system font; the display and title
 * sizes are rounded, and the text sizes keep the default design except for the monospaced one.
 */
#pragma once

#include "Views.h"

/// The app's own type sizes; screens use the platform's text styles (`Font::title3`) beside them.
namespace norvale::ThemeFont {

inline constexpr Font display = Font::system(52, Weight::heavy, FontDesign::rounded);
inline constexpr Font largeTitle = Font::system(34, Weight::heavy, FontDesign::rounded);
inline constexpr Font title = Font::system(26, Weight::bold, FontDesign::rounded);
inline constexpr Font title2 = Font::system(22, Weight::bold, FontDesign::rounded);
// As large as title2, but heavy instead of bold.
inline constexpr Font orbTitle = Font::system(22, Weight::heavy, FontDesign::rounded);
// Without a weight here, the default of Font::system applies, as in body and caption.
inline constexpr Font headline = Font::system(15);
inline constexpr Font body = Font::system(13);
inline constexpr Font bodyEmphasized = Font::system(13, Weight::semibold);
inline constexpr Font caption = Font::system(12);
inline constexpr Font smallLabel = Font::system(11, Weight::medium);
inline constexpr Font mono = Font::system(11, Weight::regular, FontDesign::monospaced);

} // namespace norvale::ThemeFont
