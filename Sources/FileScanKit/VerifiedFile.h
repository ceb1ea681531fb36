#pragma once

#include <Files/Attributes.h>
#include <Files/UntracedReading.h>
#include <cstdint>
#include <expected>
#include <string>
#include <type_traits>
#include <utility>
#include <variant>

namespace norvale {

/// A file to read, as it was when it was listed.
struct HashRequest {
    std::string path;
    std::uint64_t fileID = 0;
    std::int64_t size = 0;
};

/// The file can't be trusted: it isn't the one that was listed, or it changed while it was read.
struct FileChanged {
    bool operator==(const FileChanged&) const = default;
};

/// The file could not be read; `code` is macOS's error number.
struct ReadFailed {
    std::int32_t code = 0;
    bool operator==(const ReadFailed&) const = default;
};

/// What became of reading one file.
template <class T>
class ContentRead {
public:
    ContentRead(T value) : result_(std::in_place_index<0>, std::move(value)) {}
    ContentRead(ReadFailed failed) : result_(failed) {}
    ContentRead(FileChanged changed) : result_(changed) {}

    /// Null unless the file was read.
    const T* value() const { return std::get_if<0>(&result_); }
    T* value() { return std::get_if<0>(&result_); }
    const ReadFailed* failed() const { return std::get_if<1>(&result_); }
    bool changed() const { return std::holds_alternative<FileChanged>(result_); }

    bool operator==(const ContentRead&) const = default;

private:
    std::variant<T, ReadFailed, FileChanged> result_;
};

/// Opens the file for `read`, which takes it as a `const mac::Descriptor&` and returns a `std::expected<T,
/// ReadFailed>`. The value counts only if this is the file that was listed and it didn't change meanwhile.
template <class Read>
auto withVerifiedFile(const mac::UntracedReading& reading, const HashRequest& request, Read read)
    -> ContentRead<typename std::invoke_result_t<Read&, const mac::Descriptor&>::value_type> {
    auto file = reading.open(request.path);
    if (!file) return ReadFailed{file.error()};
    auto before = mac::plainFileStatus(*file);
    if (!before) return ReadFailed{before.error()};
    if (!before->isFile() || before->fileID != request.fileID || before->size != request.size) return FileChanged{};

    constexpr std::int64_t large = 256 * 1024;
    if (before->size > large) mac::UntracedReading::noteReadOnce(*file);
    auto value = read(std::as_const(*file));
    if (!value) return value.error();
    auto after = mac::plainFileStatus(*file);
    if (!after) return ReadFailed{after.error()};
    if (after->size != before->size || after->modified != before->modified) return FileChanged{};
    return std::move(*value);
}

/// Why a whole run of hashing or reading has no result.
struct ContentHashError {
    enum class Kind { cannotPreserveAccessDates, cancelled };

    Kind kind = Kind::cancelled;
    std::int32_t code = 0;

    bool isCancelled() const { return kind == Kind::cancelled; }
    bool operator==(const ContentHashError&) const = default;
};

} // namespace norvale
