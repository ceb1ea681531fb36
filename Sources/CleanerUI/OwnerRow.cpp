#include "OwnerRow.h"

#include "TriStateCheckbox.h"

#include <CommonUI/ByteText.h>
#include <CommonUI/ModulePaletteStyle.h>
#include <CommonUI/StatusBadge.h>
#include <CommonUI/Theme.h>
#include <CommonUI/ThemeFont.h>
#include <Text/Characters.h>
#include <Text/Compare.h>
#include <Text/Localized.h>

namespace norvale {
namespace {

/// Stands for an app without an icon.
struct InitialTile {
    std::string name;
    double size;

    View body(Context&) const {
        const RoundedRectangle tile(size * 0.25);
        return Text(name.empty() ? "?" : uppercased(firstCharacters(name, 1)))
            .font(Font::system(size * 0.46, Weight::bold, FontDesign::rounded))
            .foreground(Theme::textSecondary)
            .frame(size, size)
            .background(tile.fill(Theme::surface))
            .overlay(tile.strokeBorder(Theme::separator))
            .accessibilityHidden();
    }
};

View checkbox(const ReviewOwner& owner, CleanupSession& session) {
    if (owner.isLocked()) return View(Color::clear).frame(16, 16);
    const auto toggle = [&session, owner] { session.toggleOwner(owner); };
    return View(TriStateCheckbox{session.selection().stateOf(owner.items), toggle})
        .accessibilityLabel(ownerTitle(owner));
}

View name(const ReviewOwner& owner) {
    const std::string title = ownerTitle(owner);
    return VStack{
        {.alignment = HorizontalAlignment::leading, .spacing = 1},
        Text(title).foreground(Theme::textPrimary).lineLimit(2).help(title),
        when(owner.isNotInstalled,
             [] {
                 return Text(localized("Not installed")).font(ThemeFont::smallLabel).foreground(Theme::textSecondary);
             }),
    };
}

View size(const ReviewOwner& owner, const CleanupSession& session, const ModulePalette& palette) {
    const std::int64_t selected = session.selectedBytes(owner.items);
    return VStack{
        {.alignment = HorizontalAlignment::trailing, .spacing = 1},
        Text(selected > 0 ? ByteText::string(selected) : localized("None"))
            .font(ThemeFont::caption)
            .foreground(selected > 0 ? palette.text : Theme::textSecondary),
        Text(localized("of %@", ByteText::string(owner.freedBytes)))
            .font(ThemeFont::smallLabel)
            .foreground(Theme::textSecondary),
    }
        .monospacedDigits()
        .fixedSize();
}

} // namespace

std::string ownerTitle(const ReviewOwner& owner) { return owner.isOther ? localized("Other") : owner.name; }

View OwnerRow::body(Context& context) const {
    const View icon = owner.isLocked() ? Symbol("lock.fill").foreground(Theme::textSecondary).frame(24, 24)
                                       : View(OwnerIcon{owner, 24});
    return HStack{
        {.spacing = 8},
        when(showsBox, [&] { return checkbox(owner, session); }),
        icon,
        name(owner),
        when(owner.isLocked(), [&] { return RiskBadge{owner.lockedGroup->rule.risk}; }),
        Spacer(),
        when(!owner.isLocked(), [&] { return size(owner, session, context[modulePalette]); }),
    }
        .padding({.vertical = 2});
}

View OwnerIcon::body(Context&) const {
    return owner.icon ? fileIcon(*owner.icon).frame(size, size) : View(InitialTile{owner.name, size});
}

View RiskBadge::body(Context&) const {
    using enum CleanupRule::Risk;
    if (risk == caution) return StatusBadge{StatusBadge::Kind::caution, localized("caution")};
    if (risk == critical) return StatusBadge{StatusBadge::Kind::critical, localized("critical")};
    return {};
}

} // namespace norvale
