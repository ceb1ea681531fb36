/*
 * Gathers figures on memory and running time from the kernel's files under /proc and from clocks.
 * Each public function first looks for the sample's file, whose memory size and start time then
 * take the place of the machine's own. Memory pressure comes from the kernel in both cases.
 */
#include "SystemFigures.h"

#include <Files/AtomicWrite.h>
#include <Files/Covers.h>
#include <Tasks/ContinuousClock.h>

#include <ctime>
#include <map>
#include <sstream>
#include <string>

namespace mac {
namespace {

using Seconds = std::chrono::duration<double>;

/// What the sample Mac has of its own. Written when it is started (see Platform/Mac/start).
struct SampleMac {
    std::int64_t memory = 0;
    Seconds start{}; ///< counted from the machine's start

    static std::optional<SampleMac> read() {
        std::istringstream text(readFile(uncovered("/private/var/db/mac-figures")).value_or(""));
        double start = 0;
        SampleMac sample;
        // A missing file reads as empty text, so it ends here too, as does one that lacks either
        // number.
        if (!(text >> sample.memory >> start)) return {};
        sample.start = Seconds(start);
        return sample;
    }
};

Seconds sinceMachineStart() { return ContinuousClock::now().time_since_epoch(); }

/// Of the lines "MemTotal:  24682260 kB".
std::map<std::string, std::int64_t> memoryLines() {
    std::istringstream lines(readFile("/proc/meminfo").value_or(""));
    std::map<std::string, std::int64_t> bytes;
    for (std::string line; std::getline(lines, line);) {
        std::istringstream words(line);
        std::string name;
        std::int64_t kilobytes = 0;
        // The name keeps its colon, hence "MemTotal:" in the look-ups. The example line gives
        // 24682260 * 1024 = 25274634240 bytes. Lines without a number in second place are skipped.
        if (words >> name >> kilobytes) bytes[name] = kilobytes * 1024;
    }
    return bytes;
}

/// The share of the last ten seconds, in percent, in which some or all programs waited for memory.
std::optional<double> waited(const std::string& text, const std::string& who) {
    const std::string start = who + " avg10=";
    const auto at = text.find(start);
    if (at == std::string::npos) return {};
    // The conversion stops at the space after the number: "some avg10=12.50 avg60=3.00" gives
    // 12.5.
    return std::atof(text.c_str() + at + start.size());
}

std::optional<int> pressure() {
    constexpr double much = 10;
    const auto text = readFile("/proc/pressure/memory");
    if (!text) return {};
    const auto some = waited(*text, "some"), all = waited(*text, "full");
    if (!some || !all) return {};
    // The worse case is asked first. With 12 percent for "some" and 3 for "full" the answer is 2;
    // with 10 for "full" it is 4.
    return *all >= much ? 4 : *some >= much ? 2 : 1;
}

} // namespace

std::optional<MemoryFigures> memoryFigures() {
    if (auto sample = SampleMac::read()) return MemoryFigures{.total = sample->memory, .pressure = pressure()};
    auto bytes = memoryLines();
    if (!bytes.contains("MemTotal:")) return {};
    // A name that isn't in the map gives 0, so a kernel without a "Zswap:" line reports no
    // compressed memory. Only the total is required.
    return MemoryFigures{.total = bytes["MemTotal:"],
                         .compressed = bytes["Zswap:"],
                         .swapUsed = bytes["SwapTotal:"] - bytes["SwapFree:"],
                         .pressure = pressure()};
}

std::optional<Date> bootDate() {
    const auto sample = SampleMac::read();
    // A start before the machine's own is negative: with -1209600, a machine that has run for 100
    // seconds counts as up for 1209700.
    const auto up = sinceMachineStart() - (sample ? sample->start : Seconds(0));
    return std::chrono::floor<std::chrono::seconds>(now() - std::chrono::duration_cast<std::chrono::nanoseconds>(up));
}

Seconds awakeTime() {
    if (auto sample = SampleMac::read()) return sinceMachineStart() - sample->start;
    timespec time; // stands still while the machine sleeps
    ::clock_gettime(CLOCK_MONOTONIC, &time);
    return std::chrono::seconds(time.tv_sec) + std::chrono::nanoseconds(time.tv_nsec);
}

} // namespace mac
