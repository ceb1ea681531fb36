#pragma once

#include "Views.h"

/// The app's own colours. Those with two values follow the appearance they are drawn in.
namespace norvale::Theme {

// light, dark
inline constexpr Color textPrimary{0x11131A, 0xF3F5FA};
inline constexpr Color textSecondary{0x555C6B, 0xA7AEBF};
inline constexpr Color textMuted{0xA2A8B5, 0x5D6478};
inline constexpr Color background{0xF3F5F9, 0x0E1016};
/// Wells and tracks.
inline constexpr Color backgroundDeep{0xE4E8EF, 0x0A0C11};
inline constexpr Color surface{0xF7F8FB, 0x242836};
inline constexpr Color separator{0xD9DDE6, 0x2E3343};
/// Outlines that carry no meaning of their own.
inline constexpr Color neutral{0x747B8D, 0x767E99};
inline constexpr Color accent{0x0A64D0, 0x5AAEFF};
inline constexpr Color focusRing{0x0A64D0, 0x6CB6FF};
inline constexpr Color success{0x0F7A4F, 0x3DDC84};
inline constexpr Color successFill{0xDFF5E9, 0x12301F};
inline constexpr Color caution{0x8F5400, 0xFFC24B};
inline constexpr Color cautionFill{0xFFF0D1, 0x352A0E};
inline constexpr Color critical{0xC42530, 0xFF6B6B};
inline constexpr Color criticalFill{0xFDE4E5, 0x3A1618};

/// The ink on vivid gradients, the same in both appearances.
inline constexpr Color deepInk{0x0A1020};
inline constexpr Color accentStart{0x4CC9FF};
inline constexpr Color accentEnd{0x1F88FB};

/// The light that catches the edge of glass; stroked inside the edge, one point wide.
inline const LinearGradient glassEdge{{Color::white.opacity(0.32), Color::white.opacity(0.06)}};

} // namespace norvale::Theme

namespace norvale {

/// The colour with this share of white in it.
inline Color lightened(const Color& color, double fraction) { return color.blended(fraction, Color::white); }

} // namespace norvale
