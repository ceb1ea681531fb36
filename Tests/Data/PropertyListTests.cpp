/*
 * Feeds the property list parser with its own output, with the many forms of healthy files, with
 * broken ones and with ones built to exhaust it. everyKind supplies the round trip and the binary
 * file that is then cut or altered. Two helpers build bytes by hand that the writer does not give:
 * sixteenBit for UTF-16 text, and chain for deeply nested binary lists. Healthy forms have to give
 * equal values, while bad ones must give an error and never a crash.
 */
#include <gtest/gtest.h>

#include <Data/PropertyList.h>

using namespace mac;

namespace {

using Dictionary = PropertyList::Dictionary;
using Array = PropertyList::Array;

// The values are chosen for their sizes: 300, 70000 and 1 << 40 need two, four and eight bytes in
// the binary form, and the text of 70000 characters needs a long length. The data is given its
// length of 5, as its zero byte would otherwise end it.
const PropertyList everyKind = Dictionary{
    {"array", Array{1, -5, INT64_MIN, UINT64_MAX, 300, 70000, uint64_t{1} << 40}},
    {"bool", Array{true, false}},
    {"data", PropertyList::Data{std::string("\0\xFF<a>", 5)}},
    {"date", decodeDate("2026-01-31T10:00:00Z").value()},
    {"empty", Array{Dictionary{}, Array{}, ""}},
    {"real", 1.25},
    {"text", "a <b> & é 🎉"},
    {"long", std::string(70000, 'x')},
    {"uid", PropertyList::Uid{300}},
    {"ключ", "value"},
};

// Puts the byte order mark first and a zero byte beside each character, so 'a' becomes 00 61 or 61
// 00. This works for ASCII only.
std::string sixteenBit(std::string_view text, bool isBigEndian) {
    std::string bytes = isBigEndian ? "\xFE\xFF" : "\xFF\xFE";
    for (char character : text)
        bytes += isBigEndian ? std::string{'\0', character} : std::string{character, '\0'};
    return bytes;
}

TEST(PropertyList, readsWhatItWrites) {
    EXPECT_EQ(PropertyList::parse(everyKind.xml()).value(), everyKind);
    EXPECT_EQ(PropertyList::parse(everyKind.binary()).value(), everyKind);
}

// Whoever reads more strictly than the system takes healthy settings for broken ones.
TEST(PropertyList, takesEveryHealthyForm) {
    const PropertyList expected = Dictionary{{"a", "1"}, {"b", Array{"x y", "z"}}};
    const std::string dict = "<dict><key>a</key><string>1</string><key>b</key><array><string>x y</string>"
                             "<string>z</string></array></dict>";
    // The same dictionary as bare XML, with prolog, comments, CDATA and character references, in
    // UTF-16, and in the old text form with and without its outer braces.
    const std::string healthy[] = {
        dict,
        "<plist version=\"1.0\">" + dict + "</plist>",
        "\n " + dict,
        "\xEF\xBB\xBF<?xml version='1.0'?><!DOCTYPE plist [<!ELEMENT a (b)>]><!-- c > --><plist>" + dict +
            "</plist>\n\n",
        "<dict ><key>a</key><string><![CDATA[1]]></string><key>b</key><array><string>x&#32;y</string>"
        "<string>&#x7A;</string></array></dict>",
        sixteenBit(dict, true),
        sixteenBit(dict, false),
        "{ a = 1; b = (\"x y\", z); }",
        "// settings\n{ \"a\" = '1'; /* list */ b = ('x y', z, ) }",
        "\"a\" = \"\\061\";\nb = (\"x\\U0020y\", z,);\n",
    };
    for (const std::string& text : healthy) {
        const auto list = PropertyList::parse(text);
        ASSERT_TRUE(list) << text << ": " << list.error();
        EXPECT_EQ(*list, expected) << text;
    }
    // Spaces between the hex digits are skipped, so <0fbd 77> gives three bytes.
    EXPECT_EQ(PropertyList::parse("{ bytes = <0fbd 77>; }").value().find("bytes")->data()->bytes, "\x0F\xBD\x77");
    EXPECT_EQ(PropertyList::parse(" \n").value(), PropertyList());
    // Month 0 of 2026 counts as December 2025, whereas month 99 is refused further down.
    EXPECT_EQ(PropertyList::parse("<date>2026-00-31T10:00:00Z</date>").value(),
              decodeDate("2025-12-31T10:00:00Z").value());
    for (const std::string year : {"2147483647", "99999999999"}) // macOS itself writes the first
        EXPECT_EQ(PropertyList::parse("<date>" + year + "-07-28T00:00:00Z</date>").value(), Date::max()) << year;
}

TEST(PropertyList, refusesBrokenFiles) {
    const std::string binary = everyKind.binary();
    std::string wrongTop = binary;
    // The file ends with the number of the top object and the start of the offset table, eight
    // bytes each. The ninth byte from the end is thus the lowest of the top object's number, and
    // there is no object 99.
    wrongTop[wrongTop.size() - 9] = 99;
    const std::string broken[] = {
        "",
        std::string(100, '\0'),
        "not a property list",
        "<plist><dict><key>a</key><string>1</string>",
        "<dict><key>a</key></dict>",
        "<dict><string>a</string></dict>",
        "<dict><key>a</key><integer>x</integer></dict>",
        "<date>2026--2147483648-01T00:00:00Z</date>",
        "<date>2026-99-01T00:00:00Z</date>",
        "{ a = 1; b = ",
        "{ a = 1 b = 2; }",
        binary.substr(0, binary.size() - 1),
        binary.substr(0, 40),
        "bplist00",
        wrongTop,
    };
    for (const std::string& bytes : broken)
        EXPECT_FALSE(PropertyList::parse(bytes)) << bytes.substr(0, 60);
}

/// A binary list of `count` arrays, each holding the next one `width` times.
std::string chain(uint16_t count, uint8_t width) {
    std::string bytes = "bplist00", offsets;
    // Writes the highest byte first: number(300, 2) gives 01 2C.
    auto number = [](uint64_t value, int size) {
        std::string text;
        while (size-- > 0)
            text += static_cast<char>(value >> (8 * size) & 0xFF);
        return text;
    };
    for (uint16_t index = 0; index < count; ++index) {
        offsets += number(bytes.size(), 4);
        // The upper half of the byte marks an array and the lower half holds its count, so width
        // has to stay below 15. The last array is empty and ends the chain.
        bytes += static_cast<char>(0xA0 | (index + 1 < count ? width : 0));
        for (int copy = 0; index + 1 < count && copy < width; ++copy)
            bytes += number(index + 1u, 2);
    }
    const size_t table = bytes.size();
    // The closing 32 bytes: six zeros, the sizes of an offset and of a reference, the number of
    // objects, the top object, and where the offsets start.
    return bytes + offsets + std::string(6, '\0') + number(4, 1) + number(2, 1) + number(count, 8) + number(0, 8) +
           number(table, 8);
}

TEST(PropertyList, survivesHostileFiles) {
    std::string deepXml, deepText;
    for (int index = 0; index < 200000; ++index) {
        deepXml += "<array>";
        deepText += "(";
    }
    // chain(60, 2) has only 60 objects, but each holds the next one twice, so unfolding it would
    // give 2^59 copies of the last. The others are too deep. The error must be tooLarge, which
    // shows that the limit stopped them.
    for (const std::string& bytes : {deepXml, deepText, chain(60000, 1), chain(60, 2)})
        EXPECT_EQ(PropertyList::parse(bytes).error(), PropertyList::tooLarge);

    // A dictionary that claims 2^63 - 1 entries in a file of 51 bytes. Its count must be checked
    // against the file's length without overflowing.
    std::string hugeCount = "bplist00\xDF\x13\x7F\xFF\xFF\xFF\xFF\xFF\xFF\xFF\x08";
    hugeCount += std::string(6, '\0') + "\x01\x01" + std::string(7, '\0') + "\x01" + std::string(15, '\0') + "\x12";
    EXPECT_FALSE(PropertyList::parse(hugeCount));

    // Every byte of a sound file changed, one after another: any answer will do.
    const std::string sound = PropertyList(Dictionary{{"a", Array{1, "é", 2.5}}, {"b", Dictionary{}}}).binary();
    for (size_t index = 0; index < sound.size(); ++index) {
        for (int value = 0; value < 256; ++value) {
            std::string changed = sound;
            changed[index] = static_cast<char>(value);
            (void)PropertyList::parse(changed);
        }
    }
}

} // namespace
