#pragma once

#include <expected>
#include <string>
#include <string_view>

namespace mac {

/// Data that finds a folder again in a later run, also after it got another name. The errors are sentences.
std::expected<std::string, std::string> makeBookmark(const std::string& path);

struct ResolvedBookmark {
    std::string path;
    /// The folder isn't quite where it was: a new bookmark should take this one's place.
    bool isStale = false;
};

/// Neither mounts a volume nor asks the user.
std::expected<ResolvedBookmark, std::string> resolveBookmark(std::string_view bookmark);

/// The right of a sandboxed program to use a folder that the user chose: it lasts as long as the value.
class FolderAccess {
public:
    /// False when the system refuses; the value then holds no access.
    explicit operator bool() const { return !path_.empty(); }

    FolderAccess() = default;
    explicit FolderAccess(const std::string& path);
    FolderAccess(FolderAccess&& other) noexcept;
    FolderAccess& operator=(FolderAccess&& other) noexcept;
    ~FolderAccess();

    const std::string& path() const { return path_; }

    /// How many accesses to the folder last.
    static int count(const std::string& path);

private:
    std::string path_;
};

} // namespace mac
