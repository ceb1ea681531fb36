#include <AppShell/AppLauncher.h>
#include <HelperUI/DirectExtras.h>
#include <Updates/DirectUpdater.h>

int main(int argc, char** argv) {
    norvale::DirectExtras extras;
    norvale::DirectUpdater updater;
    int status = norvale::AppLauncher::run(argc, argv, norvale::Edition::direct, &extras, &updater);
    updater.relaunchIfInstalled();
    return status;
}
