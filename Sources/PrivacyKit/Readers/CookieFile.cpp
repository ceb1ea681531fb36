#include "TraceReader.h"

/// Safari's cookie file: "cook", the number of pages, the size of each, then the pages. The numbers of a page's own
/// header are the other way round.
namespace norvale::TraceReader {
namespace {

std::optional<std::uint32_t> readUInt32(std::string_view bytes, std::size_t offset, bool isBigEndian) {
    if (offset > bytes.size() || bytes.size() - offset < 4) return std::nullopt;
    std::uint32_t value = 0;
    for (std::size_t index = 0; index < 4; ++index)
        value = value << 8 | static_cast<unsigned char>(bytes[offset + (isBigEndian ? index : 3 - index)]);
    return value;
}

} // namespace

std::optional<std::int64_t> cookieCount(std::string_view bytes) {
    constexpr std::size_t sizes = 8;
    constexpr std::uint32_t pageMark = 256;
    const auto pages = readUInt32(bytes, 4, true);
    if (!bytes.starts_with("cook") || !pages || (bytes.size() - sizes) / 4 < *pages) return std::nullopt;

    std::int64_t total = 0;
    std::size_t start = sizes + std::size_t{4} * *pages;
    for (std::size_t page = 0; page < *pages; ++page) {
        const auto cookies = readUInt32(bytes, start + 4, false);
        if (!cookies || readUInt32(bytes, start, true) != pageMark) return std::nullopt;
        total += *cookies;
        start += *readUInt32(bytes, sizes + 4 * page, true);
    }
    return total;
}

} // namespace norvale::TraceReader
