/*
 * Runs executable paths through a table. The outermost folder ending in .app wins, so B inside
 * A.app gives /Applications/A.app and not B.app. The ending is matched with its case, and a path
 * outside a bundle gives no value.
 */
#include <CoreKit/AppBundlePath.h>

#include <gtest/gtest.h>

namespace norvale {
namespace {

TEST(AppBundlePath, IsTheOutermostApp) {
    struct {
        const char* executable;
        std::optional<std::string> bundle;
    } cases[] = {
        {"/Applications/Example.app/Contents/MacOS/Example", "/Applications/Example.app"},
        {"/Applications/A.app/Contents/Library/B.app/Contents/MacOS/B", "/Applications/A.app"},
        {"/usr/bin/example", std::nullopt},
        {"/Applications/Example.APP/Contents/MacOS/Example", std::nullopt},
        {"/Applications/Example.app", "/Applications/Example.app"},
        {"", std::nullopt},
    };
    for (const auto& [executable, bundle] : cases)
        EXPECT_EQ(AppBundlePath::bundlePath(executable), bundle) << executable;
}

} // namespace
} // namespace norvale
