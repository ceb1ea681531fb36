#include <Data/PropertyListReaders.h>

#include <Data/Utf8.h>

namespace mac {

namespace {

enum class Order { bigEndian, littleEndian };

/// Units of two or four bytes.
std::string decodeWide(std::string_view bytes, size_t unitSize, Order order) {
    auto unitAt = [&](size_t start) {
        char32_t unit = 0;
        for (size_t index = 0; index < unitSize; ++index) {
            const size_t place = order == Order::bigEndian ? index : unitSize - 1 - index;
            unit = unit << 8 | static_cast<unsigned char>(bytes[start + place]);
        }
        return unit;
    };
    std::string text;
    for (size_t index = 0; index + unitSize <= bytes.size(); index += unitSize) {
        char32_t codePoint = unitAt(index);
        const bool isFirstHalf = unitSize == 2 && codePoint >= 0xD800 && codePoint < 0xDC00;
        if (isFirstHalf && index + 4 <= bytes.size()) {
            const char32_t second = unitAt(index + 2);
            if (second >= 0xDC00 && second < 0xE000) {
                codePoint = 0x10000 + ((codePoint - 0xD800) << 10) + (second - 0xDC00);
                index += 2;
            }
        }
        appendCodePoint(text, codePoint);
    }
    return text;
}

struct Encoding {
    std::string_view firstBytes;
    size_t markLength; // of the byte-order mark, which isn't part of the text
    size_t unitSize;
    Order order;
};

using namespace std::string_view_literals;

constexpr Encoding encodings[] = {
    {"\0\0\xFE\xFF"sv, 4, 4, Order::bigEndian}, {"\xFF\xFE\0\0"sv, 4, 4, Order::littleEndian},
    {"\xFE\xFF"sv, 2, 2, Order::bigEndian},     {"\xFF\xFE"sv, 2, 2, Order::littleEndian},
    {"\0<"sv, 0, 2, Order::bigEndian},          {"<\0"sv, 0, 2, Order::littleEndian},
};

} // namespace

std::string propertyListText(std::string_view bytes) {
    for (const Encoding& encoding : encodings)
        if (bytes.starts_with(encoding.firstBytes))
            return decodeWide(bytes.substr(encoding.markLength), encoding.unitSize, encoding.order);
    if (bytes.starts_with("\xEF\xBB\xBF")) bytes.remove_prefix(3);
    return repairText(bytes);
}

} // namespace mac
