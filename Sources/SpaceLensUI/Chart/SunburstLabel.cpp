/*
 * Makes the text about the hovered arc or, without one, about the open folder. Both views get
 * their lines from linesOf() and differ in what they show: the label stacks everything within its
 * width, while the caption puts title and figures in one row and leaves out the notes. Both need a
 * session that has a map.
 */
#include "SunburstLabel.h"

#include "SpaceLensTexts.h"

#include <CommonUI/ByteText.h>
#include <CommonUI/Theme.h>
#include <Files/Attributes.h>
#include <Text/Dates.h>
#include <Text/Localized.h>

namespace norvale {

namespace {

/// One line, in a smaller size if need be.
View fitting(const std::string& text, const Font& font) {
    return Text(text).font(font.monospacedDigits()).lineLimit(1).minimumScale(0.7);
}

struct Lines {
    std::string title, figures;
    std::vector<std::string> notes = {};
};

// The share is that of the full turn, which includes unscanned space if the layout was given some.
// The date comes from the file's status and not from the tree, so it is left out when there is no
// status to be had.
Lines itemLines(const SunburstSegment& segment, const SpaceSelection& item, const SunburstLayout& layout,
                const DiskTree& tree) {
    Lines lines{tree.itemName(item.item), SpaceLensTexts::share(segment.size, layout.total)};
    if (auto* folder = item.directory())
        lines.notes.push_back(SpaceLensTexts::fileCount(tree.directoryTotals(*folder).fileCount));
    if (auto status = mac::fileStatus(item.path(tree)))
        lines.notes.push_back(localized("Modified") + " " + mac::shortDate(status->modified));
    return lines;
}

Lines linesOf(const SunburstSegment& segment, const SunburstLayout& layout, const DiskTree& tree) {
    if (auto* item = segment.item()) return itemLines(segment, *item, layout, tree);
    if (auto* others = std::get_if<OtherItems>(&segment.content))
        return {SpaceLensTexts::smallerItems(others->count), ByteText::string(segment.size)};
    // Unscanned space is the only kind of content left here.
    return {SpaceLensTexts::systemAndUnreadable(), ByteText::string(segment.size), {localized("Not in the list")}};
}

Lines linesOf(const SpaceLensSession& session, std::optional<std::size_t> hovered) {
    const SpaceMap& map = *session.map();
    const auto folder = session.folder();
    const SunburstLayout& layout = map.chart(folder);
    // A number past the end of the current arcs falls back to the folder, just like no number at
    // all.
    if (hovered && *hovered < layout.segments.size()) return linesOf(layout.segments[*hovered], layout, map.tree());
    return {session.folderName(folder),
            ByteText::string(layout.total),
            {SpaceLensTexts::fileCount(map.tree().directoryTotals(folder).fileCount)}};
}

} // namespace

View SunburstLabel::body(Context&) const {
    const Lines lines = linesOf(session, hovered);
    std::vector<View> views{Text(lines.title).font(Font::headline).lineLimit(2), fitting(lines.figures, Font::body)};
    for (const std::string& note : lines.notes)
        views.push_back(fitting(note, Font::caption).foreground(Theme::textSecondary));
    return VStack({.spacing = 3}, views)
        .multilineAlignment(HorizontalAlignment::center)
        .foreground(Theme::textPrimary)
        .frame({.width = width});
}

View SunburstCaption::body(Context&) const {
    const Lines lines = linesOf(session, hovered);
    return HStack{
        {.spacing = 6},
        Text(lines.title).font(Font::headline).lineLimit(1).truncation(Truncation::middle),
        Text(lines.figures).monospacedDigits().foreground(Theme::textSecondary).fixedSize(),
    }
        .foreground(Theme::textPrimary);
}

} // namespace norvale
