#pragma once

namespace mac {

/// Offers what host widgets show to screen readers and tests.
void installAccessibility();

} // namespace mac
