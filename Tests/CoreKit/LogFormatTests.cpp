/*
 * Pins two texts: 1500 milliseconds give "1.50s", and no bytes give "Zero kB".
 */
#include <CoreKit/LogFormat.h>

#include <gtest/gtest.h>

namespace norvale {
namespace {

TEST(LogFormat, ShowsFigures) {
    EXPECT_EQ(LogFormat::duration(std::chrono::milliseconds(1500)), "1.50s");
    EXPECT_EQ(LogFormat::bytes(0), "Zero kB");
}

} // namespace
} // namespace norvale
