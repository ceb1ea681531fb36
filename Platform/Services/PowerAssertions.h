#pragma once

#include <optional>
#include <string>
#include <sys/types.h>
#include <vector>

/// How programs keep the Mac, or its display, from going to sleep.
namespace mac {

struct PowerAssertion {
    pid_t pid = 0;
    std::string type; ///< "PreventUserIdleSystemSleep"
    std::string name; ///< the holder's own words: "Playing audio". May be empty.

    bool operator==(const PowerAssertion&) const = default;
};

/// Those that other programs hold now, by process. Nothing when the system refuses to tell.
std::optional<std::vector<PowerAssertion>> powerAssertions();

/// Held until the value goes, or the program ends.
class HeldPowerAssertion {
public:
    HeldPowerAssertion(const std::string& type, const std::string& name);
    ~HeldPowerAssertion();
    HeldPowerAssertion(const HeldPowerAssertion&) = delete;

    bool isHeld() const { return file_ >= 0; }

private:
    std::string path_;
    int file_ = -1;
};

} // namespace mac
