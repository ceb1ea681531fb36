/*
 * Shows a photo's thumbnail in the room the view gets, over a plain background until it arrives.
 * The view's task loads the picture and puts it into the state, which the body reads when it
 * draws.
 */
#include "SimilarThumbnail.h"

#include <CommonUI/Theme.h>
#include <Text/Localized.h>

namespace norvale {

namespace {

struct Loaded {
    Picture picture;
    // Tells a failed read from one still under way, as both have no picture.
    bool isMissing = false;
    bool operator==(const Loaded&) const = default;
};

View missing() {
    return Symbol("photo.badge.exclamationmark")
        .foreground(Theme::textSecondary)
        .help(localized("This photo changed or could not be read"));
}

} // namespace

View SimilarThumbnail::body(Context& context) const {
    const auto loaded = context.state(Loaded());
    const auto load = [loaded, thumbnails = &loader, photo = image, longest = pixels]() -> Task<> {
        auto picture = co_await thumbnails->thumbnail(photo->file, longest, true);
        // A cancelled load must not overwrite the state that a newer one fills.
        if (isCancelled()) co_return;
        const bool isMissing = picture.isNothing();
        loaded.set({std::move(picture), isMissing});
    };
    const Image picture(loaded->picture);
    const View shown = loaded->picture ? (fills ? picture.scaledToFill() : picture.scaledToFit())
                                       : View(Theme::backgroundDeep).overlay(when(loaded->isMissing, missing));
    return View(Color::clear).overlay(shown).clipped().task(image->id(), load);
}

} // namespace norvale
