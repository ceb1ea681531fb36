#include <algorithm>
#include <bit>
#include <cmath>
#include <unordered_map>

#include <fmt/format.h>

#include <Data/Base64.h>
#include <Data/Match.h>
#include <Data/PropertyList.h>
#include <Data/ReferenceDate.h>
#include <Data/Utf8.h>

namespace mac {

namespace {

constexpr std::string_view xmlHead =
    "<?xml version=\"1.0\" encoding=\"UTF-8\"?>\n"
    "<!DOCTYPE plist PUBLIC \"-//Apple//DTD PLIST 1.0//EN\" \"http://www.apple.com/DTDs/PropertyList-1.0.dtd\">\n"
    "<plist version=\"1.0\">\n";

} // namespace

/// Both writers; a friend of PropertyList, as they go by the kind of each value.
struct PropertyListWriter {
    // XML

    static void writeXml(std::string& text, const PropertyList& value, size_t depth) {
        const std::string indent(depth, '\t');
        auto element = [&](std::string_view name, std::string_view contents) {
            text += fmt::format("{}<{}>{}</{}>\n", indent, name, contents, name);
        };
        auto container = [&](std::string_view name, bool isEmpty, auto writeContents) {
            if (isEmpty) {
                text += fmt::format("{}<{}/>\n", indent, name);
                return;
            }
            text += fmt::format("{}<{}>\n", indent, name);
            writeContents();
            text += fmt::format("{}</{}>\n", indent, name);
        };
        std::visit(Match{
                       [&](const PropertyList::Dictionary& dictionary) {
                           container("dict", dictionary.empty(), [&] {
                               for (const auto& [key, member] : dictionary) {
                                   text += fmt::format("{}\t<key>{}</key>\n", indent, escaped(key));
                                   writeXml(text, member, depth + 1);
                               }
                           });
                       },
                       [&](const PropertyList::Array& array) {
                           container("array", array.empty(), [&] {
                               for (const PropertyList& member : array)
                                   writeXml(text, member, depth + 1);
                           });
                       },
                       [&](const std::string& string) { element("string", escaped(string)); },
                       [&](bool flag) { text += indent + (flag ? "<true/>\n" : "<false/>\n"); },
                       [&](int64_t number) { element("integer", std::to_string(number)); },
                       [&](uint64_t number) { element("integer", std::to_string(number)); },
                       [&](double number) { element("real", fmt::format("{}", number)); },
                       [&](Date date) { element("date", encodeDate(date)); },
                       [&](const PropertyList::Data& data) { element("data", encodeBase64(data.bytes)); },
                       [&](PropertyList::Uid uid) {
                           writeXml(text, PropertyList::Dictionary{{"CF$UID", PropertyList(uid.value)}}, depth);
                       },
                   },
                   value.value_);
    }

    static std::string escaped(std::string_view bytes) {
        std::string text;
        for (char character : repairText(bytes)) {
            switch (character) {
            case '&': text += "&amp;"; break;
            case '<': text += "&lt;"; break;
            case '>': text += "&gt;"; break;
            default: text += character;
            }
        }
        return text;
    }

    // Binary: first every value gets its number, then the size of the numbers is known and the values are written.

    struct Object {
        std::variant<const PropertyList*, std::string_view> value; // a view is the key of a dictionary
        std::vector<uint64_t> references;
    };

    uint64_t collectText(std::string_view text) {
        const auto [place, isNew] = texts.try_emplace(text, objects.size());
        if (isNew) objects.push_back({.value = text});
        return place->second;
    }

    uint64_t collect(const PropertyList& value) {
        if (const std::string* text = value.string()) return collectText(*text);
        const uint64_t number = objects.size();
        objects.push_back({.value = &value});
        std::vector<uint64_t> references;
        if (const auto* array = value.array()) {
            for (const PropertyList& member : *array)
                references.push_back(collect(member));
        } else if (const auto* dictionary = value.dictionary()) {
            for (const auto& [key, member] : *dictionary)
                references.push_back(collectText(key));
            for (const auto& [key, member] : *dictionary)
                references.push_back(collect(member));
        }
        objects[number].references = std::move(references);
        return number;
    }

