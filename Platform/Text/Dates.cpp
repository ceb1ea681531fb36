/*
 * Writes dates in one fixed English form, whatever the system's language. Both forms with a time
 * go through `withTime`, which takes its date from `shortDate` for the same zone, so that date and
 * clock agree.
 */
#include <Text/Dates.h>

#include <array>
#include <cstdio>

namespace mac {

namespace {

constexpr const char* months[] = {"Jan", "Feb", "Mar", "Apr", "May", "Jun", "Jul", "Aug", "Sep", "Oct", "Nov", "Dec"};

std::string withTime(Date date, TimeZone zone, bool hasSeconds) {
    const CalendarTime time = calendarTime(date, zone);
    std::array<char, 16> clock;
    // Hours 0 and 12 both show as 12: 0:05 is "12:05 AM", 13:05 is "1:05 PM".
    const int hour = time.hour % 12 == 0 ? 12 : time.hour % 12;
    if (hasSeconds)
        std::snprintf(clock.data(), clock.size(), "%d:%02d:%02d", hour, time.minute, time.second);
    else
        std::snprintf(clock.data(), clock.size(), "%d:%02d", hour, time.minute);
    return shortDate(date, zone) + " at " + clock.data() + (time.hour < 12 ? " AM" : " PM");
}

} // namespace

std::string shortDate(Date date, TimeZone zone) {
    const CalendarTime time = calendarTime(date, zone);
    // `time.month` counts from 1 and must lie within 1 to 12, or the table is left.
    return std::string(months[time.month - 1]) + " " + std::to_string(time.day) + ", " + std::to_string(time.year);
}

std::string shortDateAndTime(Date date, TimeZone zone) { return withTime(date, zone, false); }

std::string shortDateAndSeconds(Date date, TimeZone zone) { return withTime(date, zone, true); }

} // namespace mac
