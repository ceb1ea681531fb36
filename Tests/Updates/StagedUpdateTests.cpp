/*
 * Follows an update from the offered app to its place in Applications. Each test starts with
 * version 1 installed and version 2 offered, sealed with one key. `stage` checks the offer and
 * sets a copy aside, `install` puts that copy in place, and destroying the returned object clears
 * away what is left. The tests look at the installed rules and the folder's names after these
 * steps, after a refused offer and after a simulated kill.
 */
#include <Updates/StagedUpdate.h>

#include <Data/Base64.h>
#include <Files/Listing.h>
#include <Messages/BundleSeal.h>
#include <Messages/SigningKey.h>
#include <Support/TempFolder.h>

#include <functional>
#include <gmock/gmock.h>

namespace norvale {
namespace {

namespace fs = std::filesystem;

const std::string rules = "Contents/Resources/Rules.bundle/Contents/Resources/rules.json";
const std::string program = "Contents/MacOS/Example";

/// Version 1 is installed, version 2 is offered; both are the same maker's.
struct StagedUpdateTest : testing::Test {
    // Declared first because offered and item are built from it in member order.
    TempFolder folder;
    const mac::SigningKey key = mac::SigningKey::random();
    const std::string offered = folder / "Feed/Example.app";
    const UpdateItem item{.displayVersion = "2.0", .version = "2", .app = offered};

    void makeApp(const std::string& path, const std::string& identifier, const std::string& version) {
        folder.write(path + "/Contents/Info.plist", "<plist><dict><key>CFBundleIdentifier</key><string>" + identifier +
                                                        "</string><key>CFBundleVersion</key><string>" + version +
                                                        "</string><key>NorvaleUpdateKey</key><string>" +
                                                        mac::encodeBase64(key.publicKey()) +
                                                        "</string></dict></plist>");
        folder.write(path + "/" + rules, "rules of version " + version);
        fs::permissions(folder.write(path + "/" + program, "program"), fs::perms(0755));
        // Sealing comes last: it covers the contents and permissions set above, so changing either
        // afterwards spoils the offer.
        ASSERT_TRUE(mac::sealBundle(folder / path, key));
    }
    void SetUp() override {
        makeApp("Applications/Example.app", "org.example.app", "1");
        makeApp("Feed/Example.app", "org.example.app", "2");
    }

    std::expected<std::unique_ptr<StagedUpdate>, UpdateError> stage() const {
        return StagedUpdate::make(item, mac::Bundle(folder / "Applications/Example.app"));
    }
    /// The old version, and nothing else.
    bool isUntouched() const {
        // Looking at the names as well catches a staged copy left beside the app.
        return installedRules() == "rules of version 1" &&
               mac::namesInFolder(folder / "Applications") == std::vector<std::string>{"Example.app"};
    }
    std::string installedRules() const { return folder.read("Applications/Example.app/" + rules); }
};

TEST_F(StagedUpdateTest, TakesThePlaceOfTheInstalledApp) {
    // An hour in the past tells a kept modification time from one set by copying. Changing it
    // after sealing doesn't spoil the offer.
    const auto built = fs::last_write_time(offered + "/" + program) - std::chrono::hours(1);
    fs::last_write_time(offered + "/" + program, built);
    auto update = stage();
    ASSERT_TRUE(update) << update.error().description;
    EXPECT_EQ(installedRules(), "rules of version 1");
    // The offer changes after staging, yet the rules of version 2 arrive, so install has to work
    // from the copy that was checked.
    folder.write("Feed/Example.app/" + rules, "changed after the check");
    ASSERT_TRUE((*update)->install());
    EXPECT_EQ(installedRules(), "rules of version 2");
    EXPECT_NE(fs::status(folder / "Applications/Example.app/" + program).permissions() & fs::perms::owner_exec,
              fs::perms::none);
    EXPECT_EQ(fs::last_write_time(folder / "Applications/Example.app/" + program), built);
    update->reset();
    EXPECT_EQ(mac::namesInFolder(folder / "Applications"), std::vector<std::string>{"Example.app"});
}

TEST_F(StagedUpdateTest, CountsOnlyAsItsMakerSealedIt) {
    auto at = [&](const std::string& name) { return offered + "/" + name; };
    struct Case {
        const char* reason;
        std::function<void()> spoil;
    };
    // Reasons are matched as substrings. The last two cases are sealed with the right key and fail
    // by comparison: version 1 against the 2 in item, and org.example.other against the installed
    // org.example.app.
    const Case cases[]{
        {"rules.json was changed", [&] { folder.write("Feed/Example.app/" + rules, "rules of version 3"); }},
        {"rules.json is missing", [&] { fs::remove(at(rules)); }},
        {"Example was changed", [&] { fs::permissions(at(program), fs::perms(0644)); }},
        {"Contents/more was added", [&] { folder.write("Feed/Example.app/Contents/more", ""); }},
        {"has a name that is no text", [&] { folder.write("Feed/Example.app/Contents/more\xff", ""); }},
        {"rules.json is neither a file nor a folder",
         [&] {
             fs::remove(at(rules));
             fs::create_symlink(folder / "Applications/Example.app/" + rules, at(rules));
         }},
        {"not signed with the right key", [&] { ASSERT_TRUE(mac::sealBundle(offered, mac::SigningKey::random())); }},
        {"it is another version", [&] { makeApp("Feed/Example.app", "org.example.app", "1"); }},
        {"it is another app", [&] { makeApp("Feed/Example.app", "org.example.other", "2"); }},
    };
    for (const auto& [reason, spoil] : cases) {
        // Files added by an earlier case would survive makeApp, so the offer is removed and built
        // anew.
        fs::remove_all(offered);
        makeApp("Feed/Example.app", "org.example.app", "2");
        spoil();
        auto update = stage();
        ASSERT_FALSE(update) << reason;
        EXPECT_THAT(update.error().description, testing::HasSubstr(reason));
        EXPECT_TRUE(isUntouched()) << reason;
    }
}

TEST_F(StagedUpdateTest, LeavesNothingWhenItIsNotWanted) {
    // The returned update is a temporary and is destroyed before the next line, which sets off its
    // cleanup.
    ASSERT_TRUE(stage());
    EXPECT_TRUE(isUntouched());
}

TEST_F(StagedUpdateTest, IsRemovedByTheNextStartWhenTheAppWasKilled) {
    // Kept alive so that its destructor doesn't clean up, as when the process is killed.
    auto killed = stage();
    ASSERT_TRUE(killed);
    EXPECT_FALSE(stage()) << "what lies there could be anything";
    // Until the leftover is gone, staging is refused rather than reusing what it finds; afterwards
    // it works again.
    StagedUpdate::removeLeftover(mac::Bundle(folder / "Applications/Example.app"));
    EXPECT_TRUE(isUntouched());
    EXPECT_TRUE(stage());
}

} // namespace
} // namespace norvale
