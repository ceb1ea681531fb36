/*
 * Checks how an AppEnvironment takes its name from a bundle's Info.plist, and what its launch line
 * says. The bundles are either written into a TestHome or do not exist, which brings out the
 * fallbacks. The last test fills in the fields itself, so that the line can be foretold.
 */
#include <CoreKit/AppEnvironment.h>
#include <CoreKit/LogFormat.h>
#include <Data/CaseNames.h>
#include <Support/TestHome.h>

#include <cstdlib>
#include <gmock/gmock.h>
#include <unistd.h>

namespace norvale {
namespace {

std::string plist(std::string_view entries) { return "<plist><dict>" + std::string(entries) + "</dict></plist>"; }

TEST(AppEnvironment, NamesTheApp) {
    TestHome home;
    struct {
        const char* info;
        const char* name;
    } cases[] = {
        {"<key>CFBundleDisplayName</key><string>Shown</string><key>CFBundleName</key><string>Short</string>", "Shown"},
        {"<key>CFBundleDisplayName</key><integer>1</integer><key>CFBundleName</key><string>Short</string>", "Short"},
        {"", "Norvale"},
    };
    for (auto [info, name] : cases) {
        // Each round overwrites the same Info.plist. The display name comes first, but as an
        // integer it is passed over for CFBundleName, and without either the name is Norvale.
        home.write("A.app/Contents/Info.plist", plist(info));
        EXPECT_EQ(AppEnvironment::appNameOf(mac::Bundle(home / "A.app")), name);
    }
}

TEST(AppEnvironment, HasAnAnswerForWhatIsMissing) {
    auto environment = AppEnvironment::of(Edition::appStore, mac::Bundle("/nowhere.app"));
    EXPECT_FALSE(environment.sandboxMatchesEdition());
    EXPECT_THAT(
        environment.launchSummary(),
        testing::StartsWith("Launch: Norvale ? (?) edition=appStore sandboxed=false bundle=unknown built=? macOS="));

    // Only this variable differs from the environment above, and it is what makes the appStore
    // edition match its sandbox.
    setenv("APP_SANDBOX_CONTAINER_ID", "", 1);
    EXPECT_TRUE(AppEnvironment::of(Edition::appStore, mac::Bundle("/nowhere.app")).sandboxMatchesEdition());
    // The variable belongs to the whole process, so later tests would otherwise seem sandboxed
    // too.
    unsetenv("APP_SANDBOX_CONTAINER_ID");
}

TEST(AppEnvironment, SummarisesTheLaunch) {
    AppEnvironment environment{Edition::direct, false, "Norvale", "org.example", "1.0.0", "6", mac::Date()};
    auto summary = environment.launchSummary();
    // The system's version differs between machines, so the line is matched only up to it and
    // again after it.
    EXPECT_THAT(summary, testing::StartsWith(
                             "Launch: Norvale 1.0.0 (6) edition=direct sandboxed=false bundle=org.example built=" +
                             LogTimestamp::string(mac::Date()) + " macOS=Version "));
    EXPECT_THAT(summary, testing::HasSubstr(" arch=x86_64 pid=" + std::to_string(getpid()) + " language="));
}

} // namespace
} // namespace norvale
