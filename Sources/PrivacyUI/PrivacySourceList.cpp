/*
 * Shows the sources of the latest scan as a list whose selection is bound to the session's chosen
 * identifier. Choosing a row changes that identifier, from which the session works out the source
 * to show in detail.
 */
#include "PrivacySourceList.h"

#include <CommonUI/FileIcon.h>
#include <CommonUI/Theme.h>
#include <Text/Localized.h>
#include <Views/List.h>

namespace norvale {
namespace {

// A source without a bundle identifier isn't a browser and gets a symbol. For a browser, the path
// may still be missing until the session has found its app.
View icon(PrivacySession& session, const PrivacySource& source, Context& context) {
    if (source.bundleID) return FileIcon{session.applicationPath(source)};
    return Symbol("clock.arrow.circlepath").font(Font::title2).foreground(context[env::tint]).frame(28, 28);
}

struct SourceRow {
    PrivacySession& session;
    const PrivacySource& source;

    View body(Context& context) const {
        return HStack{
            {.spacing = 10},
            icon(session, source, context),
            VStack{
                {.alignment = HorizontalAlignment::leading, .spacing = 2},
                Text(source.name).foreground(Theme::textPrimary).lineLimit(1),
                when(source.profileName.has_value(),
                     [&] {
                         return Text(*source.profileName)
                             .font(Font::caption)
                             .foreground(Theme::textSecondary)
                             .lineLimit(1);
                     }),
            },
        }
            .padding({.vertical = 4});
    }
};

} // namespace

View PrivacySourceList::body(Context&) const {
    // Reads the scan without a check, so this view may only be shown once there is one.
    return View(List<std::string>(session.selectedSourceID)
                    .accessibilityLabel(localized("Sources"))
                    .rows(session.scan()->sources, &PrivacySource::id,
                          [&shared = session](const PrivacySource& source) { return SourceRow{shared, source}; }))
        .padding(8);
}

} // namespace norvale
