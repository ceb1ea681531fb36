#include <Data/Dates.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdio>
#include <ctime>

namespace mac {

using namespace std::chrono;

namespace {

constexpr int64_t firstSecond = duration_cast<seconds>(Date::min().time_since_epoch()).count();
constexpr int64_t lastSecond = duration_cast<seconds>(Date::max().time_since_epoch()).count();

std::tm toTm(Date date, TimeZone zone) {
    const time_t moment = floor<seconds>(date).time_since_epoch().count();
    std::tm tm{};
    if (zone == TimeZone::local)
        localtime_r(&moment, &tm);
    else
        gmtime_r(&moment, &tm);
    return tm;
}

template <class... Arguments>
std::string print(const char* format, Arguments... arguments) {
    std::array<char, 80> text;
    const int length = std::snprintf(text.data(), text.size(), format, arguments...);
    return std::string(text.data(), static_cast<size_t>(length));
}

int daysIn(int year_, int month_) {
    return static_cast<int>(static_cast<unsigned>((year{year_} / month_ / last).day()));
}

/// Fixed-width digits at a place of the text, or -1.
int digits(std::string_view text, size_t start, size_t count) {
    int value = 0;
    for (char digit : text.substr(start, count)) {
        if (digit < '0' || digit > '9') return -1;
        value = value * 10 + (digit - '0');
    }
    return value;
}

} // namespace

Date now() { return time_point_cast<nanoseconds>(system_clock::now()); }

Date dateFromUnix(int64_t seconds_, int64_t nanoseconds_) {
    if (seconds_ <= firstSecond) return Date::min();
    if (seconds_ >= lastSecond) return Date::max();
    return Date(seconds(seconds_) + nanoseconds(nanoseconds_));
}

Date dateFromUnix(double seconds_) {
    if (std::isnan(seconds_)) return Date();
    if (seconds_ <= static_cast<double>(firstSecond)) return Date::min();
    if (seconds_ >= static_cast<double>(lastSecond)) return Date::max();
    const double whole = std::floor(seconds_);
    return dateFromUnix(static_cast<int64_t>(whole), std::llround((seconds_ - whole) * 1e9));
}

double unixSeconds(Date date) { return duration<double>(date.time_since_epoch()).count(); }

std::string encodeDate(Date date) {
    const CalendarTime time = calendarTime(date, TimeZone::utc);
    return print("%04d-%02d-%02dT%02d:%02d:%02dZ", time.year, time.month, time.day, time.hour, time.minute,
                 time.second);
}

std::optional<Date> decodeDate(std::string_view text) {
    constexpr std::string_view shape = "dddd-dd-ddTdd:dd:ddZ";
    if (text.size() != shape.size()) return std::nullopt;
    for (size_t index = 0; index < shape.size(); ++index)
        if (shape[index] != 'd' && shape[index] != text[index]) return std::nullopt;

    const CalendarTime time{.year = digits(text, 0, 4),
                            .month = digits(text, 5, 2),
                            .day = digits(text, 8, 2),
                            .hour = digits(text, 11, 2),
                            .minute = digits(text, 14, 2),
                            .second = digits(text, 17, 2)};
    const bool isValid = time.year >= 0 && time.month >= 1 && time.month <= 12 && time.day >= 1 &&
                         time.day <= daysIn(time.year, time.month) && time.hour >= 0 && time.hour < 24 &&
                         time.minute >= 0 && time.minute < 60 && time.second >= 0 && time.second < 60;
    if (!isValid) return std::nullopt;
    return dateOf(time, TimeZone::utc);
}

std::string logTimestamp(Date date) {
    const CalendarTime time = calendarTime(date);
    return print("%04d-%02d-%02d %02d:%02d:%02d.%03d", time.year, time.month, time.day, time.hour, time.minute,
                 time.second, time.millisecond);
}

std::string dayText(Date date, TimeZone zone) {
    const CalendarTime time = calendarTime(date, zone);
    return print("%04d-%02d-%02d", time.year, time.month, time.day);
}

std::string dayAndMinuteText(Date date, TimeZone zone) {
    const CalendarTime time = calendarTime(date, zone);
    return print("%04d-%02d-%02d %02d:%02d", time.year, time.month, time.day, time.hour, time.minute);
}

CalendarTime calendarTime(Date date, TimeZone zone) {
    const std::tm tm = toTm(date, zone);
    // Not in nanoseconds: the first of all seconds begins before the first Date.
    const auto fraction = floor<milliseconds>(date) - floor<seconds>(date);
    return {.year = tm.tm_year + 1900,
            .month = tm.tm_mon + 1,
            .day = tm.tm_mday,
            .hour = tm.tm_hour,
            .minute = tm.tm_min,
            .second = tm.tm_sec,
            .millisecond = static_cast<int>(fraction.count())};
}

Date dateOf(const CalendarTime& time, TimeZone zone) {
    std::tm tm{};
    tm.tm_year = time.year - 1900;
    tm.tm_mon = time.month - 1;
    tm.tm_mday = time.day;
    tm.tm_hour = time.hour;
    tm.tm_min = time.minute;
    tm.tm_sec = time.second;
    tm.tm_isdst = -1;
    const time_t moment = zone == TimeZone::local ? mktime(&tm) : timegm(&tm);
    return dateFromUnix(moment, int64_t{time.millisecond} * 1'000'000);
}

Date addingTo(Date date, CalendarStep step, TimeZone zone) {
    CalendarTime time = calendarTime(date, zone);
    const int months = time.year * 12 + (time.month - 1) + step.years * 12 + step.months;
    time.year = months / 12;
    time.month = months % 12 + 1;
    time.day = std::min(time.day, daysIn(time.year, time.month)) + step.days;
    const auto belowMillisecond = date - floor<milliseconds>(date);
    return dateOf(time, zone) + belowMillisecond;
}

} // namespace mac
