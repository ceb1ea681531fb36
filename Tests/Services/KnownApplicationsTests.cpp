/*
 * Builds small app bundles in a test home and checks that a search through several folders finds
 * them by the bundle identifier in their Info.plist. A bundle here is no more than a folder with
 * that one file, so its place and its name can be varied freely.
 */
#include <Services/KnownApplications.h>

#include <Support/TestHome.h>
#include <filesystem>
#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;

namespace mac {
namespace {

TEST(KnownApplications, FindsAppsWhereverTheyLie) {
    TestHome home;
    auto add = [&](const std::string& path, const std::string& identifier, const char* info = "/Contents/Info.plist") {
        home.write(path + info,
                   "<plist><dict><key>CFBundleIdentifier</key><string>" + identifier + "</string></dict></plist>");
        return home / path;
    };
    auto trashed = add(".Trash/Mail.app", "com.example.mail");
    auto installed = add("Applications/Mail.app", "com.example.Mail");
    auto inner = add("Downloads/New/Tool.app/Contents/Library/LoginItems/Helper.app", "com.example.helper");
    auto old = add("Applications/OLD.APP", "com.example.old");
    auto phone = add("Applications/Phone.app/Wrapper/Phone.app", "com.example.phone", "/Info.plist");
    // The link must not add a second entry for the installed app.
    std::filesystem::create_directory_symlink(installed, home / "Mail.app");
    home.makeFolder("Broken.app/Contents");

    // Applications also lies inside the home folder, yet an app found both ways is listed once. A
    // folder that does not exist is passed over.
    auto known = KnownApplications::findIn({home.path(), home / "Applications", home / "nowhere"});
    // Case does not matter in identifiers, and the copy in the Trash comes last although it was
    // made first.
    EXPECT_THAT(known.paths("com.example.MAIL"), ElementsAre(installed, trashed));
    EXPECT_THAT(known.paths("com.example.helper"), ElementsAre(inner));
    EXPECT_THAT(known.paths("com.example.old"), ElementsAre(old));
    EXPECT_THAT(known.paths("com.example.phone"), ElementsAre(phone));
    // The start of an identifier is no match.
    EXPECT_THAT(known.paths("com.example"), IsEmpty());
}

} // namespace
} // namespace mac
