#pragma once

namespace mac {

/// The app became active again: views with `.onAppActive(…)` hear it. `Application` says so, and tests may.
void noteAppActive();

} // namespace mac
