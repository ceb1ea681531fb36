/*
 * Asks tmutil which local snapshots exist and whether a backup is running, and turns its text into
 * dates and a yes, no or unknown. Both questions are split in two: one function runs the tool and
 * checks its status, and a parser works on text alone, so the parsing can be tried without Time
 * Machine.
 */
#include "LocalSnapshots.h"

#include "CommandLineTool.h"

#include <algorithm>
#include <regex>

namespace norvale {
namespace {

constexpr const char* tool = "/usr/bin/tmutil";

/// "2026-01-31-101500"; nothing for what no calendar and no clock shows.
std::optional<mac::Date> dateNamed(const std::string& name, mac::TimeZone zone) {
    // The pattern in parse has already fixed the length and the places of the digits, so stoi
    // finds a number at each offset: in "2026-01-31-101500" the hour starts at 11 and the second
    // at 15.
    auto number = [&](std::size_t at, std::size_t count) { return std::stoi(name.substr(at, count)); };
    mac::CalendarTime time{.year = number(0, 4),
                           .month = number(5, 2),
                           .day = number(8, 2),
                           .hour = number(11, 2),
                           .minute = number(13, 2),
                           .second = number(15, 2)};
    std::chrono::year_month_day day{std::chrono::year(time.year), std::chrono::month(static_cast<unsigned>(time.month)),
                                    std::chrono::day(static_cast<unsigned>(time.day))};
    // The pattern accepts any digits, so "2026-02-30-101500" gets this far and is turned down
    // here, before it is made into a date.
    if (!day.ok() || time.hour > 23 || time.minute > 59 || time.second > 59) return std::nullopt;
    return mac::dateOf(time, zone);
}

} // namespace

std::expected<std::vector<mac::Date>, std::string> LocalSnapshots::list() {
    auto output = CommandLineTool::run(tool, {"listlocalsnapshots", "/"});
    if (!output) return std::unexpected(output.error());
    if (output->status != 0) return std::unexpected(output->text);
    return parse(output->text);
}

std::vector<mac::Date> LocalSnapshots::parse(std::string_view output, mac::TimeZone zone) {
    static const std::regex snapshot(R"(com\.apple\.TimeMachine\.(\d{4}-\d{2}-\d{2}-\d{6}))");
    std::vector<mac::Date> dates;
    // Iterates over the view's own characters, which therefore need no null at the end. Text
    // around a name is skipped, and a name without a valid date is left out while the others stay.
    for (std::cregex_iterator match(output.data(), output.data() + output.size(), snapshot), end; match != end; ++match)
        if (auto date = dateNamed((*match)[1], zone)) dates.push_back(*date);
    std::ranges::sort(dates);
    return dates;
}

std::optional<bool> LocalSnapshots::isBackingUp() {
    auto output = CommandLineTool::run(tool, {"status"});
    // Unknown is kept apart from "no", so that a caller doesn't take a failed question for a
    // finished backup.
    if (!output || output->status != 0) return std::nullopt;
    return parseIsBackingUp(output->text);
}

std::optional<bool> LocalSnapshots::parseIsBackingUp(const std::string& output) {
    static const std::regex running(R"(\bRunning = (\d))");
    std::smatch match;
    if (!std::regex_search(output, match, running)) return std::nullopt;
    // Any digit but 0 counts as running.
    return match[1] != "0";
}

} // namespace norvale
