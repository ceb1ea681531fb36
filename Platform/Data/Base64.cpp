#include <Data/Base64.h>

#include <cstdint>

namespace mac {

namespace {

constexpr std::string_view digits = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

} // namespace

std::string encodeBase64(std::string_view bytes) {
    std::string text;
    text.reserve((bytes.size() + 2) / 3 * 4);
    for (; !bytes.empty(); bytes.remove_prefix(std::min<size_t>(3, bytes.size()))) {
        uint32_t group = 0;
        for (size_t index = 0; index < 3; ++index)
            group = group << 8 | (index < bytes.size() ? static_cast<unsigned char>(bytes[index]) : 0);
        for (size_t index = 0; index < 4; ++index)
            text += index <= bytes.size() ? digits[group >> (18 - 6 * index) & 63] : '=';
    }
    return text;
}

std::string decodeBase64(std::string_view text) {
    std::string bytes;
    bytes.reserve(text.size() / 4 * 3);
    uint32_t bits = 0;
    int bitCount = 0;
    for (char character : text) {
        const size_t digit = digits.find(character);
        if (digit == digits.npos) continue;
        bits = bits << 6 | static_cast<uint32_t>(digit);
        bitCount += 6;
        if (bitCount < 8) continue;
        bitCount -= 8;
        bytes += static_cast<char>(bits >> bitCount & 0xFF);
    }
    return bytes;
}

} // namespace mac
