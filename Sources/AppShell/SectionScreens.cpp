/*
 * Turns a section into its screen: rootView() picks the module's view and gives it that section's
 * session from the AppContext, then sectionScreen() wraps it in the section's palette.
 */
#include "SectionScreens.h"

#include <CleanerUI/CleanerRootView.h>
#include <CommonUI/ModulePaletteStyle.h>
#include <DuplicatesUI/DuplicatesRootView.h>
#include <LargeFilesUI/LargeFilesRootView.h>
#include <PerformanceUI/PerformanceRootView.h>
#include <PrivacyUI/PrivacyRootView.h>
#include <SimilarImagesUI/SimilarImagesRootView.h>
#include <SpaceLensUI/SpaceLensRootView.h>
#include <UninstallerUI/UninstallerRootView.h>

namespace norvale {

namespace {

View rootView(AppContext& context, AppSection section) {
    // There is no default case, so that the compiler can warn when a new section has no view yet.
    switch (section) {
    case AppSection::cleanup: return CleanerRootView{context.cleanupSession};
    case AppSection::uninstaller: return UninstallerRootView{context.uninstallerSession};
    case AppSection::largeFiles: return LargeFilesRootView{context.largeFilesSession};
    case AppSection::duplicates: return DuplicatesRootView{context.duplicatesSession};
    case AppSection::similarImages: return SimilarImagesRootView{context.similarImagesSession};
    case AppSection::spaceLens: return SpaceLensRootView{context.spaceLensSession};
    case AppSection::performance: return PerformanceRootView{context.performanceSession};
    // `extras` may be null. The section then shows an empty view.
    case AppSection::maintenance: return context.extras ? context.extras->maintenanceView() : View();
    case AppSection::privacy: return PrivacyRootView{context.privacySession};
    }
    // Reached only for a value outside the enum's cases, since each case returns.
    return {};
}

} // namespace

View sectionScreen(AppContext& context, AppSection section) {
    return rootView(context, section).modifier(ModuleScreen{factsOf(section).palette});
}

} // namespace norvale
