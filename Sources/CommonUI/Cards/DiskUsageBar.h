#pragma once

#include "ModulePalette.h"

namespace norvale {

/// How a disk divides into space in use, space selected for removal, purgeable and free space.
class DiskUsageBar {
public:
    enum class Part { used, selected, purgeable, free };

    struct Segment {
        Part part;
        int64_t bytes;
        bool operator==(const Segment&) const = default;
    };

    /// Counts that contradict each other are cut: `purgeable` lies within `used`, `selected` within the rest of it.
    DiskUsageBar(std::string name, int64_t total, int64_t used, int64_t purgeable, int64_t selected);

    /// What fills the bar, in order; free space is what they leave.
    std::vector<Segment> segments() const;
    /// The widths of `segments` in a bar of this width.
    std::vector<double> segmentWidths(double barWidth) const;
    std::string accessibilitySummary() const;

    View body(Context& context) const;

private:
    View bar(const ModulePalette& palette) const;
    View legend(const ModulePalette& palette) const;

    std::string name_;
    int64_t total_, used_, purgeable_, selected_;
};

} // namespace norvale
