#pragma once

#include <concepts>
#include <cstdint>
#include <expected>
#include <initializer_list>
#include <limits>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include <nlohmann/json.hpp>

#include <Data/CaseNames.h>
#include <Data/Dates.h>
#include <Data/JsonForward.h>
#include <Data/Utf8.h>
#include <Data/Uuid.h>

namespace mac {

/// For people and files: two spaces, sorted keys, `"key" : value`, slashes written as `\/`. Invalid text is repaired.
std::string encodePretty(const Json& json);

/// For messages between programs: no white space, slashes written as `\/`. Invalid text is repaired.
std::string encodeCompact(const Json& json);

/// The error says what is wrong and where. Never throws, whatever the bytes.
std::expected<Json, std::string> decode(std::string_view bytes);

/// A type of our own joins in with `Json toJson() const` and `static std::expected<T, std::string> fromJson(const
/// Json&)`.
template <class T>
concept JsonCodable = requires(const T& value, const Json& json) {
    { value.toJson() } -> std::convertible_to<Json>;
    { T::fromJson(json) } -> std::convertible_to<std::expected<T, std::string>>;
};

/// Text, numbers, Booleans, dates, identifiers, enumerations (by the name of the case), JsonCodable types and lists of
/// all these.
template <class T>
Json toJson(const T& value);
template <class T>
std::expected<T, std::string> fromJson(const Json& json);

/// Reads the fields of an object one after another and remembers the first fault:
///
///     JsonFields fields(json);
///     const auto trashed = fields.required<std::string>("trashed");
///     return fields.result(TrashedItem{.trashed = trashed, .bytes = fields.required<std::int64_t>("bytes")});
class JsonFields {
public:
    explicit JsonFields(const Json& object);

    /// An empty value after a fault.
    template <class T>
    T required(std::string_view key);

    /// Nothing when the field is absent or null; a field of the wrong kind is a fault.
    template <class T>
    std::optional<T> optional(std::string_view key);

    /// For faults that only the caller sees.
    void fail(std::string message);

    template <class T>
    std::expected<T, std::string> result(T value) const;

private:
    const Json* find(std::string_view key) const;

    const Json& object_;
    std::string fault_;
};

/// Adds a field that is left out when there is no value.
template <class T>
void putOptional(Json& object, const char* key, const std::optional<T>& value);

/// An enumeration with payloads is an object with one key, the name of the case: {"failed": {"code": 2}}. A payload
/// without a label stands under "_0".
Json makeCase(std::string_view name, Json payload = Json::object());

struct JsonCase {
    std::string name;
    Json payload;
};

/// Fails unless exactly one key is among `names`.
std::expected<JsonCase, std::string> readCase(const Json& json, std::initializer_list<std::string_view> names);

/// The same for the cases of an enumeration.
template <NamedCases Enum>
std::expected<JsonCase, std::string> readCase(const Json& json) {
    return [&]<size_t... index>(std::index_sequence<index...>) {
        return readCase(json, {caseName(allCases<Enum>[index])...});
    }(std::make_index_sequence<allCases<Enum>.size()>());
}

// The templates' bodies.

namespace detail {

template <class T>
inline constexpr bool isList = false;
template <class T>
inline constexpr bool isList<std::vector<T>> = true;

std::expected<int64_t, std::string> readInteger(const Json& json);
std::expected<uint64_t, std::string> readUnsigned(const Json& json);
std::unexpected<std::string> wrongKind(const Json& json, std::string_view wanted);

template <std::integral T>
std::expected<T, std::string> readInteger(const Json& json) {
    const auto number = [&] {
        if constexpr (std::unsigned_integral<T>)
            return readUnsigned(json);
        else
            return readInteger(json);
    }();
    if (!number) return std::unexpected(number.error());
    if (!std::in_range<T>(*number)) return std::unexpected("number " + std::to_string(*number) + " is out of range");
    return static_cast<T>(*number);
}

} // namespace detail

template <class T>
Json toJson(const T& value) {
    if constexpr (requires { value.toJson(); }) {
        return value.toJson();
    } else if constexpr (NamedCases<T>) {
        return std::string(caseName(value));
    } else if constexpr (std::same_as<T, Date>) {
        return encodeDate(value);
    } else if constexpr (std::same_as<T, Uuid>) {
        return value.text();
    } else if constexpr (detail::isList<T>) {
        Json list = Json::array();
        for (const auto& element : value)
            list.push_back(toJson<typename T::value_type>(element));
        return list;
    } else {
        return value;
    }
}

template <class T>
std::expected<T, std::string> fromJson(const Json& json) {
    if constexpr (requires { T::fromJson(json); }) {
        return T::fromJson(json);
    } else if constexpr (std::same_as<T, Json>) {
        return json;
    } else if constexpr (std::same_as<T, bool>) {
        if (!json.is_boolean()) return detail::wrongKind(json, "a Boolean");
        return json.get<bool>();
    } else if constexpr (std::integral<T>) {
        return detail::readInteger<T>(json);
    } else if constexpr (std::floating_point<T>) {
        if (!json.is_number()) return detail::wrongKind(json, "a number");
        return json.get<T>();
    } else if constexpr (detail::isList<T>) {
        if (!json.is_array()) return detail::wrongKind(json, "a list");
        T list;
        for (const Json& element : json) {
            auto value = fromJson<typename T::value_type>(element);
            if (!value) return std::unexpected("[" + std::to_string(list.size()) + "]: " + value.error());
            list.push_back(std::move(*value));
        }
        return list;
    } else {
        if (!json.is_string()) return detail::wrongKind(json, "a text");
        const auto& text = json.get_ref<const std::string&>();
        std::optional<T> value;
        if constexpr (NamedCases<T>) {
            value = caseNamed<T>(text);
        } else if constexpr (std::same_as<T, Date>) {
            value = decodeDate(text);
        } else if constexpr (std::same_as<T, Uuid>) {
            value = Uuid::parse(text);
        } else {
            value = T(text);
        }
        if (!value) return std::unexpected("\"" + text + "\" is not a valid value");
        return std::move(*value);
    }
}

template <class T>
T JsonFields::required(std::string_view key) {
    const Json* field = find(key);
    if (!field) {
        fail("\"" + std::string(key) + "\" is missing");
        return T();
    }
    auto value = fromJson<T>(*field);
    if (value) return std::move(*value);
    fail(std::string(key) + ": " + value.error());
    return T();
}

template <class T>
std::optional<T> JsonFields::optional(std::string_view key) {
    const Json* field = find(key);
    if (!field || field->is_null()) return std::nullopt;
    return required<T>(key);
}

template <class T>
std::expected<T, std::string> JsonFields::result(T value) const {
    if (!fault_.empty()) return std::unexpected(fault_);
    return value;
}

template <class T>
void putOptional(Json& object, const char* key, const std::optional<T>& value) {
    if (value) object[key] = toJson(*value);
}

} // namespace mac
