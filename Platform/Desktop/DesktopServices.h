#pragma once

namespace mac {

/// Puts panels, alerts, pasteboard and workspace with real windows in place of the stand-ins.
void installDesktopServices();
void removeDesktopServices();

} // namespace mac
