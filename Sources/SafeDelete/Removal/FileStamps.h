#pragma once

#include "FileStamp.h"

#include <optional>
#include <string>
#include <unordered_map>

namespace norvale {

/// How files were before they were read: what goes, or stays, for its content must still be that file afterwards.
class FileStamps {
public:
    /// `fileID`: of the file that will be read. Another one that lies at the path just now gets no stamp.
    void take(const std::string& path, std::uint64_t fileID);

    // For paths of which one was taken.
    bool isUnchanged(const std::string& path) const;
    bool isUnchanged(const std::string& path, const mac::FileStatus& now) const;
    /// Two paths may lead to one file.
    bool areOneFile(const std::string& path, const std::string& other) const;

private:
    std::unordered_map<std::string, std::optional<FileStamp>> stamps_;
};

} // namespace norvale
