#pragma once

#include "Attributes.h"
#include "Descriptor.h"

#include <cstdint>
#include <expected>
#include <string>
#include <string_view>
#include <vector>

namespace mac {

/// What one entry of a folder is; a link is described as the link.
struct EntryStatus {
    FileKind kind = FileKind::other;
    FileIdentity identity;
    std::uint32_t owner = 0;
    std::uint32_t group = 0;
    std::uint32_t permissions = 0; ///< as in 0755
    Date birth;                    ///< see FileStatus
    bool isMountPoint = false;

    bool isFolder() const { return kind == FileKind::folder; }
    bool isLink() const { return kind == FileKind::link; }
};

/// A folder held open, so that nobody can lead what is done in it elsewhere by swapping a folder above it for a link.
///
/// A `name` is always that of one entry directly inside; anything else is refused (EINVAL). Errors are macOS's error
/// numbers (see ErrorCodes.h).
class OpenedFolder {
public:
    /// Opens an absolute path without links, level by level from "/". A link at any level, the last one included, is
    /// refused (ELOOP).
    static std::expected<OpenedFolder, int> open(std::string_view resolvedPath);

    /// A folder inside this one; a link is refused (ELOOP).
    std::expected<OpenedFolder, int> openFolder(const std::string& name) const;
    /// The folder that holds this one now, which may be another than the one it was opened in.
    std::expected<OpenedFolder, int> openParent() const;

    std::expected<EntryStatus, int> status() const;
    std::expected<EntryStatus, int> status(const std::string& name) const;
    /// An entry itself held open, whatever it is; no right to read it is needed. Others may take its name, but as long
    /// as it is held, no other has its identity.
    std::expected<Descriptor, int> hold(const std::string& name) const;
    /// Whether it was mounted so that nobody can change anything in it.
    bool isReadOnly() const;
    /// The names of all entries, hidden ones included, in the order of the file system.
    std::expected<std::vector<std::string>, int> names() const;

    std::expected<void, int> makeFolder(const std::string& name, unsigned permissions = 0700) const;
    /// Removes anything but a folder; a link is removed itself.
    std::expected<void, int> removeFile(const std::string& name) const;
    /// Removes an empty folder.
    std::expected<void, int> removeFolder(const std::string& name) const;

    /// For entering it only: not for listing.
    const Descriptor& descriptor() const { return descriptor_; }

private:
    explicit OpenedFolder(int descriptor) : descriptor_(descriptor) {}

    Descriptor descriptor_;
};

/// Moves an entry from one folder to another on the same volume (else EXDEV). It never replaces anything (EEXIST). With
/// `held`, the entry itself, nothing else is moved that took its name (ENOENT).
///
/// With a home folder from outside, the startup disk consists of several mounts. Between these the entry is copied (see
/// CopyingMove.h), but never by user 0.
std::expected<void, int> moveExclusively(const OpenedFolder& from, const std::string& name, const OpenedFolder& to,
                                         const std::string& newName, const Descriptor* held = nullptr);

/// One entry of an opened folder. `path` is where it was found: for messages and for the choice of the Trash, never to
/// be opened.
struct OpenedItem {
    const OpenedFolder& folder;
    std::string name;
    std::string path;
    const Descriptor* held = nullptr; ///< the entry itself: nothing else is moved in its place

    /// Whether that is where it lies now. An item that isn't held is whatever has its name.
    bool liesIn(const OpenedFolder& place, const std::string& itsName) const;
};

} // namespace mac
