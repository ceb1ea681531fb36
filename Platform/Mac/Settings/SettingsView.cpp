/*
 * Shows the list of pages beside the one that is open. The open page's address is the only state:
 * the list is bound to it, and the body looks the page up by it and calls its content function.
 */
#include "SettingsView.h"

#include "Panes.h"

#include <Views/List.h>
#include <Views/Views.h>

namespace mac::settings {
namespace {

constexpr double sideWidth = 228;

struct PaneRow {
    // May be a reference because the table of pages lasts as long as the program.
    const SettingsPane& pane;

    View body(Context&) const {
        View tile = Symbol(std::string(pane.symbol))
                        .font(Font::system(12, Weight::semibold))
                        .foreground(Color::white)
                        .frame(20, 20)
                        .background(RoundedRectangle(5).fill(pane.color));
        return HStack{{.spacing = 8}, tile, Text(std::string(pane.title)).lineLimit(1), Spacer(0)}.padding(
            {.vertical = 2});
    }
};

View heading(std::string_view text) {
    return Text(std::string(text)).font(Font::system(11, Weight::semibold)).foreground(Color::secondary);
}

} // namespace

View SettingsView::body(Context& context) const {
    // Going through paneAt turns whatever was asked for into an address that a row has: "" becomes
    // that of the login items, so a row is selected from the start.
    const auto shown = context.state(std::string(paneAt(address).address));
    List<std::string> list{Binding<std::string>(shown)};
    std::string_view group;
    for (const SettingsPane& pane : panes()) {
        if (pane.group != group)
            list = std::move(list).header(heading(pane.group).padding({.top = group.empty() ? 0.0 : 12.0}));
        group = pane.group;
        list = std::move(list).row(std::string(pane.address), PaneRow{pane}, std::string(pane.title));
    }
    View page = paneAt(*shown).content().frame({.maxWidth = infinity, .alignment = Alignment::leading}).padding(20);
    View side = View(list).padding({.vertical = 8}).background(Color::primary.opacity(0.03));
    // Equal minimum and maximum keep the side at one width. The id sets pages of the same kind
    // apart, such as Siri and Wallpaper, which are both a SwitchList.
    return SplitView({}, {{.content = side, .minimum = sideWidth, .maximum = sideWidth},
                          {.content = ScrollArea(page).id(*shown), .minimum = 320}});
}

} // namespace mac::settings
