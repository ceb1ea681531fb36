#include <AppShell/AppLauncher.h>

// The App Store installs its apps' updates itself, and lets none of them have a privileged helper.
int main(int argc, char** argv) {
    return norvale::AppLauncher::run(argc, argv, norvale::Edition::appStore, nullptr, nullptr);
}
