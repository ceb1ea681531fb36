/*
 * Represents one way to narrow the list as a small value, and sums up files for each such value. A
 * bare kind, age or size converts to a filter by itself, so callers can pass one wherever a filter
 * is expected.
 */
#pragma once

#include <LargeFilesKit/LargeFile.h>

#include <compare>
#include <cstdint>
#include <functional>
#include <map>

namespace norvale {

/// What the list is narrowed to: everything, or one kind, age or size.
class FileFilter {
public:
    enum class Group : std::uint8_t { all, kind, age, size };

    FileFilter() = default;
    FileFilter(LargeFileKind kind) : group_(Group::kind), value_(std::uint8_t(kind)) {}
    FileFilter(AgeBucket age) : group_(Group::age), value_(std::uint8_t(age)) {}
    FileFilter(SizeBucket size) : group_(Group::size), value_(std::uint8_t(size)) {}

    Group group() const { return group_; }
    bool matches(const LargeFile& file, const AgeBuckets& ages) const;

    std::string title() const;
    std::string_view symbol() const;

    // Compares the group first and then the value, which gives the totals' map its order.
    auto operator<=>(const FileFilter&) const = default;

private:
    friend struct std::hash<FileFilter>;
    Group group_ = Group::all;
    // The number of the kind, age or size, which means nothing without the group; 0 for all files.
    std::uint8_t value_ = 0;
};

/// How many files each filter holds, and how many bytes.
class FilterTotals {
public:
    void add(const LargeFile& file, const AgeBuckets& ages);

    std::int64_t fileCount(const FileFilter& filter) const;
    std::int64_t fileBytes(const FileFilter& filter) const;

private:
    struct Total {
        std::int64_t count = 0;
        AllocatedTotal bytes;
    };
    std::map<FileFilter, Total> totals_;
};

} // namespace norvale

template <>
struct std::hash<norvale::FileFilter> {
    // The value fills the low eight bits and the group sits above them, so different filters never
    // share a hash: size with value 2 gives 3 * 256 + 2 = 770.
    std::size_t operator()(const norvale::FileFilter& filter) const {
        return std::size_t(filter.group_) << 8 | filter.value_;
    }
};
