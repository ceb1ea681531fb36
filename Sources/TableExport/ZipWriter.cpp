/*
 * Collects a ZIP archive in two strings: one with each entry's header and data, one with the
 * directory that lists them. add() extends both in step, and finish() joins them and appends the
 * closing record. Sizes and offsets are 32-bit fields, so anything that outgrows them makes
 * finish() return nothing.
 */
#include "ZipWriter.h"

#include <array>
#include <limits>

namespace norvale {
namespace {

constexpr std::uint64_t most32 = std::numeric_limits<std::uint32_t>::max();
constexpr std::uint16_t version = 20;
// The date packs years since 1980, month and day into 7, 4 and 5 bits: 0, 1 and 1 give 0x21. Being
// fixed, it lets equal input give equal bytes.
constexpr std::uint16_t firstOfJanuary1980 = 0x0021;

// The checksum step for each possible byte, worked out at compile time so that crc32() needs one
// lookup per byte.
constexpr auto crcTable = [] {
    std::array<std::uint32_t, 256> table{};
    for (std::uint32_t i = 0; i < table.size(); ++i) {
        auto value = i;
        for (int step = 0; step < 8; ++step)
            value = (value >> 1) ^ (value & 1 ? 0xEDB88320 : 0);
        table[i] = value;
    }
    return table;
}();

void append16(std::string& bytes, std::uint64_t value) {
    // The low byte goes first, as ZIP demands: 20 becomes 14 00 in hex. Higher bits are cut off
    // silently.
    for (int shift = 0; shift < 16; shift += 8)
        bytes += static_cast<char>(value >> shift);
}

void append32(std::string& bytes, std::uint64_t value) {
    for (int shift = 0; shift < 32; shift += 8)
        bytes += static_cast<char>(value >> shift);
}

// What the header before an entry and its line in the directory have in common.
void appendDescription(std::string& bytes, std::string_view name, std::string_view data, std::uint32_t crc) {
    append16(bytes, version);
    append16(bytes, 0); // flags
    append16(bytes, 0); // stored
    append16(bytes, 0); // midnight
    append16(bytes, firstOfJanuary1980);
    append32(bytes, crc);
    // The size appears twice, as compressed and as original size, which are equal for stored data.
    append32(bytes, data.size());
    append32(bytes, data.size());
    append16(bytes, name.size());
    append16(bytes, 0); // no extra field
}

} // namespace

std::uint32_t crc32(std::string_view data) {
    std::uint32_t crc = 0xFFFFFFFF;
    for (unsigned char byte : data)
        crc = (crc >> 8) ^ crcTable[(crc ^ byte) & 0xFF];
    return ~crc;
}

void ZipWriter::add(std::string_view name, std::string_view data) {
    // Taken before anything is appended, because the directory must point to the start of the
    // entry's header.
    auto offset = local_.size();
    if (isTooLarge_ || offset + data.size() > most32) {
        // The flag is never cleared, so one refused entry makes finish() return nothing instead of
        // an archive with a gap.
        isTooLarge_ = true;
        return;
    }
    auto crc = crc32(data);
    append32(local_, 0x04034B50);
    appendDescription(local_, name, data, crc);
    local_ += name;
    local_ += data;

    append32(central_, 0x02014B50);
    append16(central_, version);
    appendDescription(central_, name, data, crc);
    append16(central_, 0); // no comment
    append16(central_, 0); // first disk
    append16(central_, 0); // internal attributes
    append32(central_, 0); // external attributes
    append32(central_, offset);
    central_ += name;
    ++count_;
}

std::optional<std::string> ZipWriter::finish() const {
    // Checked again here, since headers, names and the directory add to the data that add() has
    // measured.
    if (isTooLarge_ || count_ > 0xFFFF || local_.size() + central_.size() > most32) return {};
    std::string archive;
    // The closing record takes 22 bytes when it has no comment.
    archive.reserve(local_.size() + central_.size() + 22);
    archive += local_;
    archive += central_;
    append32(archive, 0x06054B50);
    append16(archive, 0); // this disk
    append16(archive, 0); // disk of the directory
    append16(archive, count_);
    append16(archive, count_);
    append32(archive, central_.size());
    append32(archive, local_.size());
    append16(archive, 0); // no comment
    return archive;
}

} // namespace norvale
