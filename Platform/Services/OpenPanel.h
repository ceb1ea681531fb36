#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace mac {

/// Why a choice is refused: the panel shows it and stays open.
struct PanelRefusal {
    std::string description;
    std::string recovery;
};

struct OpenPanelRequest {
    /// Where the panel opens.
    std::string folder;
    std::string message;
    /// The title of the default button, when it isn't "Open".
    std::string prompt;
    bool choosesFiles = true;
    bool choosesFolders = false;
    bool choosesSeveral = false;
    bool createsFolders = false;
    /// Asked about each path that the user is about to choose.
    std::function<std::optional<PanelRefusal>(const std::string& path)> refusal;
};

/// The system's panel for choosing files and folders. The windowed application puts the real one in place when it
/// starts; without one, every request counts as cancelled.
class OpenPanel {
public:
    static OpenPanel& shared();
    /// Replaces the shared panel until the next call; null takes it away.
    static void setShared(OpenPanel* panel);

    virtual ~OpenPanel() = default;

    /// Runs the panel and returns after the user has answered. Empty when it was cancelled. Main thread only.
    virtual std::vector<std::string> choose(const OpenPanelRequest& request) = 0;
};

} // namespace mac
