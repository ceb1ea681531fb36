/*
 * Checks the JSON layer from both sides: the exact text it writes, and which text it reads or
 * refuses. Item stands for a type of the app and goes through toJson and fromJson, where
 * JsonFields collects the fields and their faults. The last test deals with file addresses, which
 * must carry paths that are not even valid UTF-8.
 */
#include <gtest/gtest.h>

#include <Data/FileURL.h>
#include <Data/Json.h>

using namespace mac;

namespace {

enum class Edition { appStore, direct };

struct Item {
    std::string name;
    uint64_t device = 0;
    Edition edition = Edition::direct;
    std::optional<Date> date;

    Json toJson() const {
        Json json{{"name", name}, {"device", device}, {"edition", mac::toJson(edition)}};
        putOptional(json, "date", date);
        return json;
    }

    // device and edition are required although Item has defaults for them; only the date may be
    // left out.
    static std::expected<Item, std::string> fromJson(const Json& json) {
        JsonFields fields(json);
        return fields.result(Item{.name = fields.required<std::string>("name"),
                                  .device = fields.required<uint64_t>("device"),
                                  .edition = fields.required<Edition>("edition"),
                                  .date = fields.optional<Date>("date")});
    }
};

TEST(Json, writesTheFormOfFiles) {
    // Keys come out in alphabetical order, slashes are escaped, and a byte that is not UTF-8
    // becomes the replacement character. An empty list still takes three lines.
    const Json json{{"url", "file:///a"}, {"list", {1, 2}}, {"empty", Json::array()}, {"bad", "a\xFF"}};
    EXPECT_EQ(encodePretty(json), "{\n"
                                  "  \"bad\" : \"a\uFFFD\",\n"
                                  "  \"empty\" : [\n\n  ],\n"
                                  "  \"list\" : [\n    1,\n    2\n  ],\n"
                                  "  \"url\" : \"file:\\/\\/\\/a\"\n"
                                  "}");
    EXPECT_EQ(encodeCompact(Json{{"a", "b/c"}}), "{\"a\":\"b\\/c\"}");
    // Control characters below 0x20 are escaped, but 0x7F and é are written as they are.
    EXPECT_EQ(encodeCompact("\"\\\n\x1F\x7F é"), R"("\"\\\n\u001f)"
                                                 "\x7F é\"");
}

TEST(Json, carriesValuesOfOurOwnWithoutLoss) {
    // The largest 64-bit number would lose digits as a double and would not fit a signed integer,
    // so it shows that neither is used on the way. The quotes and the line break test the
    // escaping.
    const std::vector<Item> items{{.name = "a \"quoted\" \n", .device = UINT64_MAX, .edition = Edition::appStore},
                                  {.name = "b", .date = decodeDate("2026-01-31T10:00:00Z")}};
    const auto read = fromJson<std::vector<Item>>(decode(encodePretty(toJson(items))).value());
    ASSERT_TRUE(read) << read.error();
    EXPECT_EQ(read->at(0).name, items[0].name);
    EXPECT_EQ(read->at(0).device, UINT64_MAX);
    EXPECT_EQ(read->at(0).edition, Edition::appStore);
    EXPECT_FALSE(read->at(0).date);
    EXPECT_EQ(read->at(1).date, items[1].date);
}

TEST(Json, namesTheFaultOfAField) {
    // A fault is reported with the place in the list and then the field. Only the first one
    // counts: the first two cases lack the edition too, but name is the one reported.
    const struct {
        const char* text;
        const char* error;
    } cases[] = {
        {R"([{"device": 1}])", "[0]: \"name\" is missing"},
        {R"([{"name": 5, "device": 1}])", "[0]: name: expected a text, found number"},
        {R"([{"name": "", "device": -1}])", "[0]: device: number -1 is out of range"},
        {R"([{"name": "", "device": 1, "edition": "Direct"}])", "[0]: edition: \"Direct\" is not a valid value"},
        {R"({})", "expected a list, found object"},
    };
    for (const auto& [text, error] : cases) {
        const auto read = fromJson<std::vector<Item>>(decode(text).value());
        ASSERT_FALSE(read) << text;
        EXPECT_EQ(read.error(), error);
    }
}

TEST(Json, refusesWhatItCannotRead) {
    // The last input is a million open brackets. It must be refused without running out of stack,
    // as a parser that calls itself for each level would.
    for (const std::string& bytes :
         {std::string("{\"a\":"), std::string("\xFF"), std::string(), std::string(1000000, '[')})
        EXPECT_FALSE(decode(bytes));
    // Brackets inside a text are not levels and must not count as such.
    EXPECT_TRUE(decode("\"[[[[\""));
}

TEST(Json, readsEnumerationsWithPayloads) {
    // A case is an object whose single key is its name and whose value is its payload, here
    // {"failed":{"code":2}}.
    const Json failed = makeCase("failed", {{"code", 2}});
    EXPECT_EQ(encodeCompact(failed), "{\"failed\":{\"code\":2}}");
    const auto read = readCase(failed, {"done", "failed"});
    ASSERT_TRUE(read);
    EXPECT_EQ(read->name, "failed");
    EXPECT_EQ(read->payload.at("code"), 2);
    // No key, an unknown key and two known keys all give the same error.
    for (const char* wrong : {"{}", "{\"other\":{}}", "{\"done\":{},\"failed\":{}}"})
        EXPECT_EQ(readCase(decode(wrong).value(), {"done", "failed"}).error(),
                  "Invalid number of keys found, expected one.");
}

TEST(FileURLs, carryAnyPathByteForByte) {
    const std::string path = "/Users/ann/a b%20#?;\xFF\xC3\xA9";
    // A percent sign in the path is encoded itself, so "%20" becomes "%2520" and is not read back
    // as a space. The second argument adds the slash of a folder, which reading drops again.
    EXPECT_EQ(fileURL(path, true), "file:///Users/ann/a%20b%2520%23%3F%3B%FF%C3%A9/");
    EXPECT_EQ(pathFromURL(fileURL(path, true)), path);
    EXPECT_EQ(pathFromURL("file://localhost/a"), "/a");
    EXPECT_EQ(pathFromURL("file:///"), "/");
    // Slashes at the end are dropped, but the root keeps its only one.
    EXPECT_EQ(pathFromURL("file:///a//"), "/a");
    // Refused are other schemes, a bare path, a foreign host, broken escapes and an encoded zero
    // byte, which no path can hold.
    for (const char* wrong : {"https://a/b", "/a", "file://server/a", "file:///a%2", "file:///a%zz", "file:///a%00b"})
        EXPECT_FALSE(pathFromURL(wrong)) << wrong;
}

} // namespace
