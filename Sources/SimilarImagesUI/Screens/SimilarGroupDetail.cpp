/*
 * Lays out the photos of the selected group as a scrolling grid of cards under a header with their
 * count and two check buttons, or shows a hint when no group is selected. The grid sits in a
 * keyboard area whose take function travels down to the cards, so that a click on a card can bring
 * the arrow keys here. Checking, selecting and Quick Look all go through the session, which is
 * held by reference and so must outlive these views.
 */
#include "SimilarGroupDetail.h"

#include "SimilarImageCard.h"

#include <CommonUI/ModuleCard.h>
#include <CommonUI/PillButtons.h>
#include <CommonUI/Theme.h>
#include <Text/Localized.h>
#include <Views/FirstThatFits.h>
#include <Views/KeyboardArea.h>

namespace norvale {

namespace {

using Group = std::shared_ptr<const SimilarImageGroup>;

View header(SimilarImagesSession& session, const Group& group) {
    const View count =
        Text(localized("%lld photos", group->images().size())).foreground(Theme::textSecondary).lineLimit(1);
    // The actions copy the shared pointer, so a click acts on the group that was drawn, even if
    // the session has selected another one since.
    const View buttons = HStack{
        {.spacing = 8},
        Button(localized("Uncheck"), [&session, group] { session.unmarkAll({group}); })
            .disabled(session.markedCount(*group) == 0),
        Button(localized("Check All But Best"), [&session, group] { session.selectAllButBest({group}); })
            .disabled(group->allButBest().empty())
            .help(localized("Keeps the photo marked Best in this group and checks the others")),
    };
    // Both layouts hold the same count and buttons: side by side first, then stacked for a narrow
    // pane.
    return FirstThatFits({HStack{{.spacing = 8}, count, Spacer(), buttons},
                          VStack{{.alignment = HorizontalAlignment::leading, .spacing = 8}, count, buttons}})
        .buttonStyle(PillButtonStyle{})
        .frame({.maxWidth = infinity, .alignment = Alignment::leading})
        .padding({.horizontal = 16, .top = 16});
}

View photos(SimilarImagesSession& session, const Group& group, const std::function<void()>& takeKeyboard) {
    std::vector<View> cards;
    for (const auto& image : group->images())
        cards.push_back(View(SimilarImageCard{session, group, image, takeKeyboard}).id(image->id()));
    return ScrollArea(VStack{
        {.spacing = 0},
        header(session, group),
        View(ModuleCardGrid{260, 520, Children(std::move(cards))}).padding(16),
    });
}

// Returns true only for the three keys it handles. Left moves the selection by -1, right by 1.
bool handleKey(SimilarImagesSession& session, const KeyEvent& event) {
    switch (event.chord.key) {
    case Key::space: session.toggleQuickLook(); return true;
    case Key::left: session.moveImageSelection(-1); return true;
    case Key::right: session.moveImageSelection(1); return true;
    default: return false;
    }
}

} // namespace

View SimilarGroupDetail::body(Context&) const {
    auto& shared = session;
    const Group group = session.selectedGroup;
    if (!group)
        return Text(localized("Select a group to compare its photos"))
            .foreground(Theme::textSecondary)
            .frame({.maxWidth = infinity, .maxHeight = infinity});
    return KeyboardArea([&shared, group](auto take) { return photos(shared, group, take); })
        .onKey([&shared](const KeyEvent& event) { return handleKey(shared, event); })
        .id(group->id());
}

} // namespace norvale
