#include <AppShell/AppLauncher.h>
#include <HelperUI/DirectExtras.h>
#include <Updates/DirectUpdater.h>

#include <cstdlib>

int main(int argc, char** argv) {
    norvale::DirectExtras extras;
    norvale::DirectUpdater updater;
    int status = norvale::AppLauncher::run(argc, argv, norvale::Edition::direct, &extras, &updater);
    updater.relaunchIfInstalled();
    std::_Exit(status); // workers may still be at work: nothing of theirs is taken down
}
