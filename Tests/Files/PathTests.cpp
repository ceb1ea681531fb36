/*
 * Checks path functions that work on the text alone, and the rules for which mounts are the
 * launcher's own. Tables pair each path with the expected parts; the tests need no files or
 * folders.
 */
#include <Files/MountRules.h>
#include <Files/Path.h>
#include <gtest/gtest.h>

namespace mac {
namespace {

TEST(Path, TakesPathsApart) {
    struct Case {
        const char *path, *last, *parent, *extension, *without;
    };
    // An extension needs text on both sides of its dot: ".hidden" and "b." have none, and
    // "b.tar.gz" has only "gz". A trailing slash is ignored, and the root is its own parent.
    for (auto [path, last, above, ending, without] : {
             Case{"/a/b.txt", "b.txt", "/a", "txt", "/a/b"},
             Case{"/a/b.txt/", "b.txt", "/a", "txt", "/a/b"},
             Case{"/a.d/b", "b", "/a.d", "", "/a.d/b"},
             Case{"/a", "a", "/", "", "/a"},
             Case{"/", "/", "/", "", "/"},
             Case{"a", "a", "", "", "a"},
             Case{"/.hidden", ".hidden", "/", "", "/.hidden"},
             Case{"/.hidden.zip", ".hidden.zip", "/", "zip", "/.hidden"},
             Case{"/b.", "b.", "/", "", "/b."},
             Case{"/b.tar.gz", "b.tar.gz", "/", "gz", "/b.tar"},
             Case{"", "", "", "", ""},
         }) {
        SCOPED_TRACE(path);
        EXPECT_EQ(lastComponent(path), last);
        EXPECT_EQ(parent(path), above);
        EXPECT_EQ(extension(path), ending);
        EXPECT_EQ(withoutExtension(path), without);
    }
}

TEST(Path, JoinsWithOneSlash) {
    EXPECT_EQ(joined("/a", "b"), "/a/b");
    EXPECT_EQ(joined("/", "b"), "/b");
    EXPECT_EQ(joined("", "b"), "b");
}

TEST(Path, KnowsWhatLiesInAFolder) {
    EXPECT_TRUE(isInside("/a/b/c", "/a"));
    EXPECT_TRUE(isInside("/a", "/"));
    // Comparing only the first characters would put "/ab" inside "/a". A folder does not lie
    // inside itself either, not even the root.
    EXPECT_FALSE(isInside("/ab", "/a"));
    EXPECT_FALSE(isInside("/a", "/a"));
    EXPECT_FALSE(isInside("/", "/"));
}

TEST(Path, StandardizesWithoutAskingTheDisk) {
    EXPECT_EQ(standardized("/a/./b//c/../d/"), "/a/b/d");
    // Nothing lies above the root, so a leading ".." is dropped there. In a relative path it has
    // to stay, as the last line shows.
    EXPECT_EQ(standardized("/../a"), "/a");
    EXPECT_EQ(standardized("///"), "/");
    EXPECT_EQ(standardized("../a/.."), "..");
}

TEST(MountRules, HideOnlyWhatTheLauncherMounts) {
    for (auto* hidden :
         {"/usr", "/usr/libexec/x", "/private/etc", "/proc/sys", "/dev/pts", "/Users/ann", "/Users/ann/Library"})
        EXPECT_TRUE(isLaunchersMount(hidden)) << hidden;
    // "/Users/ann" is hidden, yet its parent and "/Users/ann/nas" are shown, so neither may follow
    // from the other. "/usrlocal" merely begins like "/usr".
    for (auto* shown : {"/", "/dev", "/proc", "/Volumes/Backup", "/Users", "/Users/ann/nas", "/usrlocal", "/Library"})
        EXPECT_FALSE(isLaunchersMount(shown)) << shown;
}

} // namespace
} // namespace mac
