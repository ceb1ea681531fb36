/*
 * Keeps one value of a property list in the variant `value_`, chooses the reader for a file's
 * bytes and answers typed questions about the value. The getters return nothing for a value of
 * another kind instead of failing, so lookups can be chained with plain checks. Number getters
 * accept other number types where noted below.
 */
#include <Data/PropertyList.h>

#include <Data/PropertyListReaders.h>

namespace mac {

PropertyList::PropertyList() = default;
PropertyList::PropertyList(Dictionary dictionary) : value_(std::move(dictionary)) {}
PropertyList::PropertyList(Array array) : value_(std::move(array)) {}
PropertyList::PropertyList(std::string text) : value_(std::move(text)) {}
// `text` must not be null and counts up to its first zero byte.
PropertyList::PropertyList(const char* text) : value_(std::string(text)) {}
PropertyList::PropertyList(double value) : value_(value) {}
PropertyList::PropertyList(Date date) : value_(date) {}
PropertyList::PropertyList(Data data) : value_(std::move(data)) {}
PropertyList::PropertyList(Uid uid) : value_(uid) {}

std::expected<PropertyList, std::string> PropertyList::parse(std::string_view bytes) {
    // Comes before the conversion to text, which binary data isn't meant for.
    if (bytes.starts_with("bplist")) return readBinaryPropertyList(bytes);
    if (bytes.empty()) return std::unexpected("the file is empty");
    const std::string text = propertyListText(bytes);
    auto xml = readXmlPropertyList(text);
    // A list that is too large is refused for good, without a second attempt in the old form.
    if (xml || xml.error() == tooLarge) return xml;
    // The old form can begin with "<" too.
    auto old = readOldPropertyList(text);
    // When both readers fail, the first visible character decides whose error is told: for "
    // <plist" both positions are 2, so it is the XML reader's.
    const bool isXml = text.find_first_not_of(" \t\r\n") == text.find('<');
    return old || !isXml ? old : xml;
}

std::optional<bool> PropertyList::boolean() const {
    // The kind must match exactly: the whole number 1 isn't true.
    const bool* value = std::get_if<bool>(&value_);
    return value ? std::optional(*value) : std::nullopt;
}

std::optional<int64_t> PropertyList::integer() const {
    // Numbers held as uint64_t get no answer here; unsignedInteger() takes both kinds.
    const int64_t* value = std::get_if<int64_t>(&value_);
    return value ? std::optional(*value) : std::nullopt;
}

std::optional<uint64_t> PropertyList::unsignedInteger() const {
    if (const uint64_t* value = std::get_if<uint64_t>(&value_)) return *value;
    const int64_t* value = std::get_if<int64_t>(&value_);
    // Negative numbers are refused, as the cast would turn -1 into 2^64 - 1.
    return value && *value >= 0 ? std::optional(static_cast<uint64_t>(*value)) : std::nullopt;
}

std::optional<double> PropertyList::real() const {
    if (const double* value = std::get_if<double>(&value_)) return *value;
    // Whole numbers beyond 2^53 may be rounded: 9007199254740993 becomes 9007199254740992.
    if (const int64_t* value = std::get_if<int64_t>(&value_)) return static_cast<double>(*value);
    if (const uint64_t* value = std::get_if<uint64_t>(&value_)) return static_cast<double>(*value);
    return std::nullopt;
}

std::optional<Date> PropertyList::date() const {
    const Date* value = std::get_if<Date>(&value_);
    return value ? std::optional(*value) : std::nullopt;
}

std::optional<uint64_t> PropertyList::uid() const {
    const Uid* value = std::get_if<Uid>(&value_);
    return value ? std::optional(value->value) : std::nullopt;
}

const PropertyList* PropertyList::find(std::string_view key) const {
    const Dictionary* members = dictionary();
    // Null means either no dictionary or no such key. Otherwise the pointer leads into this value
    // and is good as long as the member stays.
    if (!members) return nullptr;
    const auto member = members->find(key);
    return member == members->end() ? nullptr : &member->second;
}

std::optional<std::string> PropertyList::text(std::string_view key) const {
    const PropertyList* value = find(key);
    return value && value->string() ? std::optional(*value->string()) : std::nullopt;
}

// Kinds are compared first, so the whole number 2 and the real number 2.0 differ.
bool PropertyList::operator==(const PropertyList& other) const { return value_ == other.value_; }

} // namespace mac
