#pragma once

#include <cstdint>
#include <string>

namespace mac {

/// "12,345"
std::string grouped(int64_t number);

/// A number with at most that many digits after the point, zeros at the end dropped: "1,234.5".
std::string decimal(double number, int mostFractionDigits);

/// "42%", or "4.2%" where digits after the point are wanted. The fraction 1 is 100%.
std::string percent(double fraction, int mostFractionDigits = 0);

} // namespace mac
