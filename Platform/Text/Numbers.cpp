/*
 * Writes numbers with commas and a point, whatever the locale. `decimal` rounds and drops zeros,
 * then has `groupDigits` put commas into the part before the point only.
 */
#include <Text/Numbers.h>

#include <array>
#include <charconv>
#include <cmath>
#include <string_view>

namespace mac {

namespace {

std::string groupDigits(std::string_view digits) {
    std::string text;
    if (digits.starts_with('-')) {
        text = '-';
        digits.remove_prefix(1);
    }
    for (size_t index = 0; index < digits.size(); ++index) {
        // "12345" gets its comma at index 2, where 3 digits remain; index 0 is excluded so that
        // "123" doesn't start with one.
        if (index > 0 && (digits.size() - index) % 3 == 0) text += ',';
        text += digits[index];
    }
    return text;
}

} // namespace

std::string grouped(int64_t number) { return groupDigits(std::to_string(number)); }

std::string decimal(double number, int mostFractionDigits) {
    if (!std::isfinite(number)) return "–";
    // The largest double has 309 digits before the point, which leaves room for 89 after it.
    std::array<char, 400> buffer;
    const auto end = std::to_chars(buffer.data(), buffer.data() + buffer.size(), number, std::chars_format::fixed,
                                   mostFractionDigits);
    std::string_view text(buffer.data(), end.ptr);
    const size_t point = text.find('.');
    // Without a point the zeros count: 100 must not become 1.
    if (point != text.npos) {
        text = text.substr(0, text.find_last_not_of('0') + 1);
        if (text.ends_with('.')) text.remove_suffix(1);
    }
    // -0.001 with two digits gives "-0.00", trimmed to "-0".
    if (text == "-0") return "0";
    return groupDigits(text.substr(0, point)) + std::string(point < text.size() ? text.substr(point) : "");
}

std::string percent(double fraction, int mostFractionDigits) {
    return decimal(fraction * 100, mostFractionDigits) + "%";
}

} // namespace mac
