#pragma once

#include <concepts>
#include <cstdint>
#include <expected>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

#include <Data/Dates.h>

namespace mac {

/// One value of a property list, with what it holds.
class PropertyList {
public:
    struct Data {
        std::string bytes;
        bool operator==(const Data&) const = default;
    };
    /// A reference inside a keyed archive.
    struct Uid {
        uint64_t value = 0;
        bool operator==(const Uid&) const = default;
    };
    using Array = std::vector<PropertyList>;
    using Dictionary = std::map<std::string, PropertyList, std::less<>>;

    /// An empty dictionary.
    PropertyList();
    PropertyList(Dictionary dictionary);
    PropertyList(Array array);
    PropertyList(std::string text);
    PropertyList(const char* text);
    PropertyList(std::same_as<bool> auto value) : value_(value) {}
    PropertyList(std::signed_integral auto value) : value_(int64_t{value}) {}
    PropertyList(std::unsigned_integral auto value)
        requires(!std::same_as<decltype(value), bool>)
    {
        if (std::in_range<int64_t>(value))
            value_ = static_cast<int64_t>(value);
        else
            value_ = uint64_t{value};
    }
    PropertyList(double value);
    PropertyList(Date date);
    PropertyList(Data data);
    PropertyList(Uid uid);

    /// Reads the XML, the binary and the old text form. As forgiving as the system's own reader: what it takes, this
    /// takes. Never crashes or hangs, whatever the bytes.
    static std::expected<PropertyList, std::string> parse(std::string_view bytes);

    /// The error of a list that may be sound but is larger or deeper than we care to read.
    static constexpr std::string_view tooLarge = "the property list is too large or nested too deeply";

    std::string xml() const;
    std::string binary() const;

    // Nothing when the value is of another kind.
    const Dictionary* dictionary() const { return std::get_if<Dictionary>(&value_); }
    Dictionary* dictionary() { return std::get_if<Dictionary>(&value_); }
    const Array* array() const { return std::get_if<Array>(&value_); }
    Array* array() { return std::get_if<Array>(&value_); }
    const std::string* string() const { return std::get_if<std::string>(&value_); }
    const Data* data() const { return std::get_if<Data>(&value_); }
    std::optional<bool> boolean() const;
    std::optional<int64_t> integer() const;
    std::optional<uint64_t> unsignedInteger() const;
    /// Any number.
    std::optional<double> real() const;
    std::optional<Date> date() const;
    std::optional<uint64_t> uid() const;

    /// The value under a key; nothing when it isn't there or this is no dictionary.
    const PropertyList* find(std::string_view key) const;
    /// The text under a key; nothing also when the value is of another kind.
    std::optional<std::string> text(std::string_view key) const;

    bool operator==(const PropertyList& other) const;

private:
    friend struct PropertyListWriter;
    /// Integers are signed; only those beyond the signed range are held as unsigned.
    std::variant<Dictionary, Array, std::string, bool, int64_t, uint64_t, double, Date, Data, Uid> value_;
};

} // namespace mac
