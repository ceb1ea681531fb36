#include <AppShell/AppLauncher.h>

#include <cstdlib>

// The App Store installs its apps' updates itself, and lets none of them have a privileged helper.
int main(int argc, char** argv) {
    int status = norvale::AppLauncher::run(argc, argv, norvale::Edition::appStore, nullptr, nullptr);
    std::_Exit(status); // workers may still be at work: nothing of theirs is taken down
}
