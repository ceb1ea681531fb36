#pragma once

#include <chrono>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace mac {

/// A moment in time. Reaches from 1677 to 2262; moments read from outside are kept within that.
using Date = std::chrono::sys_time<std::chrono::nanoseconds>;

enum class TimeZone { local, utc };

Date now();

/// Seconds since 1970, as the system calls and databases give them.
Date dateFromUnix(int64_t seconds, int64_t nanoseconds = 0);
Date dateFromUnix(double seconds);
double unixSeconds(Date date);

/// "2026-01-31T10:00:00Z": whole seconds in UTC, the form of every date in a file.
std::string encodeDate(Date date);

/// Reads exactly the form that encodeDate writes.
std::optional<Date> decodeDate(std::string_view text);

/// "2026-01-31 10:00:00.123", the form of log lines.
std::string logTimestamp(Date date);

/// "2026-01-31"
std::string dayText(Date date, TimeZone zone = TimeZone::local);

/// "2026-01-31 10:00"
std::string dayAndMinuteText(Date date, TimeZone zone = TimeZone::local);

/// A date and time of day as a calendar and a clock show it.
struct CalendarTime {
    int year = 1970, month = 1, day = 1;
    int hour = 0, minute = 0, second = 0;
    int millisecond = 0;
};

CalendarTime calendarTime(Date date, TimeZone zone = TimeZone::local);

/// The moment at which a calendar and a clock show `time`; days and months beyond their range carry over.
Date dateOf(const CalendarTime& time, TimeZone zone = TimeZone::local);

struct CalendarStep {
    int years = 0, months = 0, days = 0;
};

/// Calendar arithmetic: one month before March 31 is the last day of February, at the same time of day.
Date addingTo(Date date, CalendarStep step, TimeZone zone = TimeZone::local);

} // namespace mac
