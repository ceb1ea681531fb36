/*
 * Builds small app folders in a test home and reads them through mac::Bundle: identifier, program,
 * resources and translated texts. The user's languages come from a preferences file in the same
 * home, so a test changes the language by writing that file.
 */
#include <Services/Bundle.h>
#include <Support/TestHome.h>
#include <Text/Localized.h>

#include <gtest/gtest.h>

namespace {

// The number under CFBundleName is deliberate: infoText() must give no value for anything but a
// string.
constexpr std::string_view info = R"(<plist version="1.0"><dict>
<key>CFBundleIdentifier</key><string>org.example.app</string>
<key>CFBundleExecutable</key><string>Example</string>
<key>CFBundleDisplayName</key><string>Example</string>
<key>CFBundleName</key><integer>7</integer>
<key>CFBundleDevelopmentRegion</key><string>en</string>
</dict></plist>)";

TEST(Bundle, DescribesAnApp) {
    TestHome home;
    home.write("Example.app/Contents/Info.plist", info);
    auto program = home.write("Example.app/Contents/MacOS/Example", "");
    auto rules = home.write("Example.app/Contents/Resources/rules.json", "");

    mac::Bundle bundle(home / "Example.app");
    EXPECT_EQ(bundle.identifier(), "org.example.app");
    EXPECT_EQ(bundle.executablePath(), program);
    EXPECT_EQ(bundle.resource("rules.json"), rules);
    EXPECT_EQ(bundle.resource("missing.json"), std::nullopt);
    EXPECT_EQ(bundle.infoText("CFBundleName"), std::nullopt) << "not a text";
}

TEST(Bundle, SpeaksTheUsersLanguage) {
    TestHome home;
    home.write("Example.app/Contents/Info.plist", info);
    home.write("Example.app/Contents/Resources/fr.lproj/InfoPlist.strings", "\"CFBundleDisplayName\" = \"Exemple\";\n");
    mac::Bundle bundle(home / "Example.app");
    // A French name exists, but no language preference has been written yet, so the one from
    // Info.plist is used.
    EXPECT_EQ(bundle.localizedInfoText("CFBundleDisplayName"), "Example");

    home.write("Library/Preferences/.GlobalPreferences.plist",
               "<plist><dict><key>AppleLanguages</key><array><string>fr-CA</string><string>en</string></array></dict></"
               "plist>");
    // The bundle was made before the preferences were written and must still follow them. fr-CA is
    // matched to fr.lproj, and en is listed although it has no folder here.
    EXPECT_EQ(bundle.preferredLocalizations(), (std::vector<std::string>{"fr", "en"}));
    EXPECT_EQ(bundle.localizedInfoText("CFBundleDisplayName"), "Exemple");

    home.write("Example.app/Contents/Resources/fr.lproj/Localizable.strings",
               "\"%lld of %lld\" = \"%lld sur %lld\";\n");
    mac::setStringTables(bundle.stringTables());
    EXPECT_EQ(mac::localized("%lld of %lld", 1, 2), "1 sur 2");
    // The tables are shared by the whole process; left in place, they would turn later tests
    // French.
    mac::setStringTables({});
}

TEST(Bundle, WithoutInfoKnowsNothing) {
    mac::Bundle bundle("/nowhere/Example.app");
    EXPECT_EQ(bundle.identifier(), std::nullopt);
    EXPECT_EQ(bundle.executablePath(), std::nullopt);
    EXPECT_TRUE(bundle.preferredLocalizations().empty());
}

} // namespace
