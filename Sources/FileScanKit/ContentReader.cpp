/*
 * Reads a file's first bytes into memory in as many reads as it takes.
 */
#include "ContentReader.h"

#include <Files/ErrorCodes.h>
#include <unistd.h>

namespace norvale {

std::expected<std::vector<std::byte>, ReadFailed> readWholeFile(const mac::Descriptor& file, std::int64_t size) {
    std::vector<std::byte> bytes(static_cast<std::size_t>(size));
    for (std::size_t filled = 0; filled < bytes.size();) {
        auto count = ::read(file.get(), bytes.data() + filled, bytes.size() - filled);
        if (count < 0 && errno == EINTR) continue;
        if (count < 0) return std::unexpected(ReadFailed{mac::errorCode()});
        // The file ended before `size`. Without this case the loop would never finish; a size of 0
        // returns an empty vector without reading.
        if (count == 0) return std::unexpected(ReadFailed{mac::ErrorCode::inputOutput});
        filled += static_cast<std::size_t>(count);
    }
    return bytes;
}

} // namespace norvale
