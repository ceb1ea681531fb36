/*
 * Drives the switcher for apps that open at login against an in-memory set and a real JSON file of
 * removals, then checks the ledger that marks items as new. The switcher tests call turn, which
 * runs the asynchronous switch to its end, and then compare what the list holds with what the
 * store holds. The ledger test hands in its own times, so it never has to wait.
 */
#include <LoginItemsKit/Log.h>
#include <LoginItemsKit/LoginItemLedger.h>
#include <LoginItemsKit/LoginItemSwitcher.h>

#include <Data/Json.h>

#include "Support/TempFolder.h"

#include <gmock/gmock.h>

namespace norvale {
namespace {

using Kind = LoginItemControl::Kind;
using enum LoginItemSwitchResult;
using testing::ElementsAre;
using testing::SizeIs;

struct List : OpenAtLoginEditing {
    std::set<std::string> apps{"/Applications/Foo.app"};
    bool isLocked = false, isLostAfterRemoval = false;
    std::function<void()> beforeRemoval = [] {};

    bool add(const std::string& app) override {
        if (isLostAfterRemoval) return false;
        // An app that is already there counts as added even while the list is locked. The comma
        // expression inserts and then yields true.
        return apps.contains(app) || (!isLocked && (apps.insert(app), true));
    }
    bool remove(const std::string& app) override {
        beforeRemoval();
        // With isLostAfterRemoval the app is erased first and the caller is told false all the
        // same.
        return !isLocked && (apps.erase(app), !isLostAfterRemoval);
    }
};

struct LoginItemSwitcherTest : testing::Test {
    TempFolder folder;
    RecordStore<RemovedLoginItem> store{folder / "data/removed.json", 200, Log::loginItems, "Removed login items"};
    std::shared_ptr<List> list = std::make_shared<List>();
    LoginItemSwitcher switcher{nullptr, store, list};
    LoginItem item{.name = "Foo", .url = "/Applications/Foo.app", .control = LoginItemControl::of(Kind::openAtLogin)};

    LoginItemSwitchResult turn(bool on) { return mac::runToEnd(switcher.switchItem(item, on)); }
};

TEST_F(LoginItemSwitcherTest, NotesAnAppBeforeItLeavesTheList) {
    // Runs inside remove, ahead of the erase, so it sees the file as it is while the app is still
    // listed.
    list->beforeRemoval = [&] { EXPECT_THAT(folder.read("data/removed.json"), testing::HasSubstr("Foo.app")); };
    EXPECT_EQ(turn(false), done);
    // Turning off an app that is already gone succeeds too, and must not add a second record.
    EXPECT_EQ(turn(false), done);
    EXPECT_THAT(list->apps, SizeIs(0));
    EXPECT_THAT(store.load(), SizeIs(1));
    EXPECT_EQ(turn(true), done);
    EXPECT_THAT(list->apps, SizeIs(1));
    EXPECT_THAT(store.load(), SizeIs(0));
}

TEST_F(LoginItemSwitcherTest, BringsBackAnAppWhoseNameIsNoText) {
    // The byte 0xFF never occurs in UTF-8, yet the same path has to come back from a JSON file.
    item.url = "/Applications/F\xFFo.app";
    list->apps = {*item.url};
    EXPECT_EQ(turn(false), done);
    EXPECT_THAT(store.load(), ElementsAre(testing::Field(&RemovedLoginItem::path, *item.url)));
    EXPECT_EQ(turn(true), done);
    EXPECT_THAT(list->apps, ElementsAre(*item.url));
    EXPECT_THAT(store.load(), SizeIs(0));
}

TEST_F(LoginItemSwitcherTest, LeavesTheListAloneWhenItCantBeNoted) {
    // A plain file in place of the parent folder means that data/removed.json can't be written.
    folder.write("data", "a file where the folder should be");
    EXPECT_EQ(turn(false), failed);
    EXPECT_THAT(list->apps, SizeIs(1));
    EXPECT_THAT(store.load(), SizeIs(0));
}

TEST_F(LoginItemSwitcherTest, ForgetsWhatIsStillListed) {
    // The app stays in the set, so the record noted beforehand has to be withdrawn, or it would
    // count as both listed and removed.
    list->isLocked = true;
    EXPECT_EQ(turn(false), failed);
    EXPECT_THAT(store.load(), SizeIs(0));
}

TEST_F(LoginItemSwitcherTest, RemembersWhatMayHaveLeftTheList) {
    list->isLostAfterRemoval = true; // it can't be read any more
    EXPECT_EQ(turn(false), failed);
    // After the erase this record is the only trace of the app.
    EXPECT_THAT(store.load(), SizeIs(1));
}

TEST_F(LoginItemSwitcherTest, RefusesWhatItMayNot) {
    item.control = LoginItemControl::of(Kind::removeOnly);
    EXPECT_EQ(turn(true), failed);
    EXPECT_EQ(turn(false), done);
    for (const auto kind : {Kind::locked, Kind::launchAgent}) { // there is nobody who switches agents
        item.control = LoginItemControl::of(kind);
        EXPECT_EQ(turn(false), failed);
    }
}

TEST(LoginItemLedger, MarksWhatCameLately) {
    using namespace std::chrono_literals;
    const mac::Date now = mac::now();
    const LoginItem old{.id = "a\xFF"}, fresh{.id = "b", .url = "/b"}, withoutApp{.id = "e"},
        record{.id = "c", .url = "/c", .source = LoginItemSource::records};
    LoginItemLedger ledger;
    ledger.update({.items = {old}, .readSources = {LoginItemSource::openAtLogin}}, now - 24h);
    // The records source is read here for the first time, so nobody can tell whether its items are
    // recent.
    ledger.update({.items = {old, fresh, withoutApp, record}, .readSources = {LoginItemSource::records}}, now);
    EXPECT_FALSE(ledger.isNew(old, now));
    EXPECT_TRUE(ledger.isNew(fresh, now));
    EXPECT_TRUE(ledger.isNew(fresh, now + 7 * 24h - 1s));
    // The mark lasts seven days and excludes the end: one second earlier the item is still new.
    EXPECT_FALSE(ledger.isNew(fresh, now + 7 * 24h));
    EXPECT_FALSE(ledger.isNew(record, now)) << "its source was read for the first time";
    EXPECT_FALSE(ledger.isNew({.id = "d"}, now));
    EXPECT_FALSE(ledger.isNew(withoutApp, now)) << "it was thrown away; before, the entry had another id";

    auto read = LoginItemLedger::fromJson(mac::decode(mac::encodeCompact(ledger.toJson())).value());
    ASSERT_TRUE(read);
    EXPECT_EQ(read->knownSources, ledger.knownSources);
    EXPECT_TRUE(read->isNew(fresh, now));
    read->update({.items = {old}}, now);
    EXPECT_FALSE(read->isNew(old, now)) << "its name is no text";
    // Each text breaks one rule: a key is missing, an array stands for an object, a time is text,
    // a source is unknown.
    for (const char* damaged :
         {R"({"firstSeen": {}})", R"({"firstSeen": [], "knownSources": []})",
          R"({"firstSeen": {"a": "b"}, "knownSources": []})", R"({"firstSeen": {}, "knownSources": ["x"]})"})
        EXPECT_FALSE(LoginItemLedger::fromJson(mac::Json::parse(damaged))) << damaged;
}

} // namespace
} // namespace norvale
