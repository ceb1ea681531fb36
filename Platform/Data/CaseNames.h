#pragma once

#include <array>
#include <cstddef>
#include <optional>
#include <string_view>
#include <type_traits>
#include <utility>

/// The names of an enumeration's cases, as files, logs and messages show them. The enumeration must be an `enum class`
/// whose cases count up from zero.
namespace mac {

namespace detail {

template <auto value>
consteval std::string_view caseName() {
    // Clang ends this text in "[value = Edition::appStore]", or in "[value = (Edition)7]" for what is no case.
    std::string_view text = __PRETTY_FUNCTION__;
    text.remove_suffix(1);
    text.remove_prefix(text.find_last_of(":)") + 1);
    return text.front() >= '0' && text.front() <= '9' ? std::string_view() : text;
}

template <class Enum, size_t index = 0>
consteval size_t caseCount() {
    if constexpr (caseName<static_cast<Enum>(index)>().empty()) {
        return index;
    } else {
        return caseCount<Enum, index + 1>();
    }
}

template <class Enum>
inline constexpr auto caseNames = []<size_t... index>(std::index_sequence<index...>) {
    return std::array<std::string_view, sizeof...(index)>{caseName<static_cast<Enum>(index)>()...};
}(std::make_index_sequence<caseCount<Enum>()>());

} // namespace detail

template <class Enum>
concept NamedCases = std::is_scoped_enum_v<Enum>;

/// "appStore" for Edition::appStore.
template <NamedCases Enum>
constexpr std::string_view caseName(Enum value) {
    return detail::caseNames<Enum>.at(static_cast<size_t>(value));
}

/// The case of exactly this name.
template <NamedCases Enum>
constexpr std::optional<Enum> caseNamed(std::string_view name) {
    const auto& names = detail::caseNames<Enum>;
    for (size_t index = 0; index < names.size(); ++index)
        if (names[index] == name) return static_cast<Enum>(index);
    return std::nullopt;
}

/// Every case, in the order of their declaration.
template <NamedCases Enum>
inline constexpr auto allCases = []<size_t... index>(std::index_sequence<index...>) {
    return std::array<Enum, sizeof...(index)>{static_cast<Enum>(index)...};
}(std::make_index_sequence<detail::caseCount<Enum>()>());

} // namespace mac
