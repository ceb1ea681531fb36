#pragma once

#include <Tasks/Cancellation.h>
#include <Tasks/Workers.h>

#include <utility>

namespace mac {

/// Runs work on a worker, apart from the task that asks for it.
template <class Work>
void inBackground(Work work) {
    RunningTask::Scope apart(nullptr);
    runOnWorker(std::move(work));
}

} // namespace mac
