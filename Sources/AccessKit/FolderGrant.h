#pragma once

#include <Services/FolderBookmark.h>

#include <string>

namespace norvale {

/// One folder that the user can let the app use. The settings keep a bookmark of it.
struct FolderGrant {
    /// The only folder that the panel accepts.
    std::string folder;
    std::string settingsKey;
    /// What the log calls it.
    std::string label;
    /// What the panel tells the user.
    std::string message;

    /// For a volume, or a folder on one.
    static FolderGrant ofVolume(const std::string& path);

    // Both answer no access when there is none.
    /// Takes up the grant of an earlier run.
    mac::FolderAccess restored() const;
    /// Main thread only; returns after the user has answered.
    mac::FolderAccess askedInPanel() const;

    void removeBookmark() const;

private:
    mac::FolderAccess accessFromBookmark() const;
    void renewBookmark(const std::string& path) const;
};

} // namespace norvale
