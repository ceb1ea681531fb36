/*
 * Writes a byte count in the smallest unit whose rounded value stays below one step. Rounding is
 * done on whole numbers, and `decimal` then drops zeros at the end.
 */
#include <Text/Bytes.h>

#include <Text/Numbers.h>

namespace mac {

namespace {

struct Unit {
    const char* name;
    int fractionDigits;
};

constexpr Unit units[] = {{"kB", 0}, {"MB", 1}, {"GB", 2}, {"TB", 2}, {"PB", 2}, {"EB", 2}};
constexpr uint64_t powersOfTen[] = {1, 10, 100};

using Wide = unsigned __int128;

} // namespace

std::string byteCount(int64_t bytes, ByteStyle style) {
    if (bytes == 0) return "Zero kB";
    // INT64_MIN has no positive counterpart; being one off vanishes in the rounding.
    if (bytes < 0) return "-" + byteCount(bytes == INT64_MIN ? INT64_MAX : -bytes, style);
    if (bytes == 1) return "1 byte";

    const uint64_t step = style == ByteStyle::file ? 1000 : 1024;
    if (static_cast<uint64_t>(bytes) < step) return grouped(bytes) + " bytes";

    // Wide, because a large count times 100 overflows 64 bits.
    Wide unitSize = step;
    for (const Unit& unit : units) {
        const uint64_t scale = powersOfTen[unit.fractionDigits];
        const auto rounded = static_cast<uint64_t>((Wide(bytes) * scale + unitSize / 2) / unitSize);
        const bool isLast = &unit == std::end(units) - 1;
        // Tested after rounding: 999,999 bytes round to 1000 kB, so the next unit gives "1 MB".
        if (rounded >= step * scale && !isLast) {
            unitSize *= step;
            continue;
        }
        const double value = static_cast<double>(rounded) / static_cast<double>(scale);
        return decimal(value, unit.fractionDigits) + " " + unit.name;
    }
    return {};
}

} // namespace mac
