#include <Data/FileURL.h>

#include <cctype>

namespace mac {

namespace {

constexpr std::string_view scheme = "file://";

bool isPlainInPath(char character) {
    constexpr std::string_view marks = "/-._~!$&'()*+,=:@";
    const auto byte = static_cast<unsigned char>(character);
    return byte < 0x80 && (std::isalnum(byte) || marks.find(character) != marks.npos);
}

int hexValue(char digit) {
    if (digit >= '0' && digit <= '9') return digit - '0';
    if (digit >= 'A' && digit <= 'F') return digit - 'A' + 10;
    if (digit >= 'a' && digit <= 'f') return digit - 'a' + 10;
    return -1;
}

} // namespace

std::string percentEncode(std::string_view bytes, bool (*isPlain)(char)) {
    constexpr std::string_view digits = "0123456789ABCDEF";
    std::string text;
    text.reserve(bytes.size());
    for (char character : bytes) {
        if (isPlain(character)) {
            text += character;
            continue;
        }
        const auto byte = static_cast<unsigned char>(character);
        text += '%';
        text += digits[byte >> 4];
        text += digits[byte & 15];
    }
    return text;
}

std::optional<std::string> percentDecode(std::string_view text) {
    std::string bytes;
    bytes.reserve(text.size());
    for (size_t index = 0; index < text.size(); ++index) {
        if (text[index] != '%') {
            bytes += text[index];
            continue;
        }
        if (index + 2 >= text.size()) return std::nullopt;
        const int high = hexValue(text[index + 1]), low = hexValue(text[index + 2]);
        if (high < 0 || low < 0) return std::nullopt;
        bytes += static_cast<char>(high * 16 + low);
        index += 2;
    }
    return bytes;
}

std::string fileURL(std::string_view path, bool isFolder) {
    std::string url = std::string(scheme) + percentEncode(path, isPlainInPath);
    if (isFolder && !url.ends_with('/')) url += '/';
    return url;
}

std::optional<std::string> pathFromURL(std::string_view url) {
    if (!url.starts_with(scheme)) return std::nullopt;
    url.remove_prefix(scheme.size());
    if (url.starts_with("localhost/")) url.remove_prefix(std::string_view("localhost").size());
    if (!url.starts_with('/')) return std::nullopt;
    url = url.substr(0, url.find_first_of("?#"));

    auto path = percentDecode(url);
    if (!path || path->find('\0') != path->npos) return std::nullopt;
    while (path->size() > 1 && path->ends_with('/'))
        path->pop_back();
    return path;
}

bool isFolderURL(std::string_view url) { return url.ends_with('/'); }

} // namespace mac
