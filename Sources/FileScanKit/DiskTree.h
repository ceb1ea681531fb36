#pragma once

#include "Column.h"
#include "FileScanner.h"
#include "ScanIssue.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

namespace norvale {

/// A set of bits with names.
template <class Bits>
struct OptionSet {
    std::uint8_t rawValue = 0;

    constexpr bool contains(Bits bits) const { return (rawValue & bits.rawValue) == bits.rawValue; }
    constexpr bool isEmpty() const { return rawValue == 0; }
    constexpr void insert(Bits bits) { rawValue |= bits.rawValue; }
    constexpr bool operator==(const OptionSet&) const = default;
};

struct DirectoryState : OptionSet<DirectoryState> {
    static const DirectoryState unreadable;       ///< at least in part
    static const DirectoryState mountPoint;       ///< another volume, not entered
    static const DirectoryState dataless;         ///< a cloud placeholder, not entered
    static const DirectoryState skippedByRule;    ///< not entered, see `ruleSkips`
    static const DirectoryState removed;          ///< taken off the tree
    static const DirectoryState privacyProtected; ///< not entered, see `privacySkips`
};
inline constexpr DirectoryState DirectoryState::unreadable{1};
inline constexpr DirectoryState DirectoryState::mountPoint{2};
inline constexpr DirectoryState DirectoryState::dataless{4};
inline constexpr DirectoryState DirectoryState::skippedByRule{8};
inline constexpr DirectoryState DirectoryState::removed{16};
inline constexpr DirectoryState DirectoryState::privacyProtected{32};

struct FileState : OptionSet<FileState> {
    static const FileState hardLink;         ///< the file has several names
    static const FileState countedElsewhere; ///< its size stands at another of its names
    static const FileState dataless;         ///< a cloud placeholder
    static const FileState symbolicLink;
    static const FileState special; ///< a pipe, a socket, a device
    static const FileState removed; ///< taken off the tree
};
inline constexpr FileState FileState::hardLink{1};
inline constexpr FileState FileState::countedElsewhere{2};
inline constexpr FileState FileState::dataless{4};
inline constexpr FileState FileState::symbolicLink{8};
inline constexpr FileState FileState::special{16};
inline constexpr FileState FileState::removed{32};

/// A directory that a scan was told not to enter.
struct RuleSkip {
    std::string path;
    std::uint32_t mountStatus = 0;

    bool isMountPoint() const { return (mountStatus & 3) != 0; }
    bool operator==(const RuleSkip&) const = default;
};

/// One entry of the root itself.
struct RootEntry {
    std::string name; ///< for showing
    bool isDirectory = false;
    std::uint32_t flags = 0;
    std::uint32_t mountStatus = 0;

    bool operator==(const RootEntry&) const = default;
};

/// One row for each directory. A parent stands before its children, and the children of one directory stand together.
struct DirectoryColumns {
    Column<std::int32_t> parent; ///< -1 for the root
    Column<std::uint32_t> nameOffset;
    Column<std::uint16_t> nameLength;
    Column<std::uint32_t> flags;
    Column<std::int32_t> firstChild;
    Column<std::int32_t> childCount;
    Column<std::int32_t> fileStart;
    Column<std::int32_t> fileCount;

    DirectoryColumns() = default;
    explicit DirectoryColumns(std::size_t count);
    std::size_t size() const { return parent.size(); }
};

/// One row for everything that isn't a directory. The files of one directory stand together, as do their names.
struct FileColumns {
    Column<std::uint32_t> nameOffset;
    Column<std::uint16_t> nameLength;
    Column<std::int64_t> allocated;
    Column<std::int64_t> logical;
    Column<std::uint32_t> flags;

    std::size_t size() const { return nameOffset.size(); }
};

/// What changes when items are taken off the tree: little, so that this is quickly done with millions of entries.
struct TreeFigures {
    // One row for each directory.
    Column<DirectoryState> state;
    Column<std::int64_t> allocated; ///< of everything below, as all that follows
    Column<std::int64_t> logical;
    Column<std::int32_t> subtreeFiles;
    Column<std::int32_t> subtreeDirectories; ///< itself not counted
    Column<std::int32_t> subtreeUnreadable;  ///< itself counted
    Column<std::int32_t> subtreeCloud;       ///< placeholders, files and directories, itself counted
    // One row for each file.
    Column<FileState> fileState;

    TreeFigures(std::size_t directoryCount, std::size_t fileCount);
    /// Adds every directory's figures to those of the directories above it.
    void rollUp(const Column<std::int32_t>& parent);
};

/// Everything below one folder with its sizes, in a form that holds millions of entries. It never changes, so any
/// thread can ask it anything.
class DiskTree {
public:
    struct Directory {
        std::int32_t index; ///< 0 is the root
        auto operator<=>(const Directory&) const = default;
    };
    struct File {
        std::int32_t index;
        auto operator<=>(const File&) const = default;
    };
    using Item = std::variant<Directory, File>;

