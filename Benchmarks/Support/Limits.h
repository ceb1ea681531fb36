#pragma once

#include <cstddef>
#include <string>

/// What the machine can give at most.
namespace norvale {

/// Lists every name below the folder and asks for its attributes once, doing nothing with them.
void listEverything(const std::string& root, int threads);

/// SHA-256 of bytes that are in the processor's reach, `size` in each thread.
void hashMemory(std::size_t size, int threads);

} // namespace norvale
