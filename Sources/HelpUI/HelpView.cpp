/*
 * Draws the help window from a HelpModel: the list of topics on the left and the page of the
 * selected one on the right, or a single message when there are no topics. Clicks and arrow keys
 * only call select and selectNeighbour on the model, and each body reads the selection back from
 * there. The views hold references to the model and its document, so the model must outlive them.
 */
#include "HelpView.h"

#include <CommonUI/AppBackdrop.h>
#include <CommonUI/GlassTile.h>
#include <CommonUI/ModuleCard.h>
#include <CommonUI/PillButtons.h>
#include <CommonUI/ThemeFont.h>
#include <Desktop/Window.h>
#include <Text/Localized.h>
#include <Views/KeptInSight.h>
#include <Views/KeyboardArea.h>

namespace norvale {

namespace {

constexpr double margin = 16;        ///< around both columns, and between them
constexpr double inset = margin + 4; ///< of what a column shows, from the edges of where it scrolls

/// A column that scrolls in the margin around it, too: there the bar has its place, and shadows aren't cut off.
View column(const View& content, bool showsBar) {
    // The inner padding of 20 and the outer one of -16 leave the content 4 inside the column's
    // edges, while the scroll area reaches 16 beyond them.
    return ScrollArea({.showsBar = showsBar}, content.padding(inset)).padding(-margin);
}

struct TopicRow {
    const HelpTopic& topic;
    HelpTopicStyle style;
    bool isSelected;
    std::function<void()> action;

    View body(Context&) const {
        View title = Text(topic.title)
                         .font(ThemeFont::bodyEmphasized)
                         .foreground(Theme::textPrimary.opacity(isSelected ? 1 : 0.8))
                         .lineLimit(2);
        View label = HStack{
            {.spacing = 10},
            ModuleIconTile{style.symbol, 26, style.palette, isSelected},
            title,
            Spacer(0),
        };
        // The padding before KeptInSight widens the area that is kept in sight by 20 on each side;
        // the negative one after it takes the space back, so the distance between rows doesn't
        // change.
        return View(Button(label.padding({.horizontal = 10, .vertical = 7}), action))
            .buttonStyle(GlassTileButtonStyle{isSelected, 12})
            .fixedSize(false, true)
            .accessibilityLabel(topic.title)
            .accessibilitySelected(isSelected)
            .padding(inset) // stays in sight, too
            .modifier(KeptInSight{isSelected})
            .padding(-inset);
    }
};

struct HelpTopicList {
    HelpModel& model;

    View body(Context&) const {
        // Captures the model and not `this`, so the closures depend on the life of the model and
        // not on that of this view value.
        auto rows = [&shown = model](const std::function<void()>& takeKeyboard) {
            auto row = [&](const HelpTopic& topic) {
                // Holds a copy of the id, not a reference to the topic. Taking the keyboard after
                // the click lets the arrow keys go on from the clicked topic.
                auto select = [&shown, id = topic.id, takeKeyboard] {
                    shown.select(id);
                    takeKeyboard();
                };
                // Compares addresses, which works only while `topic` refers to the element in
                // document.topics itself and not to a copy.
                return TopicRow{topic, shown.style(&topic), &topic == shown.selectedTopic(), select};
            };
            return VStack{{.spacing = 6}, ForEach(shown.document.topics, &HelpTopic::id, row)};
        };
        auto moveSelection = [&shown = model](const KeyEvent& event) {
            if (event.chord != Key::up && event.chord != Key::down) return false;
            shown.selectNeighbour(event.chord == Key::up ? -1 : 1);
            // True also at the first and last topic, where the selection doesn't move, so the key
            // still counts as handled.
            return true;
        };
        // Inside, as the scroll area takes the arrow keys too.
        return column(View(KeyboardArea(rows)).onKey(moveSelection), false);
    }
};

struct HelpBlocks {
    const std::vector<HelpBlock>& blocks;
    /// The document's introduction, which is quieter.
    bool isLead = false;

    View body(Context&) const {
        std::vector<View> rows;
        for (auto& block : blocks) {
            bool isBullet = block.kind == HelpBlock::Kind::bullet;
            // In the introduction only paragraphs take the quieter colour; bullets keep the
            // primary one.
            View text = Text::markdown(block.text)
                            .font(ThemeFont::headline)
                            .lineSpacing(2)
                            .foreground(isLead && !isBullet ? Theme::textSecondary : Theme::textPrimary)
                            .fixedSize(false, true)
                            .textSelectable();
            View sign = Text("•").font(ThemeFont::headline).foreground(Theme::textSecondary);
            // Aligned at the first baseline, the sign stays beside the first line of a bullet that
            // wraps.
            rows.push_back(isBullet ? HStack{{VerticalAlignment::firstTextBaseline, 8}, sign, text} : text);
        }
        return VStack({HorizontalAlignment::leading, 9}, std::move(rows));
    }
};

struct HelpTopicPage {
    HelpModel& model;
    const HelpTopic& topic;

    View body(Context&) const {
        auto style = model.style(&topic);
        View header = HStack{
            {.spacing = 12},
            ModuleIconTile{style.symbol, 40, style.palette, true},
            Text(topic.title).font(ThemeFont::title).foreground(Theme::textPrimary),
        };
        // The introduction belongs to no topic and is shown only above the first one. front()
        // needs a topic to exist, which holds because HelpView makes this page only for a selected
        // topic.
        bool isFirst = &topic == &model.document.topics.front();
        View more = Button(localized("More Help…"), [&shown = model] { shown.openMoreHelp(); });
        View page = VStack{
            {HorizontalAlignment::leading, 14},
            header,
            when(isFirst, [&] { return HelpBlocks{model.document.intro, true}; }),
            HelpBlocks{topic.blocks},
            more.buttonStyle(PillButtonStyle{})
                .help(localized("Opens this topic with more details on the Norvale website"))
                .padding({.top = 4}),
        };
        // Fills the width of the column, so the card is as wide for a short topic as for a long
        // one.
        View card = page.frame({.maxWidth = infinity, .alignment = Alignment::leading}).modifier(ModuleCard{});
        // Every topic opens at its top.
        return column(card, true).id(topic.id);
    }
};

} // namespace

View HelpView::body(Context& context) const {
    auto* topic = model.selectedTopic();
    // style() accepts null and then returns the default style, so the window has its colours even
    // without a topic.
    ModulePalette palette = model.style(topic).palette;
    View content = Text(localized("Help could not be loaded.")).font(ThemeFont::body).foreground(Theme::textSecondary);
    if (topic)
        content =
            HStack{
                {VerticalAlignment::top, margin},
                View(HelpTopicList{model}).frame({.width = 220}),
                HelpTopicPage{model, *topic},
            }
                .padding(margin);
    // The title bar is transparent and the content lies under it, hence the padding at the top.
    // The backdrop is added after the padding and so covers that strip, too.
    return content.padding({.top = context[env::titleBarHeight]})
        .modifier(ModuleScreen{palette})
        .background(AppBackdrop{palette});
}

} // namespace norvale
