#include "SpaceOutlineCells.h"

#include "SpaceLensTexts.h"

#include <CommonUI/ByteText.h>
#include <CommonUI/ModulePalette.h>
#include <CommonUI/Theme.h>
#include <Text/Localized.h>
#include <Views/FileIcons.h>
#include <Views/GeometryReader.h>

namespace norvale {

namespace {

constexpr double barHeight = 6;

/// A rounded bar that is filled from the left.
struct ShareBar {
    double share;
    Color color;

    View body(Context&) const {
        return GeometryReader([bar = *this](Size size) {
                   const double length = std::clamp(bar.share, 0.0, 1.0) * size.width;
                   View filled = when(bar.share > 0, [&] {
                       return Capsule().fill(bar.color).frame({.width = std::max(barHeight, length)});
                   });
                   return ZStack(Alignment::leading, {Capsule().fill(Theme::textMuted.opacity(0.25)), filled});
               })
            .frame({.height = barHeight});
    }
};

View locked(SpaceLensLock lock) {
    return Symbol("lock.fill")
        .font(Font::system(10))
        .foreground(Theme::textMuted)
        .accessibilityLabel(localized("Locked"))
        .help(message(lock));
}

} // namespace

View SpaceOutlineCells::mark(SpaceLensSession& session, const SpaceRow& row) {
    const auto item = row.selection();
    if (!item) return {};
    const bool isIncluded = session.isMarked(*item) && !session.marks().contains(*item);
    if (!isIncluded)
        if (const auto lock = session.map()->lock(*item)) return locked(*lock);
    const Binding<bool> isOn([&session, chosen = *item] { return session.isMarked(chosen); },
                             [&session, chosen = *item](bool on) { session.setMarked(chosen, on); });
    return View(Toggle("", isOn))
        .disabled(isIncluded)
        .accessibilityLabel(localized("Check"))
        .help(isIncluded ? localized("Included: the whole enclosing folder is checked.")
                         : localized("Move to the Trash"));
}

View SpaceOutlineCells::icon(const SpaceSelection& item, const DiskTree& tree) { return fileIcon(item.path(tree)); }

View SpaceOutlineCells::name(const SpaceLensSession& session, const SpaceRow& row) {
    const SpaceMap& map = *session.map();
    const auto item = row.selection();
    const auto symbol = row.kind == SpaceRow::Kind::smaller ? "ellipsis.circle" : "questionmark.folder";
    const std::string status = SpaceLensTexts::status(row, map.tree());
    View shown = HStack{
        {.spacing = 6},
        (item ? icon(*item, map.tree()) : Symbol(symbol).foreground(Theme::textSecondary)).frame(16, 16),
        Text(SpaceLensTexts::name(row, map)).lineLimit(1).truncation(Truncation::middle).layoutPriority(1),
        when(!status.empty(),
             [&] { return Text(status).font(Font::caption).foreground(Theme::textSecondary).lineLimit(1); }),
    };
    const std::string help = SpaceLensTexts::help(row, map.tree());
    return help.empty() ? shown : shown.help(help);
}

View SpaceOutlineCells::size(const SpaceLensSession& session, const SpaceRow& row) {
    const SpaceMap& map = *session.map();
    const auto bytes = map.bytes(row), total = map.folder(row.parent).total;
    const bool isDimmed = row.kind == SpaceRow::Kind::unscanned;
    return HStack{
        {.spacing = 8},
        ShareBar{total < 1 ? 0 : static_cast<double>(bytes) / static_cast<double>(total),
                 isDimmed ? Theme::textMuted : ModulePalette::spaceLens.end},
        Text(ByteText::string(bytes))
            .monospacedDigits()
            .lineLimit(1)
            .frame({.width = 72, .alignment = Alignment::trailing}),
    };
}

View SpaceOutlineCells::files(const SpaceLensSession& session, const SpaceRow& row) {
    return Text(SpaceLensTexts::files(row, *session.map()))
        .monospacedDigits()
        .foreground(Theme::textSecondary)
        .lineLimit(1);
}

} // namespace norvale
