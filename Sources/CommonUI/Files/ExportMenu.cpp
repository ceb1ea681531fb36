/*
 * Builds the same list of formats for a menu button and for a context menu. Only the pattern of
 * the titles differs; each item passes its format to `exportAs`.
 */
#include "ExportMenu.h"

#include <Text/Localized.h>

#include "ModuleMenu.h"

namespace norvale {

namespace {

/// One item for each format; "%@" in the title is the format's name.
std::vector<MenuItem> items(const std::vector<ExportFormat>& formats, std::string_view title,
                            const std::function<void(ExportFormat)>& exportAs) {
    std::vector<MenuItem> result;
    // The action keeps copies of the format and the callback, because it runs long after the loop
    // and the reference are gone.
    for (ExportFormat format : formats)
        result.push_back({.title = localized(title, format.label()), .action = [=] { exportAs(format); }});
    return result;
}

} // namespace

View ExportMenu::body(Context&) const {
    auto content = [formats = formats, exportAs = exportAs] { return items(formats, "Export as %@…", exportAs); };
    return View(ModuleMenu{localized("Export"), "square.and.arrow.up", content}).help(help).disabled(disabled);
}

MenuItem exportMenuItems(const std::vector<ExportFormat>& formats, bool hasSelection,
                         const std::function<void(ExportFormat)>& exportAs) {
    // `hasSelection` changes the wording only: `exportAs` receives nothing but the format.
    return MenuItem::group(items(formats, hasSelection ? "Export Selected as %@…" : "Export List as %@…", exportAs));
}

} // namespace norvale
