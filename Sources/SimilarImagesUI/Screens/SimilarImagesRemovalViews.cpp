/*
 * Covers the way from checked photos to the Trash: a bar that sums up what is checked, and a
 * question that shows those photos before anything is moved. Both read the same marked value of
 * the session, so their numbers agree. The question also offers to take exact copies along, and
 * that choice changes its title and the paths in the help of each cell. Nothing is removed here;
 * the confirm button hands over to the session.
 */
#include "SimilarImagesRemovalViews.h"

#include "SimilarImagesTexts.h"
#include "SimilarThumbnail.h"

#include <CommonUI/ModuleCheckboxToggleStyle.h>
#include <CommonUI/RemovalBar.h>
#include <CommonUI/RemovalConfirmation.h>
#include <CommonUI/Theme.h>
#include <Files/Path.h>
#include <Text/Localized.h>

#include <algorithm>
#include <cmath>

namespace norvale {

View SimilarImagesRemovalBar::body(Context&) const {
    auto& shared = session;
    const auto& marked = *session.marked;
    const bool isAnyMarked = !marked.images.empty();
    // The groups are read again at the click, so the button acts on those that count at that
    // moment, not on those of the last drawing.
    const View selectAllButBest =
        Button(localized("Select All But Best"),
               [&shared] { shared.selectAllButBest(shared.groupsForSelectAllButBest); })
            .fixedSize()
            .disabled(session.groupsForSelectAllButBest->empty())
            .help(localized("In every group shown, keeps the photo marked Best and checks the others. Documents are "
                            "checked only when you open the Documents section."));
    // With nothing checked, uncheckAll is an empty function, so code that calls it has to test it
    // first. Unchecking covers all groups of the session, not the list that Select All But Best
    // uses.
    return RemovalBar{.removal = shared.removal,
                      .summary = SimilarImagesTexts::marked(marked.images.size(), marked.freedBytes),
                      .uncheckAll =
                          isAnyMarked ? [&shared] { shared.unmarkAll(shared.groups()); } : std::function<void()>(),
                      .choices = {selectAllButBest},
                      .historyHelp = localized("Put back photos you moved to the Trash"),
                      .showsHistory = shared.isHistoryPresented};
}

namespace {

// The cell and the height of the grid both use cellHeight, so they can't drift apart. Of its 94
// points, 76 go to the picture and 2 to the gap, which leaves 16 for the name.
constexpr double sheetMargin = 20, cellHeight = 94;

View cell(SimilarImagesSession& session, const std::shared_ptr<const SimilarImage>& image) {
    // One path per line, with a break before every path but the first. The list follows the choice
    // about copies, so the help names the files that would go.
    std::string paths;
    for (const SimilarImageFile& file : image->removableFiles(session.removesCopies))
        paths += (paths.empty() ? "" : "\n") + file.path;
    return VStack{
        {.spacing = 2},
        View(SimilarThumbnail{session.thumbnails, image, 240, true}).frame({.height = 76}).cornerRadius(4),
        Text(mac::lastComponent(image->id()))
            .font(Font::caption)
            .foreground(Theme::textSecondary)
            .lineLimit(1)
            .truncation(Truncation::middle),
    }
        .frame({.height = cellHeight})
        .help(paths)
        .id(image->id());
}

/// There may be thousands, so a cell is described only once it is in view.
struct ConfirmCell {
    SimilarImagesSession& session;
    // Shared, so the photo stays alive for a cell that is described later.
    std::shared_ptr<const SimilarImage> image;
    View body(Context&) const { return cell(session, image); }
};

/// As high as its rows, up to a limit beyond which it scrolls: the sheet fits into a window of 540 points. The bar
/// stands in the margin of the sheet.
View photoGrid(SimilarImagesSession& session) {
    constexpr AdaptiveGridOptions options{.minimumColumnWidth = 100};
    constexpr double mostHeight = 256, barWidth = 14;
    std::vector<View> cells;
    for (const auto& image : session.marked->images)
        cells.push_back(ConfirmCell{session, image});
    // The columns are worked out for the width inside the margins, 600 - 2 * 20 = 560, because the
    // height must be known before the grid is laid out. The options must be those given to the
    // grid below, or the rows would be counted wrongly.
    const AdaptiveColumns columns(options, SimilarImagesRemovalQuestion::sheetWidth - 2 * sheetMargin);
    // Divides as double and rounds up, so a partly filled last row counts: seven photos in five
    // columns are 1.4, so two rows.
    const double rows = std::ceil(double(cells.size()) / columns.count);
    // Spacing lies only between rows, so one is taken off again: two rows are 2 * 94 plus one
    // spacing. Above 256 points the grid scrolls.
    const double height = std::min(mostHeight, rows * (cellHeight + options.spacing) - options.spacing);
    // The two paddings cancel out: the area reaches 14 points into the margin for the bar, and the
    // cells keep their 560 points.
    return ScrollArea(AdaptiveGrid(options, Children(std::move(cells))).padding({.trailing = barWidth}))
        .padding({.trailing = -barWidth})
        .frame({.height = height});
}

View warning() {
    return View(Label(localized("These photos look like the ones you keep but are not the same. Once you empty the "
                                "Trash, they are gone."),
                      "exclamationmark.triangle"))
        .fixedSize(false, true);
}

} // namespace

View SimilarImagesRemovalQuestion::body(Context&) const {
    auto& shared = session;
    const auto& [images, copies, freedBytes] = *session.marked;
    // The choice appears only if there are copies.
    const View takesCopies = when(copies > 0, [&shared, count = copies] {
        return Toggle(localized("Also move %@ of these photos", localized("%lld exact copies", count)),
                      shared.removesCopies)
            .toggleStyle(ModuleCheckboxToggleStyle{})
            .help(localized("If a copy stays, the photo is still on your disk and shows up again the next time you "
                            "search"));
    });
    // The title counts copies only while the choice is on: five photos with two copies pass 5 and
    // 2, or 5 and 0 when it is off.
    return RemovalConfirmation{
        .removal = shared.removal,
        .title = SimilarImagesTexts::removalTitle(images.size(), session.removesCopies ? copies : 0),
        .items = photoGrid(shared),
        .totalTitle = localized("Space to free"),
        .totalBytes = freedBytes,
        .choice = takesCopies,
        .warning = warning(),
        .note = localized("At least one photo in each group stays where it is. You can put photos back from Recently "
                          "Removed until you empty the Trash."),
        .confirm = [&shared] { shared.confirmRemoval(); },
    };
}

} // namespace norvale
