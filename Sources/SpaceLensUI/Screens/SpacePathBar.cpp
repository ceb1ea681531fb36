#include "SpacePathBar.h"

#include "SpaceLensTexts.h"

#include <CommonUI/BareButtonStyle.h>
#include <CommonUI/Theme.h>
#include <Text/Localized.h>

namespace norvale {

namespace {

View step(const std::string& symbol, const std::string& title, bool isEnabled, std::function<void()> action) {
    return Button(Symbol(symbol).font(Font::system(13, Weight::medium)).frame(22, 22), std::move(action))
        .buttonStyle(BareButtonStyle{})
        .foreground(isEnabled ? Theme::textPrimary : Theme::textMuted)
        .disabled(!isEnabled)
        .accessibilityLabel(title)
        .help(title);
}

View crumb(SpaceLensSession& session, DiskTree::Directory directory) {
    const bool isOpen = directory == session.folder();
    return Button(Text(session.folderName(directory))
                      .font(Font::system(13, isOpen ? Weight::semibold : Weight::regular))
                      .foreground(isOpen ? Theme::textPrimary : Theme::textSecondary)
                      .lineLimit(1),
                  [&session, directory] { session.open(directory); })
        .buttonStyle(BareButtonStyle{});
}

View path(SpaceLensSession& session) {
    std::vector<View> views;
    for (auto directory : SpaceNavigation::pathFromRoot(session.folder(), session.map()->tree())) {
        if (!views.empty())
            views.push_back(Symbol("chevron.compact.right")
                                .font(Font::system(11))
                                .foreground(Theme::textMuted)
                                .frame({.width = 12}));
        views.push_back(crumb(session, directory));
    }
    return HStack({.spacing = 2}, views);
}

} // namespace

View SpacePathBar::body(Context&) const {
    if (!session.map()) return {};
    auto& shared = session;
    const SpaceNavigation& way = session.navigation();
    return HStack{
        {.spacing = 6},
        step("chevron.left", localized("Back"), way.canGoBack(), [&shared] { shared.goBack(); }),
        step("chevron.right", localized("Forward"), way.canGoForward(), [&shared] { shared.goForward(); }),
        step("arrow.up", localized("Enclosing Folder"), session.canGoUp(), [&shared] { shared.goUp(); }),
        ScrollArea({.axis = Axis::horizontal, .showsBar = false, .showsEnd = true}, path(session))
            .frame({.maxWidth = infinity, .maxHeight = 22}),
        Text(SpaceLensTexts::totals(session.map()->tree(), session.folder()))
            .monospacedDigits()
            .foreground(Theme::textSecondary)
            .fixedSize(),
    }
        .padding({.horizontal = 16, .vertical = 8});
}

} // namespace norvale
