/*
 * Reads whole files and writes them so that a reader finds either the old content or the new. A
 * replacement is written and synced under a temporary name in the target's folder, and only then
 * renamed over the target. A failed save removes its temporary file; one that was killed leaves it
 * behind, for the cleanup to find by its name prefix and age. Appending works in place instead,
 * one thread at a time.
 */
#include "AtomicWrite.h"

#include "Attributes.h"
#include "ChosenFiles.h"
#include "ErrorCodes.h"
#include "Listing.h"
#include "Path.h"

#include <cstdio>
#include <cstdlib>
#include <fcntl.h>
#include <mutex>
#include <sys/stat.h>

namespace mac {
namespace {

// Names the temporary files and finds them again for removal, so both must use the same prefix.
constexpr std::string_view unfinished = ".writing-";

std::expected<void, int> writeAll(int file, std::string_view bytes) {
    // One write may take only part of the bytes: if 4 of 10 are taken, the next round offers the
    // other 6. An interruption by a signal took nothing and is tried again.
    while (!bytes.empty()) {
        auto count = ::write(file, bytes.data(), bytes.size());
        if (count < 0 && errno == EINTR) continue;
        if (count < 0) return std::unexpected(errorCode());
        bytes.remove_prefix(static_cast<std::size_t>(count));
    }
    return {};
}

std::expected<void, int> writeDurably(const Descriptor& file, std::string_view bytes, unsigned permissions) {
    if (auto written = writeAll(file.get(), bytes); !written) return written;
    // The mode is set explicitly because a file from `mkostemp` is open to its owner only. The
    // sync has to come before the caller's rename, or after a crash the new name could stand for
    // content that never reached the disk.
    if (::fchmod(file.get(), permissions) != 0 || ::fsync(file.get()) != 0) return std::unexpected(errorCode());
    return {};
}

} // namespace

std::expected<std::string, int> readFile(const std::string& path, std::size_t limit) {
    Descriptor file(::open(path.c_str(), O_RDONLY | O_CLOEXEC | O_NONBLOCK)); // a pipe must not block
    struct stat status;
    if (!file.isOpen() || ::fstat(file.get(), &status) != 0) return std::unexpected(errorCode());
    if (S_ISDIR(status.st_mode)) return std::unexpected(ErrorCode::isDirectory);
    if (!S_ISREG(status.st_mode)) return std::unexpected(ErrorCode::invalidArgument);

    if (static_cast<std::size_t>(status.st_size) > limit) return std::unexpected(errorCode(EFBIG));
    // For a file of 10 bytes the buffer has 11: the first read fills 10, the second returns 0 and
    // ends the loop without growing it.
    std::string bytes(static_cast<std::size_t>(status.st_size) + 1, '\0'); // one more shows the end
    for (std::size_t filled = 0;;) {
        auto count = ::read(file.get(), bytes.data() + filled, bytes.size() - filled);
        if (count < 0 && errno == EINTR) continue;
        if (count < 0) return std::unexpected(errorCode());
        filled += static_cast<std::size_t>(count);
        // Checked again after each read, as the file may grow after its size was taken.
        if (filled > limit) return std::unexpected(errorCode(EFBIG));
        if (count == 0) {
            bytes.resize(filled);
            return bytes;
        }
        // Reached when the file holds more than its size told. With a told size of 0 the buffer
        // grows from 1 byte to 4098.
        if (filled == bytes.size()) bytes.resize(filled * 2 + 4096);
    }
}

std::expected<void, int> replaceFile(const std::string& chosen, std::string_view bytes, unsigned permissions) {
    const auto path = placeToWrite(chosen);
    struct stat existing;
    if (::lstat(path.c_str(), &existing) == 0 && S_ISREG(existing.st_mode)) permissions = existing.st_mode & 07777;

    // It must lie beside the target, since a rename can't cross volumes.
    auto temporary = joined(parent(path), std::string(unfinished) + "XXXXXX");
    Descriptor file(::mkostemp(temporary.data(), O_CLOEXEC));
    if (!file.isOpen()) return std::unexpected(errorCode());
    auto result = writeDurably(file, bytes, permissions);
    if (result && ::rename(temporary.c_str(), path.c_str()) != 0) result = std::unexpected(errorCode());
    if (!result) ::unlink(temporary.c_str());
    return result;
}

std::expected<void, int> exchange(const std::string& path, const std::string& other) {
    if (::renameat2(AT_FDCWD, path.c_str(), AT_FDCWD, other.c_str(), RENAME_EXCHANGE) != 0)
        return std::unexpected(errorCode());
    return {};
}

void removeUnfinishedFiles(const std::string& folder) {
    auto names = namesInFolder(folder);
    if (!names) return;
    for (const auto& name : *names) {
        if (!name.starts_with(unfinished)) continue;
        auto path = joined(folder, name);
        auto status = fileStatus(path);
        // The age spares the temporary files of saves that may still be running, perhaps in
        // another process.
        if (status && status->isFile() && status->modified < now() - std::chrono::days(1)) ::unlink(path.c_str());
    }
}

void appendLine(const Descriptor& file, std::string_view line) {
    static std::mutex mutex; // a line that is being written looks like one that was cut off
    std::lock_guard lock(mutex);
    struct stat status;
    // Stays a line break if the file is empty or can't be read, so no blank line is put in front.
    char last = '\n';
    if (::fstat(file.get(), &status) == 0 && status.st_size > 0)
        (void)!::pread(file.get(), &last, 1, status.st_size - 1);
    (void)writeAll(file.get(), last == '\n' ? std::string(line) : "\n" + std::string(line));
}

} // namespace mac
