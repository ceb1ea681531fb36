#include <LoginItemsKit/BackgroundRecord.h>

#include <Data/PropertyList.h>

#include "Support/TempFolder.h"

#include <gmock/gmock.h>

namespace norvale {
namespace {

using mac::PropertyList;
using Dictionary = PropertyList::Dictionary;
using Uid = PropertyList::Uid;

/// An archive with one record at 10, which a test may spoil.
struct Archive {
    PropertyList::Array objects{
        "$null",
        Dictionary{{"$classname", "BTMUserStore"}},
        Dictionary{{"$classname", "ItemRecord"}},
        Dictionary{{"$classname", "NSArray"}},
        Dictionary{{"$classname", "NSURL"}},
        Dictionary{{"$class", Uid{1}}, {"records", Uid{6}}},
        Dictionary{{"$class", Uid{3}}, {"NS.objects", PropertyList::Array{Uid{10}}}},
        "8.com.example.agent",
        "Contents/Library/LaunchAgents/My%20Agent.plist",
        Dictionary{{"$class", Uid{4}}, {"NS.base", Uid{0}}, {"NS.relative", Uid{8}}},
        Dictionary{{"$class", Uid{2}},
                   {"identifier", Uid{7}},
                   {"name", Uid{0}},
                   {"url", Uid{9}},
                   {"type", 8},
                   {"disposition", 3}},
    };

    void set(std::size_t object, const std::string& key, PropertyList value) {
        objects[object].dictionary()->insert_or_assign(key, std::move(value));
    }
    std::string bytes() const {
        return PropertyList(Dictionary{{"$archiver", "NSKeyedArchiver"},
                                       {"$objects", objects},
                                       {"$top", Dictionary{{"userStore", Uid{5}}}}})
            .binary();
    }
};

struct BackgroundRecordTest : testing::Test {
    TempFolder folder;
    BackgroundRecordStore store{folder.path()};

    /// What reading a user's only file says.
    std::string reading(const std::string& bytes) {
        folder.write("BackgroundItems-v13-ANN.btm", bytes);
        const auto records = store.records({"ANN"});
        return records ? std::to_string(records->size()) : records.error();
    }
};

TEST_F(BackgroundRecordTest, ReadsRecords) {
    EXPECT_EQ(reading(Archive().bytes()), "1");
    EXPECT_EQ(store.records({"ANN", "BOB"})->front(),
              (BackgroundRecord{.identifier = "8.com.example.agent",
                                .kind = 8,
                                .disposition = 3,
                                .url = "Contents/Library/LaunchAgents/My Agent.plist"}));
    EXPECT_EQ(store.records({"BOB"})->size(), 0u);
    EXPECT_EQ(BackgroundRecordStore{folder / "none"}.records({"ANN"}).error(), "No such file or directory");
}

TEST_F(BackgroundRecordTest, RefusesWhatIsDamagedOrRefersToItself) {
    const std::vector<std::pair<std::string, std::function<void(Archive&)>>> faults{
        {"the list is one of its elements",
         [](Archive& a) { a.set(6, "NS.objects", PropertyList::Array{Uid{10}, Uid{6}}); }},
        {"the store is its own list", [](Archive& a) { a.set(5, "records", Uid{5}); }},
        {"a class is its own class", [](Archive& a) { a.objects[2] = Dictionary{{"$class", Uid{2}}}; }},
        {"a URL is its own base", [](Archive& a) { a.set(9, "NS.base", Uid{9}); }},
        {"a URL is its own text", [](Archive& a) { a.set(9, "NS.relative", Uid{9}); }},
        {"a record is its own name", [](Archive& a) { a.set(10, "name", Uid{10}); }},
        {"no identifier", [](Archive& a) { a.set(10, "identifier", Uid{0}); }},
        {"a number that is a text", [](Archive& a) { a.set(10, "type", "8"); }},
        {"an object that isn't there", [](Archive& a) { a.set(6, "NS.objects", PropertyList::Array{Uid{99}}); }},
    };
    for (const auto& [fault, spoil] : faults) {
        Archive archive;
        spoil(archive);
        EXPECT_EQ(reading(archive.bytes()), "unknown format") << fault;
    }
    EXPECT_EQ(reading("no archive"), "unknown format");
    EXPECT_EQ(reading(Archive().bytes().substr(0, 300)), "unknown format");
}

TEST(BackgroundRecord, KnowsTheNewestFileAndTheLabel) {
    EXPECT_EQ(BackgroundRecordStore::databaseFile("ANN", {"BackgroundItems-v9-ANN.btm", "BackgroundItems-v10-ANN.btm",
                                                          "BackgroundItems-v11-BOB.btm", "BackgroundItems-v-ANN.btm",
                                                          "BackgroundItems-vx-ANN.btm", "BackgroundItems-ANN.btm"}),
              "BackgroundItems-v10-ANN.btm");
    for (const auto& [identifier, label] : std::map<std::string, std::string>{
             {"16.com.example", "com.example"}, {"x.com.example", "x.com.example"}, {".com.example", ".com.example"}})
        EXPECT_EQ(BackgroundRecord{.identifier = identifier}.jobLabel(), label);
}

} // namespace
} // namespace norvale
