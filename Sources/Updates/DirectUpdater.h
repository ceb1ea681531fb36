#pragma once

#include "StandardUpdater.h"

#include <AppShell/AppUpdater.h>

namespace norvale {

/// Joins the updater to the app, and logs what it does. Without a signing key it is never started.
class DirectUpdater final : public AppUpdater, public UpdaterDelegate {
public:
    explicit DirectUpdater(const mac::Bundle& bundle = mac::Bundle::main()) : bundle_(bundle) {}

    void start() override;
    void checkForUpdates() override { updater_.checkForUpdates(); }
    /// The last thing in `main`: see StandardUpdater.
    void relaunchIfInstalled();

    void didFindUpdate(const UpdateItem& item) override;
    void didNotFindUpdate() override;
    void willInstallUpdate(const UpdateItem& item) override;
    void didAbort(const UpdateError& error) override;

private:
    const mac::Bundle bundle_;
    StandardUpdater updater_{bundle_, *this};
};

} // namespace norvale
