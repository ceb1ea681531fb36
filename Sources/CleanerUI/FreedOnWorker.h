#pragma once

#include <Tasks/Workers.h>

#include <memory>

namespace norvale {

/// Shares a large value. Freeing tens of thousands of parts would hold up the window, so a worker does it.
template <class T>
std::shared_ptr<const T> freedOnWorker(T value) {
    return {new const T(std::move(value)), [](const T* last) { mac::runOnWorker([last] { delete last; }); }};
}

} // namespace norvale
