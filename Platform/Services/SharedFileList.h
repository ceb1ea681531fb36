#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace mac {

/// One of the lists that the system keeps for the user: the apps of "Open at Login" and what was used lately.
class SharedFileList {
public:
    enum class Kind { sessionLoginItems, recentApplications, recentDocuments, recentServers };

    struct Item {
        std::uint32_t id = 0;
        std::string name;
        /// Where the file is now; nothing when it has gone, and for a server.
        std::optional<std::string> path;
    };

    /// Nothing when the system refuses the list.
    static std::optional<SharedFileList> create(Kind kind);

    /// The items as they are now, in the list's order. Nothing when the list can't be read.
    std::optional<std::vector<Item>> snapshot() const;

    // Each answers whether the list was changed.
    bool append(const std::string& path) const;
    bool remove(std::uint32_t id) const;
    bool removeAll() const;

private:
    explicit SharedFileList(std::string file) : file_(std::move(file)) {}
    std::string file_;
};

} // namespace mac
