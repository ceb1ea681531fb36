#pragma once

#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>
#include <variant>

namespace mac {

/// What stands for a placeholder: a whole number for "%lld", a text for "%@". A text such as "1,234" counts, too.
using TextArgument = std::variant<int64_t, std::string>;

std::string localizedText(std::string_view key, std::initializer_list<TextArgument> arguments);

/// The one door for sentences that the user sees. The key is the English sentence, with the plural of what is counted;
/// the string tables (`StringTables.h`) have its singular, and other languages:
///
///     localized("Removed %lld items from %@", count, name)
///
/// "%2$@" takes the second argument, "%%" is a percent sign.
template <class... Arguments>
std::string localized(std::string_view key, const Arguments&... arguments) {
    auto argument = []<class T>(const T& value) -> TextArgument {
        if constexpr (std::integral<T>)
            return static_cast<int64_t>(value);
        else
            return std::string(value);
    };
    return localizedText(key, {argument(arguments)...});
}

} // namespace mac
