#pragma once

namespace mac {

class HostWidget;

/// Offers what host widgets show to screen readers and tests.
void installAccessibility();

/// Tells screen readers what changed since they heard last: which view has the keyboard, or `isAnew` in any case, what
/// became of it, and what the window tells by itself.
void tellScreenReaders(HostWidget& host, bool isAnew = false);

} // namespace mac
