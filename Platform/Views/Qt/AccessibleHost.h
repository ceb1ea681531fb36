#pragma once

namespace mac {

class HostWidget;

/// Offers what host widgets show to screen readers and tests.
void installAccessibility();

/// Tells screen readers which view has the keyboard, when it is another one than before or `isAnew`.
void sayWhatHasTheKeyboard(HostWidget& host, bool isAnew = false);

} // namespace mac
