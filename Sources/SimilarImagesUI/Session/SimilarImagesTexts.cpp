/*
 * Makes the texts that the screens and the export show for kinds, levels, photos, groups and
 * removals. The functions keep no state: each builds its text from what it is given, and the
 * longer lines are put together from the shorter ones here. Where several texts could apply, the
 * order of the checks decides which one is shown.
 */
#include "SimilarImagesTexts.h"

#include <Files/Path.h>
#include <Text/Bytes.h>
#include <Text/Compare.h>
#include <Text/Dates.h>
#include <Text/Localized.h>

#include <fmt/format.h>

namespace norvale {

using mac::localized;

namespace {

// Holds untranslated texts; title() and detail() localize them, and the symbol is used as it is.
struct KindText {
    std::string_view title, detail, symbol;
};

KindText textOf(SimilarGroupKind kind) {
    switch (kind) {
    case SimilarGroupKind::samePhoto:
        return {"Same Photo", "The same photo saved in another format or size, such as HEIC and JPEG",
                "photo.on.rectangle"};
    case SimilarGroupKind::similarShots:
        return {"Similar Shots", "Different photos that look alike, such as several shots of the same moment",
                "photo.stack"};
    // Leaves the switch for the return below, so that the function has a result for every value.
    case SimilarGroupKind::documents: break;
    }
    return {"Documents", "Pages, receipts and screenshots. They can look alike and still say different things",
            "doc.text.image"};
}

} // namespace

std::string SimilarImagesTexts::title(SimilarGroupKind kind) { return localized(textOf(kind).title); }
std::string SimilarImagesTexts::detail(SimilarGroupKind kind) { return localized(textOf(kind).detail); }
std::string_view SimilarImagesTexts::symbol(SimilarGroupKind kind) { return textOf(kind).symbol; }

std::string SimilarImagesTexts::title(SimilarityLevel level) {
    switch (level) {
    case SimilarityLevel::almostIdentical: return localized("Almost Identical");
    case SimilarityLevel::verySimilar: return localized("Very Similar");
    case SimilarityLevel::somewhatSimilar: return localized("Somewhat Similar");
    case SimilarityLevel::looselySimilar: break;
    }
    return localized("Loosely Similar");
}

std::string SimilarImagesTexts::dimensions(const SimilarImage& image) {
    return fmt::format("{} × {}", image.pixelWidth, image.pixelHeight);
}

// Goes by the extension in the path, not by the file's content, so a file without one has an empty
// type.
std::string SimilarImagesTexts::type(const SimilarImage& image) {
    return mac::uppercased(mac::extension(image.file.path));
}

std::string SimilarImagesTexts::summaryLine(const SimilarImage& image) {
    return fmt::format("{} · {} · {}", dimensions(image), type(image), mac::byteCount(image.file.allocatedSize));
}

std::string SimilarImagesTexts::dateLine(const SimilarImage& image) {
    // Reads the capture date in UTC, as the export does, so the time doesn't shift with the time
    // zone of the Mac. The date of modification is only a substitute and is labelled as such.
    if (image.captureDate) return mac::shortDateAndSeconds(*image.captureDate, mac::TimeZone::utc);
    if (image.file.modificationDate) return localized("Modified %@", mac::shortDate(*image.file.modificationDate));
    return localized("No date");
}

std::vector<std::string> SimilarImagesTexts::notes(const SimilarImage& image) {
    std::vector<std::string> notes;
    if (!image.copies.empty()) notes.push_back(localized("%lld exact copies elsewhere", image.copies.size()));
    // A companion file hides the note about shared space, and so does a lock. The freed bytes are
    // asked for with the copies included, so zero means that even removing them all gains nothing.
    if (image.file.hasCompanion)
        notes.push_back(localized("Has a matching video or RAW file"));
    else if (!image.file.lock && image.freedBytes(true) == 0)
        notes.push_back(localized("Shares its space with another file; removing it frees nothing"));
    return notes;
}

// The lock comes before the companion file, so a photo with both is explained by its lock. An
// empty text means that neither applies.
std::string SimilarImagesTexts::lockReason(const SimilarImageFile& file) {
    if (file.lock && file.lock->isCapCut()) return localized("Part of CapCut's own data. Clear it in CapCut.");
    // Any lock that gets here must have its `appData` set, as it is read without a check.
    if (file.lock) return note(*file.lock->appData);
    if (file.hasCompanion)
        return localized("Has a matching video or RAW file. Remove both in Finder if you don't need them.");
    return {};
}

std::string SimilarImagesTexts::groupLine(const SimilarImageGroup& group, std::size_t checkedCount) {
    // Once something is checked, the count replaces the size that could be gained: four photos
    // with one checked give "4 photos · 1 checked".
    const auto rest = checkedCount > 0 ? localized("%lld checked", checkedCount)
                                       : localized("%@ extra", mac::byteCount(group.reclaimableBytes()));
    return localized("%lld photos", group.images().size()) + " · " + rest;
}

std::string SimilarImagesTexts::marked(std::size_t count, std::int64_t freedBytes) {
    // With nothing checked the line becomes a hint, and the freed bytes are ignored.
    if (count == 0) return localized("Check the photos to move to the Trash");
    return localized("%lld photos checked · frees %@", count, mac::byteCount(freedBytes));
}

std::string SimilarImagesTexts::removalTitle(std::size_t photos, std::size_t copies) {
    // Each count is localized as a phrase of its own and then set into the question, so photos and
    // copies are worded independently.
    const auto photosText = localized("%lld photos", photos);
    if (copies == 0) return localized("Move %@ to the Trash?", photosText);
    return localized("Move %@ and %@ to the Trash?", photosText, localized("%lld exact copies", copies));
}

std::string SimilarImagesTexts::nothingFound(std::size_t imageCount, bool hasLooserGroups) {
    // Looser groups come first because moving the slider would show them at once; the count of
    // compared photos is for when no level to the right has any.
    if (hasLooserGroups)
        return localized("Move the Similarity slider to the right to see photos that look less alike.");
    // The limit is read from a finder with its defaults, which the search leaves as they are, so
    // the text follows the real limit.
    return localized("%lld photos compared. Photos smaller than %@ are skipped.", imageCount,
                     mac::byteCount(SimilarImageFinder().minimumSize));
}

} // namespace norvale
