#pragma once

#include "OpenAtLogin.h"

namespace norvale {

/// The list "Open at Login" as the system keeps it. Each call reads it anew. Any thread; the calls read files.
class SharedFileListReader : public OpenAtLoginReading, public OpenAtLoginEditing, public OpenAtLoginAppEntries {
public:
    std::optional<std::vector<OpenAtLoginEntry>> entries() override;
    bool contains(const std::string& app);

    bool add(const std::string& app) override;
    bool remove(const std::string& app) override;

    std::optional<std::vector<OpenAtLoginAppEntry>> entriesOf(const std::string& app) override;
    std::size_t removeEntries(const std::vector<OpenAtLoginAppEntry>& entries) override;
    bool addEntry(const std::string& app) override { return add(app); }
};

} // namespace norvale
