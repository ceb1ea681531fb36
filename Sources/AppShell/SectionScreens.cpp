#include "SectionScreens.h"

#include <CleanerUI/CleanerRootView.h>
#include <CommonUI/ModulePaletteStyle.h>
#include <CommonUI/ModuleStartScreen.h>
#include <Text/Localized.h>

namespace norvale {

namespace {

/// Stands in for a section that isn't built yet.
View planned(AppSection section, std::string_view summary) {
    return ModuleStartScreen{std::string(factsOf(section).symbol), titleOf(section), localized(summary), {}};
}

View rootView(AppContext& context, AppSection section) {
    switch (section) {
    case AppSection::cleanup: return CleanerRootView{context.cleanupSession};
    case AppSection::uninstaller:
        return planned(section, "Remove applications completely, together with their related files.");
    case AppSection::largeFiles:
        return planned(section, "Find big files you may no longer need, on your Mac and on external disks.");
    case AppSection::duplicates:
        return planned(section, "Norvale compares the contents of your files to find exact copies. Nothing is removed "
                                "until you choose.");
    case AppSection::similarImages:
        return planned(section, "Norvale looks at your photos on this Mac and groups the ones that look alike.");
    case AppSection::spaceLens:
        return planned(section, "Disk Anatomy measures every folder and shows the biggest ones first. Nothing is "
                                "changed or removed.");
    case AppSection::performance: return planned(section, "See what slows your Mac down and what you can do about it.");
    case AppSection::maintenance: {
        View built = context.extras ? context.extras->maintenanceView() : View();
        return built.isNothing()
                   ? planned(section, "Each task fixes one problem. Run it only if you have that problem.")
                   : built;
    }
    case AppSection::privacy:
        return planned(section, "See the traces your browsers and recent files leave on your Mac. Passwords, cards and "
                                "addresses are never touched.");
    }
    return {};
}

} // namespace

View sectionScreen(AppContext& context, AppSection section) {
    return rootView(context, section).modifier(ModuleScreen{factsOf(section).palette});
}

} // namespace norvale
