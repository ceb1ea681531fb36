/*
 * Checks which of a file's dates counts as its last use, and into which age group a date falls on
 * a given day.
 */
#include <LargeFilesKit/LargeFile.h>

#include <gtest/gtest.h>

namespace norvale {
namespace {

mac::Date at(int year, int month, int day, int second = 0) {
    return mac::dateOf({.year = year, .month = month, .day = day, .hour = 12, .second = second}, mac::TimeZone::utc);
}

TEST(UsageDates, TheNewestCountsAndTheFirstOfEquals) {
    const mac::Date old = at(2024, 1, 1), recent = at(2024, 2, 1);
    EXPECT_EQ((UsageDates{.modified = old}.lastUse()), (LastUse{old, UsageSource::modified}));
    EXPECT_EQ((UsageDates{.opened = recent, .modified = recent, .created = old}.lastUse()),
              (LastUse{recent, UsageSource::opened}));
    EXPECT_EQ((UsageDates{.opened = old, .accessed = recent}.lastUse()), (LastUse{recent, UsageSource::accessed}));
    EXPECT_EQ(UsageDates{}.lastUse(), std::nullopt);
}

TEST(AgeBuckets, GoByTheCalendar) {
    const AgeBuckets ages(at(2024, 3, 15), mac::TimeZone::utc);
    // The limits belong to the older group: a week before noon on March 15 is noon on March 8,
    // which is over a week, while one second later is still last week. Dates in the future count
    // as last week.
    const std::pair<mac::Date, AgeBucket> cases[] = {
        {at(2024, 3, 16), AgeBucket::lastWeek},      {at(2024, 3, 8, 1), AgeBucket::lastWeek},
        {at(2024, 3, 8), AgeBucket::overAWeek},      {at(2024, 2, 15), AgeBucket::overAMonth},
        {at(2023, 9, 15), AgeBucket::overSixMonths}, {at(2023, 3, 15), AgeBucket::overAYear},
    };
    for (const auto& [date, bucket] : cases)
        EXPECT_EQ(ages.bucket(date), bucket) << mac::encodeDate(date);
    // A month before March 31 would be February 31, so the limit becomes the last day of February,
    // the 29th in 2024.
    EXPECT_EQ(AgeBuckets(at(2024, 3, 31), mac::TimeZone::utc).bucket(at(2024, 2, 29)), AgeBucket::overAMonth);
}

} // namespace
} // namespace norvale
