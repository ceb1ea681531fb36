/*
 * Draws one photo of a group as a card with its picture, name, folder, facts and the checkbox for
 * the Trash. The card keeps no state of its own: whether it is dimmed, selected or may be checked
 * is asked of the session each time the body runs. Clicks, the checkbox and most menu entries
 * report back to the session. Their closures run after the body has returned, so they copy the
 * path or the shared pointers they need.
 */
#include "SimilarImageCard.h"

#include "SimilarImagesTexts.h"
#include "SimilarThumbnail.h"

#include <CommonUI/ExportMenu.h>
#include <CommonUI/FileActions.h>
#include <CommonUI/FileCells.h>
#include <CommonUI/ModuleCard.h>
#include <CommonUI/ModuleCheckboxToggleStyle.h>
#include <CommonUI/Theme.h>
#include <Files/Path.h>
#include <Text/Localized.h>

namespace norvale {

namespace {

View bestBadge() {
    return View(Label(localized("Best"), "star.fill"))
        .font(Font::caption.weighing(Weight::semibold))
        .padding({.horizontal = 8, .vertical = 4})
        .background(Capsule().fill(Theme::surface.opacity(0.85))) // legible on any photo
        .padding(8)
        .help(localized("Suggested by resolution, then faces and overall look. Check the photos yourself before you "
                        "decide"));
}

/// The box, or why there is none.
View markToggle(const SimilarImageCard& card) {
    const SimilarImage& image = *card.image;
    // A file that can't be removed gets a lock with the reason and no box, so it can't be checked
    // from its card.
    if (!image.file.isRemovable()) return FileCells::lock(SimilarImagesTexts::lockReason(image.file));
    // The members are captured one by one because card is only a reference, which may no longer be
    // valid when the box is clicked.
    const Binding<bool> isOn([&session = card.session, photo = card.image] { return session.isMarked(*photo); },
                             [&session = card.session, photo = card.image, group = card.group](bool on) {
                                 session.setMarked(*photo, *group, on);
                             });
    // This has to be true for a photo that is already checked too, or its box could not be
    // cleared. The help for a disabled box names one reason only, that a photo must stay, so
    // another reason in canMark would need a text of its own here.
    const bool isAllowed = card.session.canMark(image, *card.group);
    return Toggle(localized("Trash"), isOn)
        .toggleStyle(ModuleCheckboxToggleStyle{})
        .disabled(!isAllowed)
        .help(isAllowed ? localized("Check to move to the Trash") : localized("One photo in each group always stays"))
        .accessibilityLabel(localized("Move %@ to the Trash", mac::lastComponent(image.file.path)))
        .fixedSize();
}

View facts(const SimilarImageCard& card) {
    const SimilarImage& image = *card.image;
    const std::string& path = image.file.path;
    // Without a scan the root is empty. A dash stands in for an empty folder text, so the line
    // doesn't collapse.
    const auto folder = FileActions::folderBreadcrumb(path, card.session.scan() ? card.session.scan()->root : "");
    std::vector<View> lines{
        HStack{{.spacing = 8},
               Text(mac::lastComponent(path)).font(Font::callout.weighing(Weight::medium)).help(path),
               Spacer(),
               markToggle(card)},
        Text(folder.empty() ? "–" : folder).help(mac::parent(path)),
        Text(SimilarImagesTexts::summaryLine(image)).monospacedDigits(),
        Text(SimilarImagesTexts::dateLine(image)).monospacedDigits(),
    };
    // Each note adds a line to the card. Lines are cut in the middle to fit, so the help repeats
    // the note in full.
    for (const std::string& note : SimilarImagesTexts::notes(image))
        lines.push_back(View(Label(note, "info.circle")).help(note));
    return VStack({.alignment = HorizontalAlignment::leading, .spacing = 2}, Children(std::move(lines)))
        .font(Font::callout)
        .foreground(Theme::textSecondary)
        .lineLimit(1)
        .truncation(Truncation::middle);
}

// The export entry passes no ids, unlike the one in the group list, so it isn't limited to this
// photo or its group.
std::vector<MenuItem> menu(SimilarImagesSession& session, const std::string& path) {
    return {{localized("Quick Look"), [&session, path] { session.quickLook(path); }},
            {localized("Show in Finder"), [path] { FileActions::reveal({path}); }},
            {localized("Copy Path"), [path] { FileActions::copyPaths({path}); }},
            MenuItem::separator(),
            exportMenuItems({ExportFormat::xlsx, ExportFormat::csv}, false,
                            [&session](ExportFormat format) { session.exportAs(format); })};
}

} // namespace

View SimilarImageCard::body(Context&) const {
    auto& shared = session;
    const std::string& path = image->id();
    // Compares addresses, not contents: the card must hold the very object that the group holds,
    // as an equal copy would get no badge.
    const bool isBest = &group->bestImage() == image.get();
    // The opacity comes before the overlay, so a checked photo fades while its badge stays
    // readable.
    const View picture = View(SimilarThumbnail{session.thumbnails, image, 1000})
                             .frame({.height = 260, .maxWidth = infinity})
                             .opacity(session.isMarked(*image) ? 0.35 : 1)
                             .overlay(when(isBest, bestBadge), Alignment::topLeading);
    // The keyboard is taken first, whatever the number of clicks. Exactly two clicks open Quick
    // Look, and any other number selects the photo.
    const auto click = [&shared, path, take = takeKeyboard](const PointerEvent& event) {
        take();
        if (event.clicks == 2)
            shared.quickLook(path);
        else
            shared.selectedImageID = path;
    };
    const bool isSelected = session.selectedImageID.get() == path;
    return VStack{{.alignment = HorizontalAlignment::leading, .spacing = 8}, picture, facts(*this)}
        .modifier(ModuleCard{.isSelected = isSelected})
        .onTapAt(click)
        .contextMenu([&shared, path] { return menu(shared, path); })
        .accessibility({.role = Role::group,
                        .label = mac::lastComponent(path) + (isBest ? ", " + localized("Best") : ""),
                        .isSelected = isSelected,
                        .isContainer = true});
}

} // namespace norvale
