#pragma once

#include <optional>
#include <string>

namespace mac {

struct SavePanelRequest {
    /// The name that the panel proposes, with or without the extension.
    std::string name;
    /// Added to the chosen name unless it already ends in it: "csv".
    std::string extension;
};

/// The system's panel for choosing where to save a file. The windowed application puts the real one in place when it
/// starts; without one, every request counts as cancelled.
class SavePanel {
public:
    static SavePanel& shared();
    /// Replaces the shared panel until the next call; null takes it away.
    static void setShared(SavePanel* panel);

    virtual ~SavePanel() = default;

    /// Runs the panel and returns after the user has answered: the file's path, which may exist if the user agreed to
    /// replace it. Nothing when it was cancelled. Main thread only.
    virtual std::optional<std::string> choose(const SavePanelRequest& request) = 0;
};

} // namespace mac
