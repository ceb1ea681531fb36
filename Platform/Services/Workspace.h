#pragma once

#include <expected>
#include <string>
#include <vector>

namespace mac {

/// What the program asks of the Finder and of other apps. The windowed application puts the real one in place when it
/// starts; a program without windows has none: it can open apps, and every other question answers false.
class Workspace {
public:
    static Workspace& shared();
    /// Replaces the shared workspace until the next call; null takes it away.
    static void setShared(Workspace* workspace);

    virtual ~Workspace() = default;

    /// Shows the items selected in Finder windows.
    virtual bool reveal(const std::vector<std::string>& paths) = 0;
    /// Opens an address in the program that is responsible for it, such as a pane of System Settings.
    virtual bool openURL(const std::string& url) = 0;
    /// Opens a file, or a folder in the Finder.
    virtual bool openFile(const std::string& path) = 0;

    /// Opens an app, or brings it to the front when it is open already: "/Applications/Safari.app". The error is a
    /// sentence.
    virtual std::expected<void, std::string> openApplication(const std::string& bundlePath);
    /// Opens an address in an app of the caller's choice.
    virtual std::expected<void, std::string> openPage(const std::string& url, const std::string& bundlePath);

protected:
    /// Starts the app's program, also when it runs already.
    static std::expected<void, std::string> startApplication(const std::string& bundlePath,
                                                             const std::vector<std::string>& arguments = {});
};

/// Opens the pane of System Settings where the user allows login items and services such as the app's helper.
void openLoginItemsSettings();

} // namespace mac
