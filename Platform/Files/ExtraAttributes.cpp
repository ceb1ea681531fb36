/*
 * Keeps macOS's attributes that Linux has no place for as a line of text in an extended attribute
 * of the item itself. Writing turns ExtraAttributes into seven numbers and those into text;
 * reading goes the same way back, and whatever fails on it yields attributes that aren't set. Each
 * write also marks the folder around the item, so that a reader of many paths can pass over
 * folders without the mark after a single look.
 */
#include "Attributes.h"
#include "ErrorCodes.h"
#include "Path.h"

#include <array>
#include <charconv>
#include <fcntl.h>
#include <sys/xattr.h>

// One extended attribute holds them all, as numbers with a space between them, in a fixed order: flags, added, last
// used, clone id, clone count, shares all blocks, private size. Zero stands for "not set".
namespace mac {
namespace {

constexpr auto attributeName = "user.mac.attributes";
constexpr auto folderMark = "user.mac.entries";

using Numbers = std::array<std::int64_t, 7>;

// Flags of 2 and nothing else set become "2 0 0 0 0 0 0". The order is that of numbers() and
// attributes(), and items already on disk carry it, so it can't be changed without misreading
// them.
std::string encode(const Numbers& numbers) {
    std::string text;
    for (auto number : numbers)
        text += (text.empty() ? "" : " ") + std::to_string(number);
    return text;
}

/// What is missing or unreadable stays zero.
Numbers decode(std::string_view text) {
    Numbers numbers{};
    for (auto& number : numbers) {
        // Leaves the number alone when it fails, so "2 50" gives flags 2, added 50 and five zeros.
        // It doesn't skip spaces by itself, which is why one is removed after each number.
        auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
        if (error != std::errc()) break;
        text.remove_prefix(static_cast<std::size_t>(end - text.data()));
        if (text.starts_with(' ')) text.remove_prefix(1);
    }
    return numbers;
}

std::int64_t number(const std::optional<Date>& date) { return date ? date->time_since_epoch().count() : 0; }

// Zero is taken for "not set", so a date at exactly the epoch doesn't come back.
std::optional<Date> date(std::int64_t number) {
    return number == 0 ? std::nullopt : std::optional(Date(std::chrono::nanoseconds(number)));
}

Numbers numbers(const ExtraAttributes& attributes) {
    // A count of 0 stands for "no clone"; attributes() goes by the count alone, not by the id.
    auto clone = attributes.clone.value_or(CloneIdentity{.cloneCount = 0});
    return {attributes.flags,
            number(attributes.added),
            number(attributes.lastUsed),
            static_cast<std::int64_t>(clone.cloneID),
            clone.cloneCount,
            clone.sharesAllBlocks,
            clone.privateSize};
}

ExtraAttributes attributes(const Numbers& numbers) {
    auto [flags, added, lastUsed, cloneID, cloneCount, sharesAllBlocks, privateSize] = numbers;
    ExtraAttributes result{
        .flags = static_cast<std::uint32_t>(flags), .added = date(added), .lastUsed = date(lastUsed)};
    if (cloneCount > 0) {
        result.clone = CloneIdentity{.cloneID = static_cast<std::uint64_t>(cloneID),
                                     .cloneCount = static_cast<std::uint32_t>(cloneCount),
                                     .sharesAllBlocks = sharesAllBlocks != 0,
                                     .privateSize = privateSize};
    }
    return result;
}

template <class Read>
ExtraAttributes readWith(Read read) {
    // Seven numbers of at most 20 characters and six spaces make 146, so whatever encode writes
    // fits.
    char text[256];
    auto size = read(text, sizeof text);
    // A missing attribute, an empty one and a failed call all end in the defaults; no error
    // reaches the caller.
    return size > 0 ? attributes(decode({text, static_cast<std::size_t>(size)})) : ExtraAttributes{};
}

} // namespace

ExtraAttributes extraAttributes(const std::string& path) {
    return readWith([&](char* text, std::size_t size) { return ::lgetxattr(path.c_str(), attributeName, text, size); });
}

ExtraAttributes extraAttributes(const Descriptor& file) {
    return readWith([&](char* text, std::size_t size) { return ::fgetxattr(file.get(), attributeName, text, size); });
}

ExtraAttributes extraAttributes(const Descriptor& folder, std::string_view name) {
    return extraAttributes(joined(pathTo(folder), name));
}

std::expected<void, int> setExtraAttributes(const std::string& path, const ExtraAttributes& attributes) {
    auto text = encode(numbers(attributes));
    // The attribute goes to the item itself even if that is a link, the mark to the folder around
    // it. Without the mark ExtraAttributeReader would never look at the item.
    if (::lsetxattr(path.c_str(), attributeName, text.data(), text.size(), 0) != 0 ||
        ::setxattr(parent(path).c_str(), folderMark, "1", 1, 0) != 0)
        return std::unexpected(errorCode());
    return {};
}

void noteAdded(const Descriptor& folder, const std::string& name) {
    // Held open, so that its attributes never go to another file that takes its place.
    Descriptor item(::openat(folder.get(), name.c_str(), O_PATH | O_NOFOLLOW | O_CLOEXEC));
    // By path, because fgetxattr refuses a descriptor that was opened with O_PATH.
    auto read = [&](char* text, std::size_t size) {
        return ::getxattr(pathTo(item).c_str(), attributeName, text, size);
    };
    auto attributes = readWith(read);
    // Only renews a date that is already kept; an item without one gets none. The attributes are
    // read whole and written whole, so the other six numbers survive.
    if (!attributes.added) return;
    attributes.added = now();
    auto text = encode(numbers(attributes));
    ::setxattr(pathTo(item).c_str(), attributeName, text.data(), text.size(), 0);
    ::setxattr(pathTo(folder).c_str(), folderMark, "1", 1, 0);
}

bool holdsExtraAttributes(const Descriptor& folder) { return ::fgetxattr(folder.get(), folderMark, nullptr, 0) > 0; }

// Asks for the mark once and keeps the answer while the paths stay in one folder, so it pays to
// read folder by folder. A mark that is set in the meantime is noticed only after a path from
// another folder.
ExtraAttributes ExtraAttributeReader::read(const std::string& path) {
    // Includes the slash: "/a/b" gives "/a/".
    const std::string_view folder(path.data(), path.rfind('/') + 1);
    if (folder != folder_) {
        folder_ = folder;
        holdsAny_ = ::getxattr(folder_.c_str(), folderMark, nullptr, 0) > 0;
    }
    return holdsAny_ ? extraAttributes(path) : ExtraAttributes{};
}

} // namespace mac
