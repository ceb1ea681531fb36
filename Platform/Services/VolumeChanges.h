#pragma once

#include <functional>
#include <memory>

namespace mac {

/// Calls `changed` on the main thread after a volume was mounted or unmounted, for as long as the returned value lives.
/// Now and then also when nothing changed.
[[nodiscard]] std::shared_ptr<void> observeVolumes(std::function<void()> changed);

} // namespace mac