    /// Rows that stand together.
    template <class Row>
    class RowRange {
    public:
        struct Iterator {
            using value_type = Row;
            using difference_type = std::ptrdiff_t;
            std::int32_t index = 0;

            Row operator*() const { return {index}; }
            Iterator& operator++() { return ++index, *this; }
            Iterator operator++(int) { return {index++}; }
            bool operator==(const Iterator&) const = default;
        };

        RowRange(std::int32_t first, std::int32_t count) : first_(first), count_(count) {}
        Iterator begin() const { return {first_}; }
        Iterator end() const { return {first_ + count_}; }
        std::size_t size() const { return static_cast<std::size_t>(count_); }
        bool empty() const { return count_ == 0; }
        Row front() const { return {first_}; }

    private:
        std::int32_t first_, count_;
    };

    struct Contents {
        std::string rootPath; ///< links resolved
        Duration duration{};
        Duration walkDuration{};
        int workerCount = 0;
        std::vector<ScanIssue> issues;
        std::int64_t issueCount = 0; ///< also counts those not kept in `issues`
        std::vector<RuleSkip> ruleSkips;
        std::vector<std::string> privacySkips; ///< sorted
        std::vector<RootEntry> rootEntries;
        Column<char> names; ///< the bytes of all names, one after another
        DirectoryColumns directories;
        FileColumns files;
    };

    static constexpr Directory root{0};

    DiskTree(std::shared_ptr<const Contents> contents, TreeFigures figures);

    const std::string& rootPath() const { return contents_->rootPath; }
    Duration duration() const { return contents_->duration; }
    Duration walkDuration() const { return contents_->walkDuration; }
    int workerCount() const { return contents_->workerCount; }
    const std::vector<ScanIssue>& issues() const { return contents_->issues; }
    std::int64_t issueCount() const { return contents_->issueCount; }
    const std::vector<RuleSkip>& ruleSkips() const { return contents_->ruleSkips; }
    const std::vector<std::string>& privacySkips() const { return contents_->privacySkips; }
    const std::vector<RootEntry>& rootEntries() const { return contents_->rootEntries; }
    const Column<char>& names() const { return contents_->names; }
    const DirectoryColumns& directories() const { return contents_->directories; }
    const FileColumns& files() const { return contents_->files; }
    const TreeFigures& figures() const { return figures_; }

    std::int64_t directoryCount() const { return static_cast<std::int64_t>(directories().size()); }
    std::int64_t fileCount() const { return static_cast<std::int64_t>(files().size()); }
    std::int64_t countDirectories(DirectoryState state) const;
    std::int64_t storageBytes() const;

    /// Names are for showing; the raw bytes, which paths are made of, come from `nameBytes`.
    std::string directoryName(Directory directory) const;
    std::string fileName(File file) const;
    std::string itemName(Item item) const;
    std::string_view nameBytes(Item item) const;

    std::string directoryPath(Directory directory) const;
    std::string filePath(File file, Directory parent) const;
    std::string itemPath(Item item, Directory parent) const;
    std::optional<Directory> parent(Directory directory) const;
    /// Nothing for files and for paths outside the root. Also finds removed directories.
    std::optional<Directory> directoryAtPath(std::string_view path) const;

    SizeTotals directoryTotals(Directory directory) const;
    std::int64_t directoryAllocatedBytes(Directory directory) const;
    DirectoryState directoryState(Directory directory) const;
    std::uint32_t directoryFlags(Directory directory) const;
    std::int32_t subtreeUnreadableCount(Directory directory) const;
    std::int32_t subtreeCloudCount(Directory directory) const;

    std::int64_t fileAllocatedBytes(File file) const;
    std::int64_t fileLogicalBytes(File file) const;
    FileState fileState(File file) const;
    std::uint32_t fileFlags(File file) const;
    std::int64_t itemAllocatedBytes(Item item) const;

    /// In the file system's order, removed ones included.
    RowRange<Directory> subdirectories(Directory directory) const;
    RowRange<File> directoryFiles(Directory directory) const;
    /// Without the removed ones, largest first, in the Finder's order when equal; at most `limit`, and only these are
    /// put in order. Quick for the first of half a million, a matter of a worker for all of them.
    std::vector<Item> sortedChildren(Directory directory, std::optional<std::size_t> limit = {}) const;
    /// Puts items in the same order.
    void sort(std::vector<Item>& items) const;

    struct Removal {
        Item item;
        Directory parent;
    };
    /// The tree without these items: they are marked, and their sizes are gone from every directory above them.
    std::shared_ptr<const DiskTree> removing(std::span<const Removal> items) const;

private:
    std::shared_ptr<const Contents> contents_; // shared with the trees made by `removing`
    TreeFigures figures_;
};

} // namespace norvale

template <>
struct std::hash<norvale::DiskTree::Directory> {
    std::size_t operator()(norvale::DiskTree::Directory directory) const {
        return std::hash<std::int32_t>()(directory.index);
    }
};

template <>
struct std::hash<norvale::DiskTree::File> {
    std::size_t operator()(norvale::DiskTree::File file) const { return std::hash<std::int32_t>()(file.index); }
};
