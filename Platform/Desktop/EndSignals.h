#pragma once

#include <functional>
#include <memory>

namespace mac {

/// Calls the handler, on the main thread between two events, when the program is told to end: by the system (SIGTERM)
/// or in its terminal (SIGINT). Neither ends it any more, as long as the returned value lives.
[[nodiscard]] std::shared_ptr<void> onEndSignal(std::function<void()> handler);

} // namespace mac
