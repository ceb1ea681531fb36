/*
 * Checks reading, writing and moving dates, mostly in UTC so that the machine's zone does not
 * matter. Only the last test sets a zone, and it puts the process back afterwards.
 */
#include <cstdlib>

#include <gtest/gtest.h>

#include <Data/Dates.h>

using namespace mac;

namespace {

Date utc(const char* text) { return decodeDate(text).value(); }

TEST(Dates, readWhatTheyWriteAndNothingElse) {
    const char* text = "2026-01-31T10:00:00Z";
    // The fraction is cut off, not rounded: 999 milliseconds later still gives the same second.
    EXPECT_EQ(encodeDate(utc(text) + std::chrono::milliseconds(999)), text);
    EXPECT_EQ(encodeDate(utc("1969-12-31T23:59:59Z")), "1969-12-31T23:59:59Z");

    for (const char* wrong : {"", "2026-01-31", "2026-01-31T10:00:00", "2026-01-31T10:00:00.5Z", "2026-02-29T10:00:00Z",
                              "2026-13-01T10:00:00Z", "2026-01-31T24:00:00Z", "2026-01-3xT10:00:00Z"})
        EXPECT_FALSE(decodeDate(wrong)) << wrong;
}

TEST(Dates, beyondTheirRangeStayAtItsEnds) {
    // Years the type cannot hold give its nearest end instead of wrapping round.
    EXPECT_EQ(decodeDate("0001-01-01T00:00:00Z"), Date::min());
    EXPECT_EQ(decodeDate("4001-01-01T00:00:00Z"), Date::max());
    EXPECT_EQ(dateFromUnix(1e300), Date::max());
    EXPECT_EQ(encodeDate(Date::min()), "1677-09-21T00:12:43Z");
}

TEST(Dates, calendarStepsKeepWithinTheMonth) {
    const Date end = utc("2024-03-31T12:00:00Z");
    EXPECT_EQ(encodeDate(addingTo(end, {.months = -1}, TimeZone::utc)), "2024-02-29T12:00:00Z");
    // March 2024 less 15 months is December 2022, which has a 31st. A month back gives February,
    // where the day is cut to 29.
    EXPECT_EQ(encodeDate(addingTo(end, {.years = -1, .months = -3}, TimeZone::utc)), "2022-12-31T12:00:00Z");
    EXPECT_EQ(encodeDate(addingTo(end, {.days = -31}, TimeZone::utc)), "2024-02-29T12:00:00Z");
}

TEST(Dates, localFormsFollowTheClockOnTheWall) {
    setenv("TZ", "America/New_York", 1);
    // The C library takes up a changed TZ only here.
    tzset();
    const Date date = utc("2026-07-01T03:30:05Z") + std::chrono::milliseconds(7);
    EXPECT_EQ(logTimestamp(date), "2026-06-30 23:30:05.007");
    EXPECT_EQ(dayText(date), "2026-06-30");
    EXPECT_EQ(dayAndMinuteText(date, TimeZone::utc), "2026-07-01 03:30");
    // Across the change to summer time the time of day stays.
    const Date winter = utc("2026-03-07T17:00:00Z");
    // Noon is 17:00 UTC in winter and 16:00 in summer, so these two days last 47 hours.
    EXPECT_EQ(encodeDate(addingTo(winter, {.days = 2})), "2026-03-09T16:00:00Z");
    unsetenv("TZ");
    tzset();
}

} // namespace
