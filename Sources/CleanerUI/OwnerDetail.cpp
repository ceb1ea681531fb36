#include "OwnerDetail.h"

#include "LockedGroupView.h"
#include "TriStateCheckbox.h"

#include <CommonUI/ByteText.h>
#include <CommonUI/ExportMenu.h>
#include <CommonUI/FileActions.h>
#include <CommonUI/Theme.h>
#include <CommonUI/ThemeFont.h>
#include <CommonUI/ThemeLine.h>
#include <SafeDelete/HomePaths.h>
#include <Views/List.h>

namespace norvale {
namespace {

std::string subtitle(const ReviewOwner& owner) {
    if (owner.isLocked()) return localized(owner.lockedGroup->rule.summary);
    if (owner.isNotInstalled) return localized("This app isn't installed. Its files were left behind.");
    if (owner.isOther) return localized("Files that don't belong to a known app.");
    return {};
}

View header(const ReviewOwner& owner, const PresetBinding& preset) {
    const std::string explanation = subtitle(owner);
    const View title = HStack{
        {.spacing = 8},
        Text(ownerTitle(owner)).font(Font::system(15, Weight::semibold)).foreground(Theme::textPrimary),
        when(owner.isLocked(), [&] { return RiskBadge{owner.lockedGroup->rule.risk}; }),
    };
    const View texts = VStack{
        {.alignment = HorizontalAlignment::leading, .spacing = 2},
        title,
        when(!explanation.empty(),
             [&] { return Text(explanation).font(ThemeFont::smallLabel).foreground(Theme::textSecondary); }),
    };
    if (owner.isLocked()) return texts.padding(16);

    constexpr double leastWidth = 140;
    const View name = HStack{
        {.spacing = 12},
        OwnerIcon{owner, 32},
        texts.frame(
            {.minWidth = leastWidth, .idealWidth = leastWidth, .maxWidth = infinity, .alignment = Alignment::leading}),
    };
    const View presets = PresetControl{preset, localized("Select")};
    const View wide = HStack{{.spacing = 12}, name, presets};
    const View narrow = VStack{{.alignment = HorizontalAlignment::leading, .spacing = 10}, name, presets};
    return FirstThatFits({wide, narrow}).padding(16);
}

struct SectionHeader {
    std::shared_ptr<const CleanupGroup> group;

    View body(Context&) const {
        const CleanupRule& rule = group->rule;
        const std::string summary = localized(rule.summary);
        return VStack{
            {.alignment = HorizontalAlignment::leading, .spacing = 2},
            HStack{
                {.spacing = 8},
                Text(localized(rule.title)).font(ThemeFont::caption).foreground(Theme::textPrimary),
                RiskBadge{rule.risk},
            },
            Text(summary).font(ThemeFont::smallLabel).foreground(Theme::textSecondary).lineLimit(1).help(summary),
        }
            .padding({.vertical = 4});
    }
};

struct ItemRow {
    ItemNumber number;
    CleanupSession& session;

    View body(Context&) const {
        const CleanupItem& item = session.findings()->item(number);
        const std::string name = displayName(item), path = displayPath(item.path, session.access.homeDirectory);
        const ItemList self = itemList({number});
        const View checkbox =
            TriStateCheckbox{session.selection().stateOf(self), [&session = session, self] { session.toggle(self); }};
        return HStack{
            {.spacing = 12},
            checkbox.accessibilityLabel(name),
            VStack{
                {.alignment = HorizontalAlignment::leading, .spacing = 2},
                Text(name).font(ThemeFont::body).foreground(Theme::textPrimary).lineLimit(1),
                Text(path).font(ThemeFont::mono).foreground(Theme::textSecondary).lineLimit(1).help(path),
            },
            Spacer(),
            Text(ByteText::string(item.freedBytes))
                .font(ThemeFont::bodyEmphasized)
                .monospacedDigits()
                .foreground(Theme::textPrimary)
                .fixedSize(),
        }
            .frame({.minHeight = 36});
    }
};

View itemsBySection(const ReviewOwner& owner, CleanupSession& session) {
    auto list = List<ItemNumber>().accessibilityLabel(localized("Items"));
    for (const ReviewSection& section : owner.sections) {
        list = std::move(list)
                   .header(SectionHeader{section.group})
                   .rows(session.reviewSortByName ? section.itemsByName : section.items, std::identity(),
                         [&session](ItemNumber number) { return ItemRow{number, session}; });
    }
    const auto menu = [&session](const std::set<ItemNumber>& clicked) -> std::vector<MenuItem> {
        if (clicked.empty()) return {};
        const std::string path = session.findings()->item(*clicked.begin()).path;
        return {{localized("Show in Finder"), [path] { FileActions::reveal({path}); }},
                MenuItem::separator(),
                exportMenuItems({ExportFormat::csv, ExportFormat::rtf}, false,
                                [&session](ExportFormat format) { session.exportReview(format); })};
    };
    return std::move(list).actions({.contextMenu = menu});
}

} // namespace

View OwnerDetail::body(Context&) const {
    return VStack{
        {.alignment = HorizontalAlignment::leading, .spacing = 0},
        header(owner, preset),
        ThemeLine{},
        owner.isLocked() ? View(LockedGroupView{owner.lockedGroup->status, session}) : itemsBySection(owner, session),
    };
}

} // namespace norvale
