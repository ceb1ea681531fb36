#pragma once

#include <UninstallerKit/InstalledApp.h>
#include <UninstallerKit/LeftoverGroup.h>

#include <cstdint>
#include <optional>
#include <string>

namespace norvale {

/// One row of the app table.
struct AppRow {
    InstalledApp app;
    std::optional<std::int64_t> size; ///< with the app's own files; nothing while it isn't known
    std::string nameKey;              ///< in the order of the Finder

    const std::string& id() const { return app.path(); }
    const std::string& name() const { return app.name; }
    bool operator==(const AppRow&) const = default;

    /// The columns' sort keys.
    static constexpr auto byName = "name", bySource = "source", byLastOpened = "lastOpened", bySize = "size";
};

/// One row of the leftovers table.
struct LeftoverRow {
    LeftoverGroup group;
    std::int64_t size = 0;
    std::string nameKey;

    const std::string& id() const { return group.id; }
    std::size_t fileCount() const { return group.items.size(); }
    bool operator==(const LeftoverRow&) const = default;

    static constexpr auto byName = "id", byFileCount = "fileCount", byLastModified = "lastModified", bySize = "size";
};

} // namespace norvale
