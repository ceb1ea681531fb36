#pragma once

#include "Descriptor.h"

#include <Data/Dates.h>
#include <cstdint>
#include <expected>
#include <optional>
#include <string>
#include <string_view>

/// What a file system of macOS knows about a file. Errors are macOS's numbers (see ErrorCodes.h).
namespace mac {

enum class FileKind : std::uint8_t { file, folder, link, other };

namespace FileFlags {
inline constexpr std::uint32_t hidden = 0x8000;       // UF_HIDDEN
inline constexpr std::uint32_t restricted = 0x80000;  // SF_RESTRICTED: an item that the system protects
inline constexpr std::uint32_t dataless = 0x40000000; // SF_DATALESS: a placeholder, its content lies in the cloud
} // namespace FileFlags

/// Who else shares a file's blocks.
struct CloneIdentity {
    std::uint64_t cloneID = 0;    ///< the same for all clones of one file
    std::uint32_t cloneCount = 1; ///< how many they are
    bool sharesAllBlocks = false;
    std::int64_t privateSize = 0; ///< bytes that belong to this file alone

    bool operator==(const CloneIdentity&) const = default;
};

/// What macOS keeps beside the attributes that every system has. Links and special files have none of it.
struct ExtraAttributes {
    std::uint32_t flags = 0;
    std::optional<Date> added;    ///< when the file was put into its folder
    std::optional<Date> lastUsed; ///< when it was last opened by its user, as Spotlight recorded it
    std::optional<CloneIdentity> clone;

    bool operator==(const ExtraAttributes&) const = default;
};

/// The moment that a file system writes as seconds and nanoseconds since 1970, kept within what a Date can hold.
Date fileDate(std::int64_t seconds, std::int64_t nanoseconds);

/// Which file it is: two names with the same identity are the same file.
struct FileIdentity {
    std::uint64_t device = 0;
    std::uint64_t fileID = 0;
    bool operator==(const FileIdentity&) const = default;
};

struct FileStatus {
    FileKind kind = FileKind::other;
    bool isMountPoint = false;
    std::uint32_t permissions = 0; ///< as in 0755
    std::uint32_t owner = 0;
    std::uint32_t group = 0;
    std::uint32_t linkCount = 1;
    std::uint64_t device = 0;
    std::uint64_t fileID = 0;
    std::int64_t size = 0;
    std::int64_t allocatedSize = 0;
    Date created; ///< never later than `modified`
    Date modified, accessed, changed;
    Date birth;              ///< when the file system made it: tells it from a later file with the same id
    std::uint32_t flags = 0; ///< see FileFlags
    std::optional<Date> added;

    bool isFile() const { return kind == FileKind::file; }
    bool isFolder() const { return kind == FileKind::folder; }
    bool isLink() const { return kind == FileKind::link; }

    FileIdentity identity() const { return {device, fileID}; }
    /// Whether both were taken of one file, whatever has changed in it. Its ID alone may have gone to a later file.
    bool isOfSameFile(const FileStatus& other) const { return identity() == other.identity() && birth == other.birth; }
};

/// The status of the item itself: a link is not followed.
std::expected<FileStatus, int> fileStatus(const std::string& path);
std::expected<FileStatus, int> fileStatus(const Descriptor& file);
std::expected<FileStatus, int> fileStatus(const Descriptor& folder, const std::string& name);
/// The same without `flags` and `added`, in half the time: for whoever looks at hundreds of thousands of open files.
std::expected<FileStatus, int> plainFileStatus(const Descriptor& file);

/// Whether something exists at the path. A link counts by what it leads to.
bool fileExists(const std::string& path);
bool folderExists(const std::string& path);

/// Nothing set for an item that has none or can't be read.
ExtraAttributes extraAttributes(const std::string& path);
ExtraAttributes extraAttributes(const Descriptor& file);
ExtraAttributes extraAttributes(const Descriptor& folder, std::string_view name);

/// Also marks the folder that holds the item: listings look for extra attributes only in marked folders.
std::expected<void, int> setExtraAttributes(const std::string& path, const ExtraAttributes& attributes);

/// Notes that the item was put into its folder now, if it had such a date: among files without any, the only one would
/// count as the newest. Links and read-only files take no such note, which does no harm.
void noteAdded(const Descriptor& folder, const std::string& name);

/// Whether any item in the open folder may have extra attributes.
bool holdsExtraAttributes(const Descriptor& folder);

/// extraAttributes for very many files. Quick as long as those of a folder are asked for one after another: most
/// folders hold no file that has any.
class ExtraAttributeReader {
public:
    ExtraAttributes read(const std::string& path);

private:
    std::string folder_; ///< of the last file
    bool holdsAny_ = false;
};

} // namespace mac
