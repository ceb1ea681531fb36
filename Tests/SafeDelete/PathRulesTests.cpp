/*
 * Checks with tables of cases how a path is normalised as text and when one path counts as lying
 * inside another.
 */
#include <SafeDelete/PathRules.h>

#include <gtest/gtest.h>

using namespace norvale;

TEST(PathRules, standardized) {
    const std::pair<const char*, const char*> cases[] = {
        {"/Users/u/Library/Caches/", "/Users/u/Library/Caches"},
        {"/a//", "/a"},
        {"/", "/"},
        {"/a/./b/../c", "/a/c"},
        {"/../../a", "/a"},
    };
    for (auto [path, expected] : cases)
        EXPECT_EQ(standardizedPath(path), expected) << path;
}

TEST(PathRules, strictlyInside) {
    // The first two write the same letter as one code point and as an e with a combining accent,
    // and have to count as the same folder. The third ends in a lone byte that is not valid UTF-8:
    // it matches itself, but \xe9 must not match \xe8.
    const std::string composed = "/Users/u/Caf\u00e9", decomposed = "/Users/u/Cafe\u0301", broken = "/Users/u/Caf\xe9";
    struct {
        std::string path, tree;
        bool isInside;
    } const cases[] = {
        {"/Users/u/Library/x", "/Users/u/Library", true},
        {"/Users/u/Library2", "/Users/u/Library", false},
        {"/Users/u/Library", "/Users/u/Library", false},
        {"/Users/u/library/x", "/Users/u/Library", false},
        {"/", "/", false},
        {"/x", "/", true},
        {composed + "/x", decomposed, true},
        {decomposed + "/x", composed, true},
        {composed, decomposed, false},
        {broken + "/x", broken, true},
        {broken + "/x", "/Users/u/Caf\xe8", false},
    };
    for (const auto& [path, tree, isInside] : cases)
        EXPECT_EQ(isStrictlyInside(path, tree), isInside) << path << " in " << tree;
    EXPECT_TRUE(isSameOrInside(composed, decomposed));
}
