/*
 * Writes JSON values as text, parses text back and reads typed values out of the result. Both
 * encoders send one Writer recursively through the value, and it appends to a single string.
 * decode() refuses deep nesting before it parses and turns the parser's exceptions into error
 * texts. JsonFields looks up one field at a time and keeps the first fault until result() is
 * asked; it holds a reference to the object, which must outlive it. The number readers in `detail`
 * check the range before they convert.
 */
#include <Data/Json.h>

#include <cmath>

namespace mac {

namespace {

/// Deeper texts are refused: nothing we read is so deep, and every walk over a value uses the stack.
constexpr int deepestNesting = 512;

struct Writer {
    bool isPretty;
    std::string text;

    void write(const Json& json, int depth = 0) {
        switch (json.type()) {
        case Json::value_t::object:
            writeMembers('{', '}', json.items(), depth, [&](const auto& item) {
                writeText(item.key());
                text += isPretty ? " : " : ":";
                write(item.value(), depth + 1);
            });
            break;
        case Json::value_t::array:
            writeMembers('[', ']', json, depth, [&](const Json& element) { write(element, depth + 1); });
            break;
        case Json::value_t::string: writeText(json.get_ref<const std::string&>()); break;
        case Json::value_t::number_integer: text += std::to_string(json.get<int64_t>()); break;
        case Json::value_t::number_unsigned: text += std::to_string(json.get<uint64_t>()); break;
        // Null, Booleans and fractions need neither layout nor escapes, so the library writes
        // them; infinity and NaN come out as `null`.
        default: text += json.dump();
        }
    }

    void writeMembers(char open, char close, const auto& members, int depth, auto writeMember) {
        text += open;
        bool isFirst = true;
        for (const auto& member : members) {
            if (!isFirst) text += ',';
            isFirst = false;
            newLine(depth + 1);
            writeMember(member);
        }
        // An empty list or object gets a blank line when pretty: at depth 0 it is `{`, two line
        // breaks and `}`.
        if (isFirst && isPretty) text += '\n';
        newLine(depth);
        text += close;
    }

    void newLine(int depth) {
        if (!isPretty) return;
        text += '\n';
        text.append(static_cast<size_t>(depth) * 2, ' ');
    }

    void writeText(const std::string& value) {
        // The repaired copy passes the same check again, so repairText() must return valid text or
        // this would not end.
        if (!isValidText(value)) return writeText(repairText(value));
        text += '"';
        for (char character : value) {
            // The two strings run in parallel: a line break has index 2 in `special`, and index 2
            // in `letters` is `n`.
            constexpr std::string_view special = "\b\t\n\f\r\"\\/", letters = "btnfr\"\\/";
            if (auto index = special.find(character); index != special.npos) {
                text += '\\';
                text += letters[index];
            } else if (static_cast<unsigned char>(character) < 0x20) {
                constexpr std::string_view digits = "0123456789abcdef";
                text += "\\u00";
                text += digits[character >> 4];
                text += digits[character & 15];
            } else {
                text += character;
            }
        }
        text += '"';
    }
};

/// Counts brackets outside texts.
bool isTooDeep(std::string_view bytes) {
    int depth = 0;
    bool isInText = false;
    for (size_t index = 0; index < bytes.size(); ++index) {
        const char character = bytes[index];
        if (isInText) {
            // Steps over the escaped character, so that `\"` doesn't end the text.
            if (character == '\\')
                ++index;
            else if (character == '"')
                isInText = false;
        } else if (character == '"') {
            isInText = true;
        } else if (character == '{' || character == '[') {
            if (++depth > deepestNesting) return true;
        } else if (character == '}' || character == ']') {
            // A stray closing bracket can take the depth below zero; the parser then refuses the
            // text at that bracket.
            --depth;
        }
    }
    return false;
}

} // namespace

std::string encodePretty(const Json& json) {
    Writer writer{.isPretty = true};
    writer.write(json);
    return std::move(writer.text);
}

std::string encodeCompact(const Json& json) {
    Writer writer{.isPretty = false};
    writer.write(json);
    return std::move(writer.text);
}

std::expected<Json, std::string> decode(std::string_view bytes) {
    if (isTooDeep(bytes)) return std::unexpected("nested too deeply");
    try {
        return Json::parse(bytes);
    } catch (const Json::exception& error) {
        // The parser's message can quote the bytes it stumbled over, and those need not be valid
        // text.
        return std::unexpected(repairText(error.what()));
    }
}

JsonFields::JsonFields(const Json& object) : object_(object) {
    // find() answers null for anything but an object, so later reads report missing fields, but
    // this first fault is the one that stays.
    if (!object.is_object()) fail(detail::wrongKind(object, "an object").error());
}

void JsonFields::fail(std::string message) {
    // An empty `fault_` means that all went well, so a message must not be empty.
    if (fault_.empty()) fault_ = std::move(message);
}

const Json* JsonFields::find(std::string_view key) const {
    if (!object_.is_object()) return nullptr;
    const auto field = object_.find(key);
    return field == object_.end() ? nullptr : &*field;
}

// The library takes a list of pairs that start with a text for an object, hence the double braces.
Json makeCase(std::string_view name, Json payload) { return Json{{std::string(name), std::move(payload)}}; }

std::expected<JsonCase, std::string> readCase(const Json& json, std::initializer_list<std::string_view> names) {
    if (!json.is_object()) return detail::wrongKind(json, "an object");
    const Json* payload = nullptr;
    std::string_view found;
    int count = 0;
    for (std::string_view name : names) {
        const auto field = json.find(name);
        if (field == json.end()) continue;
        found = name;
        payload = &*field;
        ++count;
    }
    // Keys outside `names` aren't counted, so {"failed": {}, "note": 1} is still the case
    // "failed". A count of one also means that `payload` is set.
    if (count != 1) return std::unexpected("Invalid number of keys found, expected one.");
    return JsonCase{std::string(found), *payload};
}

namespace detail {

std::unexpected<std::string> wrongKind(const Json& json, std::string_view wanted) {
    return std::unexpected("expected " + std::string(wanted) + ", found " + json.type_name());
}

std::expected<int64_t, std::string> readInteger(const Json& json) {
    // Must come first: is_number_integer() is true for unsigned numbers too, and 2^63 would turn
    // negative in the branch below. Here it fails the range check and falls through to the error.
    if (json.is_number_unsigned()) {
        const auto number = json.get<uint64_t>();
        if (std::in_range<int64_t>(number)) return static_cast<int64_t>(number);
    } else if (json.is_number_integer()) {
        return json.get<int64_t>();
    } else if (json.is_number_float()) {
        // 2.0 is a whole number to other writers.
        const double number = json.get<double>();
        // Converting a double outside the range is undefined, hence the limit. 2.5 and NaN fail
        // the first comparison, infinity the second.
        if (std::trunc(number) == number && std::abs(number) < 0x1p63) return static_cast<int64_t>(number);
    }
    return wrongKind(json, "a whole number");
}

std::expected<uint64_t, std::string> readUnsigned(const Json& json) {
    if (json.is_number_unsigned()) return json.get<uint64_t>();
    // Negative numbers and fractions such as 3.0 take this way; unsigned ones have left already,
    // so those above the signed range survive.
    const auto number = readInteger(json);
    if (!number) return std::unexpected(number.error());
    if (*number < 0) return std::unexpected("number " + std::to_string(*number) + " is out of range");
    return static_cast<uint64_t>(*number);
}

} // namespace detail

} // namespace mac
