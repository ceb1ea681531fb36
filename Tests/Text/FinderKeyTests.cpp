/*
 * Builds random pairs of short texts, orders each pair by quickFinderKey and holds every strict
 * order against compareLikeFinder. Equal keys decide nothing and are passed over. The fixed seed
 * brings a failing pair back on the next run.
 */
#include <Text/Compare.h>
#include <Text/FinderKey.h>
#include <gtest/gtest.h>
#include <random>

namespace mac {
namespace {

TEST(FinderKey, AgreesWithTheFindersOrder) {
    std::mt19937 random(1);
    auto text = [&](std::string_view alphabet) {
        std::string text;
        for (auto length = random() % 9; length > 0; --length)
            text += alphabet[random() % alphabet.size()];
        return text;
    };
    std::string printable;
    for (char each = ' '; each < 127; ++each)
        printable += each;
    int different = 0;
    const std::string letters[] = {"é", "e", "É", "u\u0308", "ü", "U", "z", "1", "ñ", "å", "a"};
    auto accented = [&] {
        std::string text;
        for (auto length = random() % 6; length > 0; --length)
            text += letters[random() % std::size(letters)];
        return text;
    };
    for (int i = 0; i < 100'000; ++i) {
        auto alphabet = i % 2 ? std::string_view(printable) : "aAb01290_ .-";
        auto left = i % 3 ? text(alphabet) : accented(), right = i % 3 ? text(alphabet) : accented();
        // Dereferenced without a check, so the printable characters and the accented letters drawn
        // above must stay within what quickFinderKey accepts.
        auto order = *quickFinderKey(left) <=> *quickFinderKey(right);
        if (order == 0) continue;
        ++different;
        ASSERT_EQ(order, compareLikeFinder(left, right)) << left << " | " << right;
    }
    // Without this, keys that came out equal too often would let the loop pass with little
    // compared.
    EXPECT_GT(different, 50'000);
    for (auto other : {"ß", "写真", "a\tb", "\x7f", "\xc3"})
        EXPECT_FALSE(quickFinderKey(other)) << other;
}

} // namespace
} // namespace mac
