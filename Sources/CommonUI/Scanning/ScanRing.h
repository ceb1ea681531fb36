#pragma once

#include "ModulePaletteStyle.h"

namespace norvale {

/// How far a scan has come; an arc that runs round as long as nobody knows.
class ScanRing {
public:
    ScanRing(std::optional<double> progress, std::string label);

    /// 0.125 is 13 percent.
    std::optional<int> percentage() const;

    View body(Context& context) const;

private:
    /// Between 0 and 1.
    std::optional<double> progress_;
    std::string label_;
};

} // namespace norvale
