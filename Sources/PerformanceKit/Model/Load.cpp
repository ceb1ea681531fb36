/*
 * Adds up processes' figures and takes a process's name from its path.
 */
#include "Load.h"

#include <Files/Path.h>

namespace norvale {

std::string ProcessLoad::name() const { return mac::lastComponent(path); }

void Load::add(const ProcessLoad& process) {
    memoryBytes += process.memoryBytes;
    cpuSeconds += process.cpuSeconds;
    // Sums over cores, so the total can exceed 1.
    currentCPU += process.currentCPU;
    ++processCount;
}

} // namespace norvale
