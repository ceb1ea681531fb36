#include "SectionScreens.h"

#include <CleanerUI/CleanerRootView.h>
#include <CommonUI/ModulePaletteStyle.h>
#include <CommonUI/ModuleStartScreen.h>
#include <DuplicatesUI/DuplicatesRootView.h>
#include <LargeFilesUI/LargeFilesRootView.h>
#include <PerformanceUI/PerformanceRootView.h>
#include <PrivacyUI/PrivacyRootView.h>
#include <SimilarImagesUI/SimilarImagesRootView.h>
#include <SpaceLensUI/SpaceLensRootView.h>
#include <Text/Localized.h>
#include <UninstallerUI/UninstallerRootView.h>

namespace norvale {

namespace {

/// Stands in for a section that isn't built yet.
View planned(AppSection section, std::string_view summary) {
    return ModuleStartScreen{std::string(factsOf(section).symbol), titleOf(section), localized(summary), {}};
}

View rootView(AppContext& context, AppSection section) {
    switch (section) {
    case AppSection::cleanup: return CleanerRootView{context.cleanupSession};
    case AppSection::uninstaller: return UninstallerRootView{context.uninstallerSession};
    case AppSection::largeFiles: return LargeFilesRootView{context.largeFilesSession};
    case AppSection::duplicates: return DuplicatesRootView{context.duplicatesSession};
    case AppSection::similarImages: return SimilarImagesRootView{context.similarImagesSession};
    case AppSection::spaceLens: return SpaceLensRootView{context.spaceLensSession};
    case AppSection::performance: return PerformanceRootView{context.performanceSession};
    case AppSection::maintenance: {
        View built = context.extras ? context.extras->maintenanceView() : View();
        return built.isNothing()
                   ? planned(section, "Each task fixes one problem. Run it only if you have that problem.")
                   : built;
    }
    case AppSection::privacy: return PrivacyRootView{context.privacySession};
    }
    return {};
}

} // namespace

View sectionScreen(AppContext& context, AppSection section) {
    return rootView(context, section).modifier(ModuleScreen{factsOf(section).palette});
}

} // namespace norvale
