#include <Text/Localized.h>

#include <charconv>

namespace mac {

namespace {

/// "%lld", "%@" or one of them with a position, as in "%2$@".
struct Placeholder {
    size_t length = 0;
    size_t position = 0; // counted from 1; 0 takes the next argument
};

Placeholder readPlaceholder(std::string_view text) {
    Placeholder placeholder;
    size_t start = 1;
    size_t position = 0;
    const auto number = std::from_chars(text.data() + 1, text.data() + text.size(), position);
    const auto afterNumber = static_cast<size_t>(number.ptr - text.data());
    if (number.ec == std::errc() && text.substr(afterNumber).starts_with('$')) {
        placeholder.position = position;
        start = afterNumber + 1;
    }
    for (std::string_view kind : {"lld", "@"})
        if (text.substr(start).starts_with(kind)) placeholder.length = start + kind.size();
    return placeholder;
}

std::string shown(const TextArgument& argument) {
    if (const auto* number = std::get_if<int64_t>(&argument)) return std::to_string(*number);
    return std::get<std::string>(argument);
}

} // namespace

std::string localizedText(std::string_view key, std::initializer_list<TextArgument> arguments) {
    std::string text;
    size_t next = 0;
    while (!key.empty()) {
        const size_t sign = std::min(key.find('%'), key.size());
        text += key.substr(0, sign);
        key.remove_prefix(sign);
        if (key.empty()) break;

        if (key.starts_with("%%")) {
            text += '%';
            key.remove_prefix(2);
            continue;
        }
        const Placeholder placeholder = readPlaceholder(key);
        const size_t index = placeholder.position > 0 ? placeholder.position - 1 : next;
        if (placeholder.length == 0 || index >= arguments.size()) {
            text += '%';
            key.remove_prefix(1);
            continue;
        }
        if (placeholder.position == 0) ++next;
        text += shown(arguments.begin()[index]);
        key.remove_prefix(placeholder.length);
    }
    return text;
}

} // namespace mac
