#pragma once

#include <optional>
#include <string>

#include "View.h"

namespace mac {

/// A bar that fills from 0 to 1. Without a value it shows that something goes on.
struct ProgressBar : View {
    explicit ProgressBar(std::optional<double> value = {}, std::string label = "");
};

/// The small turning wheel.
struct Spinner : View {
    explicit Spinner(double size = 16, std::string label = "Loading");
};

} // namespace mac
