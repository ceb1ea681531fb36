#include "AtomicWrite.h"

#include "Descriptor.h"
#include "ErrorCodes.h"
#include "Path.h"

#include <cstdio>
#include <cstdlib>
#include <fcntl.h>
#include <sys/stat.h>

namespace mac {
namespace {

std::expected<void, int> writeAll(int file, std::string_view bytes) {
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
    std::string bytes(static_cast<std::size_t>(status.st_size) + 1, '\0'); // one more shows the end
    for (std::size_t filled = 0;;) {
        auto count = ::read(file.get(), bytes.data() + filled, bytes.size() - filled);
        if (count < 0 && errno == EINTR) continue;
        if (count < 0) return std::unexpected(errorCode());
        filled += static_cast<std::size_t>(count);
        if (filled > limit) return std::unexpected(errorCode(EFBIG));
        if (count == 0) {
            bytes.resize(filled);
            return bytes;
        }
        if (filled == bytes.size()) bytes.resize(filled * 2 + 4096);
    }
}

std::expected<void, int> replaceFile(const std::string& path, std::string_view bytes, unsigned permissions) {
    struct stat existing;
    if (::lstat(path.c_str(), &existing) == 0 && S_ISREG(existing.st_mode)) permissions = existing.st_mode & 07777;

    auto temporary = joined(parent(path), ".writing-XXXXXX");
    Descriptor file(::mkostemp(temporary.data(), O_CLOEXEC));
    if (!file.isOpen()) return std::unexpected(errorCode());
    auto result = writeDurably(file, bytes, permissions);
    if (result && ::rename(temporary.c_str(), path.c_str()) != 0) result = std::unexpected(errorCode());
    if (!result) ::unlink(temporary.c_str());
    return result;
}

} // namespace mac