    std::string writeBinary(const PropertyList& top) {
        collect(top);
        referenceSize = bytesFor(objects.size());
        bytes = "bplist00";
        std::vector<uint64_t> offsets;
        for (const Object& object : objects) {
            offsets.push_back(bytes.size());
            if (const auto* text = std::get_if<std::string_view>(&object.value))
                writeText(*text);
            else
                writeObject(*std::get<const PropertyList*>(object.value), object.references);
        }
        const uint64_t offsetTable = bytes.size();
        const size_t offsetSize = bytesFor(offsetTable);
        for (uint64_t offset : offsets)
            writeNumber(offset, offsetSize);
        bytes.append(6, '\0');
        writeNumber(offsetSize, 1);
        writeNumber(referenceSize, 1);
        writeNumber(objects.size(), 8);
        writeNumber(0, 8);
        writeNumber(offsetTable, 8);
        return std::move(bytes);
    }

    void writeObject(const PropertyList& value, const std::vector<uint64_t>& references) {
        std::visit(Match{
                       [&](const PropertyList::Dictionary& dictionary) { writeMarker(0xD0, dictionary.size()); },
                       [&](const PropertyList::Array& array) { writeMarker(0xA0, array.size()); },
                       [&](const std::string& text) { writeText(text); },
                       [&](bool flag) { writeNumber(flag ? 0x09 : 0x08, 1); },
                       [&](int64_t number) { writeInteger(static_cast<uint64_t>(number)); },
                       [&](uint64_t number) {
                           // Sixteen bytes, as eight would be read with a sign.
                           writeNumber(0x14, 1);
                           writeNumber(0, 8);
                           writeNumber(number, 8);
                       },
                       [&](double number) {
                           writeNumber(0x23, 1);
                           writeNumber(std::bit_cast<uint64_t>(number), 8);
                       },
                       [&](Date date) {
                           writeNumber(0x33, 1);
                           writeNumber(std::bit_cast<uint64_t>(secondsSince2001(date)), 8);
                       },
                       [&](const PropertyList::Data& data) {
                           writeMarker(0x40, data.bytes.size());
                           bytes += data.bytes;
                       },
                       [&](PropertyList::Uid uid) {
                           const size_t size = bytesFor(uid.value);
                           writeNumber(0x80 | (size - 1), 1);
                           writeNumber(uid.value, size);
                       },
                   },
                   value.value_);
        for (uint64_t reference : references)
            writeNumber(reference, referenceSize);
    }

    void writeText(std::string_view text) {
        const bool isAscii = std::ranges::all_of(text, [](char byte) { return static_cast<signed char>(byte) >= 0; });
        if (isAscii) {
            writeMarker(0x50, text.size());
            bytes += text;
            return;
        }
        const std::u16string units = utf16(text);
        writeMarker(0x60, units.size());
        for (char16_t unit : units)
            writeNumber(unit, 2);
    }

    void writeMarker(uint64_t kind, uint64_t count) {
        writeNumber(kind | std::min<uint64_t>(count, 15), 1);
        if (count >= 15) writeInteger(count);
    }

    /// 1, 2, 4 or 8 bytes; only the longest are read with a sign.
    void writeInteger(uint64_t number) {
        const size_t size = bytesFor(number);
        writeNumber(0x10 | static_cast<uint64_t>(std::countr_zero(size)), 1);
        writeNumber(number, size);
    }

    void writeNumber(uint64_t number, size_t size) {
        for (size_t index = size; index-- > 0;)
            bytes += static_cast<char>(number >> (8 * index) & 0xFF);
    }

    static size_t bytesFor(uint64_t number) {
        return number < 0x100 ? 1 : number < 0x10000 ? 2 : number < 0x100000000 ? 4 : 8;
    }

    std::vector<Object> objects;
    std::unordered_map<std::string_view, uint64_t> texts;
    size_t referenceSize = 1;
    std::string bytes;
};

std::string PropertyList::xml() const {
    std::string text(xmlHead);
    PropertyListWriter::writeXml(text, *this, 0);
    return text + "</plist>\n";
}

std::string PropertyList::binary() const { return PropertyListWriter().writeBinary(*this); }

} // namespace mac
